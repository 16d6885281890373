/*
 * Builds the chat service on first use and ties it to the rest of the app: to the ringing of
 * calls, to the identity the user acts as and to the gateway's state. The watchers start inside
 * the factory and so last as long as the service.
 */
import { watch } from 'vue'
import { createChatApp } from '@/apps/chat/data/chat-app'
import { getActingVirtualAccountId } from '@/core/session/acting-identity'
import { handleIncomingRing, setIncomingCallStatusSource } from '@/voice/data/incoming-ring'
import { defineService } from './app-services'
import { gatewayState } from './connection'
import { mirrored, mirrors } from './mirrors'

const createMirroredChat = mirrored(mirrors.chat, (deps) =>
  createChatApp({ ...deps, onIncomingVoiceCall: handleIncomingRing }),
)

export const chatService = defineService('chat', (deps) => {
  const chat = createMirroredChat(deps)
  const { actions } = chat
  // Rings go out through onIncomingVoiceCall above; this is the way back, by which the ringing
  // side asks for a call's status and rejects it.
  setIncomingCallStatusSource({
    fetchIncomingStatus: actions.fetchVoiceCallIncomingStatus,
    endRejected: ({ conversationLocalId, voiceCallId }) =>
      actions.endVoiceCall(conversationLocalId, voiceCallId, 'rejected'),
  })
  // The chats are those of whoever the user acts as; nobody sees another persona's for a moment.
  watch(() => getActingVirtualAccountId()?.trim() || null, actions.activateVirtualAccount, {
    immediate: true,
    flush: 'sync',
  })
  watch(gatewayState, (state) => state === 'connected' && actions.resendReads())
  return chat
})
