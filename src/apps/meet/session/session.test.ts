/*
 * Checks the rules of a meeting: revealing hidden lines over time, choosing the round to read
 * aloud, titles, the heading, and what may go into the notebook. Rows come from a helper that
 * takes an id, a round and the fields that matter to the case. Only the reveal test depends on
 * time, so it runs on fake timers and hands the real ones back at the end.
 */
import { effectScope, shallowRef } from 'vue'
import { expect, test, vi } from 'vitest'
import { row } from '../data/fake-meet'
import { MEET_INITIAL_STATE } from '../data/meet-state'
import { meetDisplayTitle } from '../data/meet-titles'
import { checkMeetTitle } from '../history/check-meet-title'
import { nextAutoVoiceRound } from './auto-voice-round'
import { buildMeetCollectInput } from './meet-collect-input'
import { sceneHeading } from './session-heading'
import { useMeetRevealQueue } from './use-meet-reveal-queue'

test('hidden lines come one after the other, unless the meeting ends', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockReturnValue() // there is no component around it
  const rows = shallowRef([row('a', 1), row('b', 1, { revealed: false }), row('c', 1, { revealed: false })])
  const isEnabled = shallowRef(true)
  // Makes a new array each time, since a shallowRef doesn't notice changes inside its value.
  const reveal = (id: string) =>
    void (rows.value = rows.value.map((each) => (each.messageId === id ? { ...each, revealed: true } : each)))
  // Without a component, this scope owns the queue's effects, and stopping it ends them.
  const scope = effectScope()
  const queue = scope.run(() =>
    useMeetRevealQueue(
      () => rows.value,
      () => isEnabled.value,
      reveal,
    ),
  )!
  await vi.advanceTimersByTimeAsync(460)
  // a was visible from the start, so b is the first to wait for its turn.
  expect(queue.pendingRevealMessage.value?.messageId).toBe('b')
  await vi.advanceTimersByTimeAsync(700)
  expect(rows.value.map(({ revealed }) => revealed)).toEqual([true, true, false])
  // Switched off before c has its turn: five seconds later it is still hidden and no timer is
  // left.
  isEnabled.value = false
  await vi.advanceTimersByTimeAsync(5000)
  expect([rows.value[2].revealed, queue.isRevealing.value, vi.getTimerCount()]).toEqual([false, false, 0])
  scope.stop()
  vi.useRealTimers()
})

test('a round is read aloud once all of it is there', () => {
  const rows = [row('a', 1), row('b', 2), row('c', 2, { revealed: false }), row('d', 3)]
  expect(nextAutoVoiceRound(rows, {})).toBe(1)
  // With a handled, round 1 has nothing left to read. Round 2 is passed over because c is still
  // hidden, although b is there, so 3 comes next.
  expect(nextAutoVoiceRound(rows, { a: true })).toBe(3)
  expect(nextAutoVoiceRound(rows, { a: true, d: true })).toBeNull()
})

test('the name of a meeting', () => {
  const session = (...participantNames: string[]) => ({ displayTitle: ' ', participantNames })
  expect(meetDisplayTitle(session())).toBe('一场见面')
  expect(meetDisplayTitle(session('甲', ' ', '乙'))).toBe('和甲、乙的见面')
  // Two names are written out; from the third on, 等人 stands for the rest.
  expect(meetDisplayTitle(session('甲', '乙', '丙'))).toBe('和甲、乙等人的见面')
  // Trimmed, the title equals the present one, so null says that there is nothing to change.
  expect(checkMeetTitle(' 和甲的见面\n', '和甲的见面')).toEqual({ title: null })
  // Each of these emoji takes two UTF-16 units, so 30 of them have a length of 60 and still fit.
  expect(checkMeetTitle('🌧'.repeat(30), '')).toEqual({ title: '🌧'.repeat(30) })
  expect(checkMeetTitle('🌧'.repeat(31), '')).toEqual({ error: '名称最多 30 个字' })
})

test('the heading of a record', () => {
  const people = { ...MEET_INITIAL_STATE, currentMaskName: '小满', currentParticipantNames: ['甲', '乙'] }
  expect(sceneHeading(people).lead).toBe('小满和甲、乙开始见面')
  expect(sceneHeading({ ...people, currentSceneNameSnapshot: '一二三四五六七八九' })).toEqual({
    lead: '小满和甲、乙在',
    place: '一二三四五六七八…',
    trail: '见面了',
  })
})

test('a line goes into the notebook when it is whole', () => {
  // A pending translation blocks nothing by itself: the first row is accepted with it, and the
  // same row is refused once it can request a translation.
  const viewer = { userId: 'u', viewerCharacterId: null, viewerDisplayName: null, translationPending: true }
  const voiceUrl = 'https://cdn.test/corvane/u/a.wav'
  expect(buildMeetCollectInput(row('a', 1, { voiceUrl }), viewer)).toMatchObject({
    ok: true,
    input: { sourceRef: 'a', media: [{ objectKey: 'corvane/u/a.wav' }] },
  })
  const unfinished = [{ canRequestZhTranslation: true }, { requiresLanguageGate: true }, { round: -1 }]
  for (const state of unfinished) expect(buildMeetCollectInput(row('a', 1, state), viewer).ok).toBe(false)
  expect(buildMeetCollectInput(row('n', 1), viewer).ok).toBe(false)
})
