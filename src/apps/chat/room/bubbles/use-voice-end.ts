import { onScopeDispose, watch } from 'vue'
import type { RoomConversation } from '../contracts'
import { playingVoiceMessageId, stopWechatVoiceMessagePlayback } from './voice-playback'

/** A voice plays on while its bubble is scrolled away, and ends with its message or with the chat. */
export function useVoiceEnd({
  conversationId,
  messages,
  temps,
}: Pick<RoomConversation, 'conversationId' | 'messages' | 'temps'>): void {
  watch([messages, temps], () => {
    const playing = playingVoiceMessageId()
    const isThere =
      messages.value.some(({ id, isRevoked }) => id === playing && !isRevoked) ||
      temps.value.some(({ tempId }) => `temp:${tempId}` === playing)
    if (!isThere) stopWechatVoiceMessagePlayback()
  })
  watch(conversationId, () => stopWechatVoiceMessagePlayback())
  onScopeDispose(stopWechatVoiceMessagePlayback)
}
