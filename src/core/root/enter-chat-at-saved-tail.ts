import { chatService } from './chat-service'

/** Makes a chat's saved messages ready, so that its page opens with them. */
export async function enterChatAtSavedTail(conversationLocalId: string): Promise<void> {
  const id = conversationLocalId.trim()
  if (!id) return
  const { actions } = chatService()
  // The chat room says what went wrong.
  actions.loadMessages(id).catch(() => undefined)
  await actions.whenEnterTailReady(id)
}
