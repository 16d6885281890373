/*
 * Pins the small display rules of the feed: times, likes, photo layout, signature and cover. The
 * functions are called with plain values and without a mounted component, and `NOW` is handed in
 * so that the age of a post doesn't depend on the clock.
 */
import { expect, test } from 'vitest'
import { coverUrlOf, resolveFriendCircleSignature } from './feed-surface'
import { gridColumns, singlePhotoSize } from './photo-grid'
import { likesText, postTimeText } from './post-texts'

const NOW = Date.parse('2026-03-20T12:00:00Z')

// The first post lies 30 seconds ahead of `NOW` and still counts as new. The third is 23 hours, 59
// minutes and 59 seconds old, which is rounded down to 23 hours.
test.each([
  ['2026-03-20T12:00:30Z', '刚刚'],
  ['2026-03-20T11:01:00Z', '59分钟前'],
  ['2026-03-19T12:00:01Z', '23小时前'],
  ['2026-03-14T12:00:00Z', '3/14'],
  ['nonsense', ''],
])('a post of %s says %s', (createdAt, text) => expect(postTimeText(createdAt, NOW)).toBe(text))

test('more than eight who like a post are counted', () => {
  const likedBy = [...'甲乙丙丁戊己庚辛壬'].map((displayName) => ({ characterId: displayName, displayName }))
  expect(likesText({ likedBy, likeCount: 9 })).toBe('甲、乙、丙、丁、戊、己、庚、辛 等 9 人')
  expect(likesText({ likedBy: likedBy.slice(0, 2), likeCount: 2 })).toBe('甲、乙')
})

test('photos are laid out by their number, a single one by its size', () => {
  expect([1, 2, 3, 4, 9].map(gridColumns)).toEqual([1, 2, 3, 2, 3])
  // A wide photo is bound by its width, 240 × 600 / 1200 = 120, and a tall one by its height, 280
  // × 300 / 900 ≈ 93.
  expect(singlePhotoSize({ width: 1200, height: 600 })).toEqual({ width: 240, height: 120 })
  expect(singlePhotoSize({ width: 300, height: 900 })).toEqual({ width: 93, height: 280 })
  expect(singlePhotoSize({ width: 300 })).toBeNull()
})

test.each([
  [{}, 'default', '—— . ——', 'center'],
  [{ signature: '  ' }, 'default', '—— . ——', 'center'],
  [{ signature: ' 慢慢来 ', signatureAlign: 'left' }, 'custom', '慢慢来', 'left'],
  [{ signature: '慢慢来', signatureHidden: true }, 'hidden', '', 'center'],
])('the signature of %j is %s', (surface, mode, displayText, align) => {
  // The same surface stands at the app's level and under character `c`, so each row checks both
  // places. `another` has no surface and gets the default, not the app's.
  const extras = { appSurfaces: { vidavodidoraredezid: { ...surface, characterCovers: { c: surface } } } }
  expect(resolveFriendCircleSignature(extras, null)).toMatchObject({ mode, displayText, align })
  expect(resolveFriendCircleSignature(extras, 'c')).toMatchObject({ mode, displayText, align })
  expect(resolveFriendCircleSignature(extras, 'another')).toMatchObject({ mode: 'default' })
})

test('an address without its object is no cover', () => {
  expect(coverUrlOf({ coverImageUrl: '/a.jpg' })).toBe('')
  expect(coverUrlOf({ coverImageUrl: '/a.jpg', coverImageObjectKey: 'a' })).toBe('/a.jpg')
})
