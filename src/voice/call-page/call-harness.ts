/*
 * Builds the surroundings in which tests run a call's page: a fake phone and streams, server calls
 * that resolve with fixed answers, and spies for navigation. A test changes these parts first,
 * then opens the page, which mounts the real composable in an empty component and hands back its
 * model. From there it drives the call by emitting voice messages and reads the outcome from the
 * state or the spies.
 */
import { mount } from '@vue/test-utils'
import { vi } from 'vitest'
import { defineComponent, h } from 'vue'
import type { ChatState } from '@/apps/chat/data/chat-state'
import type { Character } from '@/characters/data/character'
import type { SignalAck } from '@/core/gateway/signal-types'
import type { VoiceCallOpening } from '../call/voice-call-state'
import { createFakePhone, createFakeStreams } from '../call/fake-phone'

type Ack = Partial<SignalAck>

/** Everything around a call's page, for tests only: phone, voice stream, server and navigation. */
export function createCallHarness() {
  const phone = createFakePhone()
  // Each call makes a separate spy, so a test can inspect or override one server method without
  // touching the others. The unused parameter only types the recorded arguments.
  const answer = (ack: Ack = {}) => vi.fn(async (..._args: unknown[]): Promise<Ack> => ack)
  const chat = {
    friendships: (): ChatState['friendships'] => [],
    voiceCallEnvelopeBase: () => ({}),
    fetchVoiceCallClientTips: async () => ({}),
    fetchVoiceCallIncomingStatus: vi.fn(async () => ({ ringing: true })),
    startVoiceCall: answer({ voiceCallId: 'call' }),
    connectVoiceCall: answer(),
    endVoiceCall: answer(),
    endorseVoiceCall: answer(),
    submitVoiceCallUtterance: answer(),
    submitVoiceCallNpcPlaybackTerminal: answer(),
    submitVoiceCallKeepaliveMinute: answer(),
    submitVoiceCallDurationBackground: answer(),
    submitVoiceCallTogetherAudioBeat: answer(),
    startVoiceCallTogether: answer(),
    endVoiceCallTogether: answer(),
  }
  const peer: Partial<Character> = { ttsVoiceId: 'voice', avatarUrl: '', structuredProfile: {} }
  const goBack = vi.fn()
  const askForVoice = vi.fn(async () => undefined)
  const hear = (message: object) => phone.emit('voiceJson', message)
  return {
    phone,
    streams: createFakeStreams(),
    chat,
    peer,
    goBack,
    askForVoice,
    hear,
    /** What the server says when the user has finished a turn. */
    hearTurn(turnId: string, text: string): void {
      // The final transcript comes before the wait for the reply, and both carry the same turn id,
      // which ties them to one turn.
      hear({ type: 'final_transcript', turnId, text })
      hear({ type: 'awaiting_reply', turnId, userText: text })
    },
    /** `inHistory` brings the page back that was open last. */
    async open(given: Partial<VoiceCallOpening> = {}, { inHistory = false } = {}) {
      // Imported on opening rather than at the top, so mocks that a test registers beforehand
      // still take effect.
      const { chatPageStack, createChatInnerEntry } = await import('@/shell/navigation/chat-page-stack')
      // A fresh page replaces the whole stack by a single call entry; with inHistory the stack
      // stays as the last page left it.
      if (!inHistory) chatPageStack.value = [createChatInnerEntry('VoiceCall')]
      const { useVoiceCall } = await import('./use-voice-call')
      let model!: ReturnType<typeof useVoiceCall>
      const Page = defineComponent(() => {
        // Setup runs synchronously within mount, so the model is assigned before it is read below.
        // Values in `given` override the two default ids.
        model = useVoiceCall({ conversationLocalId: 'dm:ann:me', peerCharacterId: 'ann', ...given })
        return () => h('div')
      })
      const page = mount(Page)
      // Lets due timers and settled promises of the start run before the test looks. The test must
      // have fake timers on, or this call throws.
      await vi.advanceTimersByTimeAsync(0)
      return { ...model, state: model.call.state, close: () => page.unmount() }
    },
  }
}
