/*
 * Switches the composer's input mode between text and voice and relays capture calls to a part
 * that joins later. Setting a quote forces text, and the toggle will not enter voice while a quote
 * is there. Apart from that, whenPageHides ties work to the page going out of sight for as long as
 * the calling scope lives.
 */
import { nextTick, onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import { isSpeechInputAvailable } from '@/ui/speech/speech-input'
import type { ChatInputMode } from '../composer/use-composer-panels'
import type { RoomConversation } from '../contracts'

/** What the composer asks of the part that listens, which is loaded with the first word. */
export interface VoiceCapture {
  isCapturing(): boolean
  abandon(): void
}

/** Switches the composer between writing and speaking. */
export function useVoiceMode(
  room: RoomConversation,
  fieldRef: Readonly<Ref<HTMLElement | null>>,
  chatInputMode: Ref<ChatInputMode>,
  closeComposerAccessory: () => void,
) {
  const speechSupported = isSpeechInputAvailable()
  // Null until a capture joins; before that, abandoning does nothing and isVoiceCapturing answers
  // false.
  const capture = shallowRef<VoiceCapture | null>(null)

  watch(room.quoteTarget, (quote) => {
    if (quote) chatInputMode.value = 'text'
  })

  return {
    speechSupported,
    joinVoiceCapture: (joined: VoiceCapture): void => void (capture.value = joined),
    abandonVoiceCapture: (): void => capture.value?.abandon(),
    isVoiceCapturing: (): boolean => capture.value?.isCapturing() === true,

    async toggleChatInputMode(): Promise<void> {
      if (!speechSupported) return
      if (chatInputMode.value === 'voice') {
        chatInputMode.value = 'text'
        // The field is focused after the DOM update that follows the mode change.
        await nextTick()
        fieldRef.value?.focus()
      } else if (!room.quoteTarget.value) {
        closeComposerAccessory()
        chatInputMode.value = 'voice'
        fieldRef.value?.blur()
      }
    },
  }
}

/** Nobody listens while the app is out of sight. */
export function whenPageHides(work: () => void): void {
  const onVisibility = () => document.hidden && work()
  // One departure can fire both events, so `work` has to bear being called twice.
  document.addEventListener('visibilitychange', onVisibility)
  window.addEventListener('pagehide', work)
  onScopeDispose(() => {
    document.removeEventListener('visibilitychange', onVisibility)
    window.removeEventListener('pagehide', work)
  })
}
