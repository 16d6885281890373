import { readonly, ref } from 'vue'
import { useSensitiveInputNotice } from '@/account/data/use-sensitive-input-notice'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { useWechat } from '@/core/root/use-wechat'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { ChatMessage } from '../../data/rules/chat-message'
import { chatSendErrorText, sendErrorMessage } from '@/ui/chat/chat-send-errors'
import type { RoomConversation } from '../contracts'
import { useOutgoingGate } from '../sending/use-outgoing-gate'

/** Rewrites a message in its place, the user's own or a character's. */
export function useMessageEdit(room: RoomConversation, onEdited: (messageId: string) => void) {
  const { editMessage } = useWechat()
  const { checkOrNotice } = useSensitiveInputNotice()
  const passGate = useOutgoingGate(room, checkOrNotice)
  const editedId = ref<string | null>(null)
  const editText = ref('')
  const isSaving = ref(false)

  function openEdit({ id, body }: ChatMessage): void {
    editedId.value = id
    editText.value = body.trim()
  }

  function cancelEdit(): void {
    if (!isSaving.value) editedId.value = null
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
      editedId.value = null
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
