/*
 * Keeps one message at a time open for editing and carries its text from draft to saved message.
 * Typing feeds a draft stored per message, openEdit prefers that draft to the message's own body,
 * and close clears it. saveEdit sends the text through the outgoing gate, which is handed save as
 * a callback. A failed save leaves both the edit and its draft in place.
 */
import { readonly, ref, watch } from 'vue'
import { useSensitiveInputNotice } from '@/account/data/use-sensitive-input-notice'
import { draftOf, saveDraft } from '@/core/drafts'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { useWechat } from '@/core/root/use-wechat'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { ChatMessage } from '../../data/rules/chat-message'
import { chatSendErrorText, sendErrorMessage } from '@/ui/chat/chat-send-errors'
import type { RoomConversation } from '../contracts'
import { useOutgoingGate } from '../sending/use-outgoing-gate'

const draftPlace = (messageId: string) => `message-edit:${messageId}`

/** Rewrites a message in its place, the user's own or a character's. */
export function useMessageEdit(room: RoomConversation, onEdited: (messageId: string) => void) {
  const { editMessage } = useWechat()
  const { checkOrNotice } = useSensitiveInputNotice()
  const passGate = useOutgoingGate(room, checkOrNotice)
  const editedId = ref<string | null>(null)
  const editText = ref('')
  const isSaving = ref(false)

  // Other pages may take the room away while the user writes.
  watch(editText, (text) => editedId.value && saveDraft(draftPlace(editedId.value), text), { flush: 'sync' })

  function openEdit({ id, body }: ChatMessage): void {
    // With no edit open, editedId is still null on this line, so the sync watcher saves no draft
    // for a message that was merely opened.
    editText.value = draftOf(draftPlace(id)) || body.trim()
    editedId.value = id
  }

  function close(): void {
    // The draft is emptied while the id is still known; the next openEdit then starts from the
    // message's body again.
    if (editedId.value) saveDraft(draftPlace(editedId.value), '')
    editedId.value = null
  }

  function cancelEdit(): void {
    // During a save the edit stays open, so that its text is still there if the save fails.
    if (!isSaving.value) close()
  }

  function saveEdit(): void {
    const id = editedId.value
    const text = editText.value.trim()
    if (room.isReadOnly.value || isSaving.value || !id || !text) return
    if (passGate(text, () => void save(id, text)) === 'blocked') showCwGlobalToast(SEND_BLOCKED_MESSAGE)
  }

  async function save(id: string, text: string): Promise<void> {
    isSaving.value = true
    try {
      await editMessage(room.conversationId.value, id, text)
      onEdited(id)
      close()
    } catch (error) {
      showCwGlobalToast(chatSendErrorText(sendErrorMessage(error)))
    } finally {
      isSaving.value = false
    }
  }

  return {
    editedId: readonly(editedId),
    editText,
    isSaving: readonly(isSaving),
    openEdit,
    cancelEdit,
    saveEdit,
  }
}
