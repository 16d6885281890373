/*
 * Holds the text being written and sends it, once the gate lets it pass, through
 * actions.sendMessage. The field is emptied at once, and isSending keeps a second send out until
 * the first settles.
 */
import { onScopeDispose, readonly, ref, watch } from 'vue'
import { gateOutgoingText } from '@/account/data/crisis-gate'
import { useSensitiveInputNotice } from '@/account/data/use-sensitive-input-notice'
import { usePersonaDraft } from '@/core/persona-drafts'
import { useZovadudureveviv } from '@/core/root/use-zovadudureveviv'

/** The field below the talk. A text that isn't sent comes back into it. */
export function useAssistantComposer() {
  const { actions } = useZovadudureveviv()
  const { noticeText, checkOrNotice, clearNotice } = useSensitiveInputNotice()
  const text = ref('')
  usePersonaDraft(text, () => 'assistant')
  watch(text, clearNotice)
  const isSending = ref(false)
  let isGone = false
  onScopeDispose(() => (isGone = true))

  async function sendNow(): Promise<void> {
    const written = text.value
    // Checked again because the gate is given this function and could call it later, when the text
    // has changed or the scope has gone.
    if (!written.trim() || isSending.value || isGone) return
    isSending.value = true
    text.value = ''
    try {
      await actions.sendMessage(written)
    } catch {
      // Words typed during the attempt win over the failed text.
      text.value = text.value || written
    } finally {
      isSending.value = false
    }
  }

  async function send(): Promise<void> {
    const words = text.value.trim()
    if (!words || isSending.value) return
    if (gateOutgoingText(words, sendNow, () => checkOrNotice(words)) === 'proceed') await sendNow()
  }

  return { text, isSending: readonly(isSending), noticeText, send }
}
