/*
 * Checks the plain rules of moments without any server or component: the views of the inner voice,
 * texts for failures, days, photos to leaf through, notebook inputs and hints. Most inputs go
 * through the normalize functions first, so a test names just the fields it is about and the rest
 * gets its defaults.
 */
import { expect, test } from 'vitest'
import { normalizeCharacterMoment, normalizeMomentRecord } from '../data/moment-records'
import { innerVoiceButtonAction, momentInnerVoiceView, recordInnerVoiceView } from './inner-voice-view'
import { buildInnerVoiceCollectInput, buildMomentPhotoCollectInput } from './moment-collect-input'
import { innerVoiceAudioNotice, momentPhotoFailureText, momentPhotoNoticeDialog } from './moment-errors'
import { groupMomentRecordsByDay } from './moment-history'
import { momentPhotoActionLabel, momentPhotoPreviewItems } from './moment-photo-state'
import { momentRefreshHint } from './moment-states'

const done = (text: string) => ({ status: 'completed', text })

test('an inner voice is offered in Chinese only where that says something else', () => {
  // The two texts differ only in spaces, so there is nothing to switch to, even though Chinese is
  // asked for.
  const same = normalizeMomentRecord({ innerVoiceDisplay: done('好'), innerVoiceZh: done(' 好 ') })
  expect(recordInnerVoiceView(same, true)).toMatchObject({
    canToggle: false,
    chineseText: '',
    toggleLabel: '译',
  })
  const other = normalizeMomentRecord({ innerVoice: 'Good', innerVoiceZh: done('好') })
  expect(recordInnerVoiceView(other, true)).toMatchObject({ text: '好', canToggle: true, toggleLabel: '原' })
  // No translation is there yet, but one may be requested: the switch is offered while the text
  // stays the foreign one.
  const open = normalizeCharacterMoment({ innerVoice: 'Good', canRequestInnerVoiceZh: true })
  expect(momentInnerVoiceView(open, true)).toMatchObject({ text: 'Good', canToggle: true, chineseText: '' })
  // Permission to translate is worth nothing without an inner voice.
  const silent = normalizeCharacterMoment({ canRequestInnerVoiceZh: true })
  expect(momentInnerVoiceView(silent, true).canToggle).toBe(false)
})

// Each row holds the photo, the label of its button, the failure text beside it and the message of
// the dialog. No row fills both of the last two, so a problem is told in one way only.
test.each([
  [{}, '查看', '', ''],
  [{ status: 'failed' }, '重试', '这次没有看到，请重试', ''],
  [{ status: 'failed', errorCode: 'battery_insufficient' }, '查看', '', 'Corvane电量不足'],
  [{ status: 'blocked', errorCode: 'no_reference' }, '还没有 Ta 的照片，去上传', '', ''],
  [{ status: 'blocked', errorCode: 'caption_empty' }, '查看', '', '这一刻还没有状态和穿着。'],
  [{ status: 'blocked' }, '查看', '', '这次没有看下来。'],
])('a photo that is %j', (momentPhoto, label, failure, dialog) => {
  const moment = normalizeCharacterMoment({ momentPhoto })
  expect(momentPhotoActionLabel(moment)).toBe(label)
  expect(momentPhotoFailureText(moment)).toBe(failure)
  // No dialog at all is written as an empty string in the table.
  expect(momentPhotoNoticeDialog(moment)?.message ?? '').toBe(dialog)
})

// Each row holds the audio, the notice and what the button does. The battery row keeps silent yet
// still offers a retry, and the last row can be played although its status is failed, because it
// has an audioUrl.
test.each([
  [{ status: 'processing' }, '', 'request'],
  [{ status: 'failed' }, '失败了，请重试', 'retry'],
  [{ status: 'failed', errorCode: 'battery_service_unavailable' }, '', 'retry'],
  [{ status: 'blocked', errorCode: 'character_moment_voice_missing' }, '', 'request'],
  [
    { status: 'failed', errorCode: 'wechat_voice_tts_voice_missing', audioUrl: '/a' },
    '失败了，请重试',
    'play',
  ],
])('an inner voice that is %j', (innerVoiceAudio, notice, action) => {
  const moment = normalizeCharacterMoment({ innerVoiceAudio })
  expect(innerVoiceAudioNotice(moment)).toBe(notice)
  expect(innerVoiceButtonAction(moment)).toBe(action)
})

test('records stand under their days, each day once', () => {
  // Built from local parts, so the expected days hold in whatever time zone the test runs.
  const at = (...parts: [number, number, number, number, number]) => new Date(...parts).toISOString()
  const now = new Date(2026, 0, 2, 12)
  // The first and last times share a day without being neighbours, and must still end in one
  // group. Months count from 0, so 11 is December.
  const times = [
    at(2026, 0, 2, 0, 1),
    at(2026, 0, 1, 23, 59),
    at(2025, 11, 31, 8, 0),
    '',
    at(2026, 0, 2, 9, 0),
  ]
  const records = times.map((createdAt, index) => normalizeMomentRecord({ recordId: `r${index}`, createdAt }))
  expect(groupMomentRecordsByDay(records, now).map(({ label, records }) => [label, records.length])).toEqual([
    ['今天', 2],
    ['昨天', 1],
    ['2025年12月31日', 1],
    ['较早', 1],
  ])
})

test('only finished photos can be leafed through, and the one that was tapped', () => {
  const photo = (recordId: string, status: string) =>
    normalizeMomentRecord({ recordId, momentPhoto: { status, imageUrl: '/p' } })
  const current = { id: 'c', src: '/c' }
  const ids = (list: { id: string }[]) => list.map(({ id }) => id)
  const records = [photo('a', 'completed'), photo('b', 'failed')]
  // The failed b is left out, and the tapped c, unknown to the records, goes to the front.
  expect(ids(momentPhotoPreviewItems(records, current))).toEqual(['c', 'a'])
  expect(ids(momentPhotoPreviewItems(records, { id: 'a', src: '/p' }))).toEqual(['a'])
})

test('what goes into the notebook', () => {
  const request = {
    recordId: 'r',
    status: 'completed',
    objectKey: 'k',
    bodyText: '',
    zhTranslation: '好',
  } as const
  // An empty body is no refusal as long as the translation can take its place.
  expect(buildInnerVoiceCollectInput(request)).toMatchObject({ ok: true, input: { bodyText: '好' } })
  expect(buildInnerVoiceCollectInput({ ...request, objectKey: ' ' }).ok).toBe(false)
  // Neither the random id with the name 对方 nor the unreadable date may show up in the input.
  const unnamed = { characterId: crypto.randomUUID(), characterName: '对方', occurredAt: 'once' }
  expect(buildMomentPhotoCollectInput('r', unnamed)).toEqual({
    ok: true,
    input: { sourceAppId: 'character_moment', sourceKind: 'photo', sourceRef: 'r', bodyText: '' },
  })
})

test('an empty moment says what to do', () => {
  // A refresh that is pending outranks automatic refreshing being off, which is why the third
  // argument can stay true throughout.
  expect(momentRefreshHint(true, true, true)).toBe('这次更新还没完成，可以重试')
  expect(momentRefreshHint(false, false, true)).toBe('暂未自动更新，可手动更新此刻')
  expect(momentRefreshHint(true, false, true)).toBe('点击【更新此刻】查看')
})
