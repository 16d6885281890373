/*
 * Mounts the real composer dock on the real session composer and voice hook, with only the speech
 * layer and the suggestions replaced. It holds the talk button, lets waiting begin in the middle,
 * and checks that the transcript is kept for the text field and not sent.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { computed, defineComponent, h, ref, shallowRef } from 'vue'
import JianmianComposerDock from '../composer/JianmianComposerDock.vue'
import { useSessionComposer, type SessionComposerOptions } from './use-session-composer'

vi.mock('./use-inspiration', () => ({ useInspiration: () => ({}) }))
vi.mock('@/ui/speech/speech-input', () => ({
  isSpeechInputAvailable: () => true,
  prepareSpeechInput: () => undefined,
  // Start and finish succeed at once. The result has neither an error code nor a cancel flag, and
  // its transcript isn't blank, so no recording is read.
  createSpeechInputSession: () => ({
    start: async () => undefined,
    finish: async () => ({ transcript: '我想说' }),
    abort: async () => undefined,
  }),
}))

test('what was said until somebody began to act is kept for the text field', async () => {
  // Fake timers also control `Date.now`, by which the voice hook measures the hold.
  vi.useFakeTimers()
  const isWaiting = ref(false)
  const keep = vi.fn()
  const sendSpoken = vi.fn()
  // Holds just what this test needs, hence the cast.
  const options = {
    keyboard: { phase: ref('idle'), field: shallowRef(null) },
    sending: { text: ref(''), keep, sendSpoken },
    icons: () => ({}),
    isWaiting: () => isWaiting.value,
    isEnded: () => false,
    isReadonly: () => false,
    stopVoice: () => undefined,
    followTail: () => undefined,
  } as unknown as SessionComposerOptions
  const page = mount(
    defineComponent(() => {
      const { inputMode, chrome, isLocked, voice, events } = useSessionComposer(options)
      // Computed, so a change of mode, phase or waiting reaches the dock as a new prop, as on the
      // real page.
      const props = computed(() => ({
        modelValue: '',
        waiting: isWaiting.value,
        ended: false,
        keyboardPhase: 'idle' as const,
        keyboardVisible: false,
        inputMode: inputMode.value,
        chrome: chrome.value,
        plusLocked: isLocked.value,
        notice: '',
        pageIconValues: {},
        inspirationLines: [],
        inspirationGenerating: false,
        inspirationFailed: false,
        voicePhase: voice.phase.value,
        voiceLevel: voice.level.value,
        onRequestVoiceMode: events.requestVoiceMode,
        onVoiceHoldStart: events.voiceHoldStart,
        onVoiceHoldEnd: events.voiceHoldEnd,
        onVoiceHoldCancel: events.voiceHoldCancel,
      }))
      return () => h(JianmianComposerDock, props.value)
    }),
  )
  await page.find('[aria-label="切换到语音输入"]').trigger('click')
  await page.find('.hold').trigger('pointerdown', { pointerId: 1, clientY: 0 })
  // Well beyond the 400 ms below which a hold is dropped as too short.
  await vi.advanceTimersByTimeAsync(5000)
  isWaiting.value = true
  // Advancing asynchronously also lets the promises between the end of the hold and `onTranscript`
  // settle.
  await vi.advanceTimersByTimeAsync(100)
  // Exactly one call is expected, so handing over the transcript twice would fail as well.
  expect(keep.mock.calls).toEqual([['我想说']])
  expect(sendSpoken).not.toHaveBeenCalled()
  page.unmount()
  vi.useRealTimers()
})
