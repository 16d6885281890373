/*
 * Checks the photo rules mostly as tables: at which stage a photo is, what its panel says and
 * offers, whose pictures it needs and how large it shows. A fixed NOW takes the place of the
 * clock, so results that depend on the age of a resend are the same on each run.
 */
import { expect, test } from 'vitest'
import { npcImageBoxSize } from './npc-image-box'
import { allImageCastHaveReferencePhotos, npcImageActionPanel, npcImageStage } from './npc-image-rules'

const NOW = Date.parse('2026-01-01T00:10:00Z')
const photo = (metadata: Record<string, unknown>) => ({
  messageKind: 'image',
  senderCharacterId: 'ann',
  metadata,
})
const resend = (imageResendStartedAt: string) => ({
  imageUrl: '/a',
  imageResendStatus: 'processing',
  imageResendStartedAt,
})

// The two dated resends lie 2:59 and 3:01 before NOW, on either side of three minutes: the older
// one counts as over, and its picture shows. A start that is no date, 'soon', still counts as
// running.
test.each([
  [{ imageShot: 'a cat' }, 'generating'],
  [{ imageGenerateStatus: 'processing' }, 'generating'],
  [{ imageGenerateStatus: 'completed', imageUrl: '/a' }, 'photo'],
  [resend('2026-01-01T00:07:01Z'), 'generating'],
  [resend('2026-01-01T00:06:59Z'), 'photo'],
  [resend('soon'), 'generating'],
  [{ imageGenerateStatus: 'blocked', imageShot: 'a cat' }, 'caption'],
  [{ imageGenerateStatus: 'failed' }, 'download_failed'],
  [{ imageGenerateStatus: 'failed', imageLensFailure: 'battery_insufficient' }, 'battery'],
  [{}, 'caption'],
])('a photo with %j is at %s', (metadata, stage) => {
  expect(npcImageStage(photo(metadata), { now: NOW })).toBe(stage)
})

const blocked = (more: object) => photo({ imageGenerateStatus: 'blocked', ...more })
/**
 * Trimmed, without the repeat, the number and the empty entry, this cast is ann and bea.
 */
const cast = blocked({ imageCastHint: '缺照片', imageCastCharacterIds: ['ann', ' bea ', 'ann', 7, ''] })

test.each([
  [photo({ imageGenerateStatus: 'failed' }), false, '下载失败，本次不消耗小电池 重试 retry'],
  [cast, false, '缺照片 上传照片 cast'],
  [cast, true, ' 重新发送 retry'],
  [blocked({ imageBlockReason: 'missing_character' }), false, '本次拍照需要参与者的照片。 上传照片 upload'],
  [blocked({ imageBlockReason: 'missing_character' }), true, '本次拍照需要参与者的照片。 重新发送 retry'],
  [blocked({ imageBlockReason: 'multi_reference' }), true, '还不能同时把两个人画成本人。  none'],
  [blocked({}), false, undefined],
])('a photo that was not taken says why and what to do', (message, hasPhotos, told) => {
  // Joined by spaces, so an empty hint or button still leaves its space in the expected text.
  const panel = npcImageActionPanel(message, hasPhotos)
  expect(panel ? [panel.hint, panel.button, panel.kind].join(' ') : undefined).toBe(told)
})

test('everybody in the photo needs a picture, or else its sender', () => {
  const known =
    (...ids: string[]) =>
    (id: string) =>
      ids.includes(id)
  expect(allImageCastHaveReferencePhotos(cast, known('ann'))).toBe(false)
  expect(allImageCastHaveReferencePhotos(cast, known('ann', 'bea'))).toBe(true)
  expect(allImageCastHaveReferencePhotos(photo({}), known('ann'))).toBe(true)
  // With no cast and no sender there is nobody to ask about, and the answer must be false.
  expect(allImageCastHaveReferencePhotos({ ...photo({}), senderCharacterId: null }, known())).toBe(false)
})

// 1000 by 2000 has the ratio 0.5 and shows 112 wide and 112 / 0.5 = 224 high. 1000 by 2500, at
// 0.4, is the tallest shape that isn't cropped; 1000 by 3000 gets the same box with a crop.
test.each([
  [1000, 3000, '112x280 cropped'],
  [1000, 2000, '112x224'],
  [1000, 2500, '112x280'],
  [750, 1000, '168x224'],
  [1000, 1000, '224x224'],
  [2000, 1000, '224x112'],
  [2500, 1000, '280x112'],
  [3000, 1000, '280x112 cropped'],
  [0, 1000, undefined],
  [NaN, 1000, undefined],
])('a picture of %d x %d shows as %s', (width, height, shown) => {
  const box = npcImageBoxSize(width, height)
  expect(box ? `${box.width}x${box.height}${box.crop ? ' cropped' : ''}` : undefined).toBe(shown)
})
