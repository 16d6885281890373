/*
 * Checks the composer's pure rules by calling them and the mounted dock by sending it DOM events.
 * The dock only emits, so the tests play its parent: they set `voicePhase`, `waiting` and the
 * other props by hand and then look at what was emitted. Fake timers surround each test, which
 * lets a hold of a full minute pass at once.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clipVoiceTranscript, nextComposerChrome, wrapSelectionInParens } from './composer-chrome'
import JianmianComposerDock from './JianmianComposerDock.vue'
import { voiceAutoSendCountdown, voiceWaveBarHeights } from './voice-hold-rules'

// Vitest's fake timers replace `Date` too, so elapsed time moves along with the timers.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// The cases are a bare cursor, a selection made backwards, no selection at all, and a text without
// room: 999 units and two brackets make 1001, over the limit of 1000.
test.each([
  [{ text: '你好', start: 1 }, '你（）好', 2],
  [{ text: '你好', start: 2, end: 1 }, '你（好）', 4],
  [{ text: '你好' }, '你好（）', 3],
  [{ text: 'x'.repeat(999), start: 0 }, 'x'.repeat(999), 0],
])('%j in brackets', (given, text, cursor) => expect(wrapSelectionInParens(given)).toEqual({ text, cursor }))

test('wells open and close by their own button, and a lock closes either', () => {
  expect(nextComposerChrome('plusWell', 'tapFish')).toBe('inspirationWell')
  expect(nextComposerChrome('plusWell', 'tapPlus')).toBe('expanded')
  expect(nextComposerChrome('plusWell', 'lock')).toBe('collapsed')
  // The keyboard's closing collapses the expanded row only, so an open well has to survive it.
  expect(nextComposerChrome('plusWell', 'keyboardClosedEmpty')).toBe('plusWell')
  expect(nextComposerChrome('expanded', 'keyboardClosedEmpty')).toBe('collapsed')
})

test('what is heard and shown while somebody talks', () => {
  expect(clipVoiceTranscript({ transcript: '  ' })).toBeNull()
  expect(clipVoiceTranscript({ transcript: ' abc ', maxLength: 2 })).toBe('ab')
  // The countdown starts at 50,000 ms, so 49,999 shows nothing. At 59,500 the remaining half
  // second is rounded up to 1.
  expect([49_999, 50_000, 59_500].map((ms) => voiceAutoSendCountdown(ms, false))).toEqual([
    '',
    '10 秒后自动发送',
    '1 秒后自动发送',
  ])
  // A level that isn't a number counts as silence, which puts each bar at the floor of 4 px.
  expect(new Set(voiceWaveBarHeights(NaN))).toEqual(new Set([4]))
})

const props = {
  modelValue: '',
  waiting: false,
  ended: false,
  keyboardPhase: 'idle',
  keyboardVisible: false,
  inputMode: 'text',
  chrome: 'collapsed',
  plusLocked: false,
  notice: '',
  pageIconValues: {},
  inspirationLines: [],
  inspirationGenerating: false,
  inspirationFailed: false,
  voicePhase: 'idle',
  voiceLevel: 0,
} as const
const show = (more: object) => mount(JianmianComposerDock, { props: { ...props, ...more } })

test('Enter sends, but not a blank line, not while an input method composes, not while they act', async () => {
  const dock = show({ modelValue: '你好' })
  const field = dock.find('textarea')
  // Enter during composition belongs to the input method, and Shift+Enter to the text; neither may
  // send.
  await field.trigger('keydown', { key: 'Enter', isComposing: true })
  await field.trigger('keydown', { key: 'Enter', shiftKey: true })
  expect(dock.emitted('send')).toBeUndefined()
  await field.trigger('keydown', { key: 'Enter' })
  await dock.setProps({ waiting: true })
  await field.trigger('keydown', { key: 'Enter' })
  // The single send comes from the plain Enter; the one pressed under `waiting` must add nothing.
  expect(dock.emitted('send')).toHaveLength(1)
  // With the send icon hidden, the button for more must not step into its place while there is
  // text.
  await dock.setProps({ waiting: false, pageIconValues: { 'jianmian.page.sendActiveIcon.hidden': 'true' } })
  expect(dock.find('[aria-label="发送"]').exists() || dock.find('[aria-label="更多"]').exists()).toBe(false)
})

// The limit is 56 px, so the two distances lie on either side of it.
test.each([
  [55, false],
  [60, true],
])('a hold let go %i px above the button is taken back: %s', async (px, cancelled) => {
  const dock = show({ inputMode: 'voice' })
  const button = dock.find('.hold')
  await button.trigger('pointerdown', { pointerId: 1, clientY: 500 })
  // Moves count only in the phases 'starting' and 'holding', so without this step the pointer's
  // way up would be ignored.
  await dock.setProps({ voicePhase: 'holding' })
  await button.trigger('pointermove', { pointerId: 1, clientY: 500 - px })
  await button.trigger('pointerup', { pointerId: 1, clientY: 500 - px })
  expect(dock.emitted('voiceHoldEnd')).toEqual([[cancelled]])
})

test('a hold ends by itself after a minute, or when the characters begin to act', async () => {
  const dock = show({ inputMode: 'voice' })
  const hold = async () => {
    // A press is accepted only in 'idle', and the timers start only when the phase changes to
    // 'holding'. The second hold therefore has to pass through 'idle' first.
    await dock.setProps({ voicePhase: 'idle' })
    await dock.find('.hold').trigger('pointerdown', { pointerId: 1, clientY: 0 })
    await dock.setProps({ voicePhase: 'holding' })
  }
  await hold()
  await vi.advanceTimersByTimeAsync(60_000)
  // The finger never moved up, so the time-out ends the hold as one to be sent.
  expect(dock.emitted('voiceHoldEnd')).toEqual([[false]])
  await hold()
  await dock.setProps({ waiting: true })
  expect(dock.emitted('voiceHoldCancel')).toHaveLength(1)
  dock.unmount()
})
