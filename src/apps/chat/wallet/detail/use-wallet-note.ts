/*
 * Finds one message of the chat by its id and derives from it the note that goes with the money
 * and the state of its Chinese translation. What it returns is computed from the live message and
 * the detail snapshot, so a translation that arrives later shows without another call. toggle
 * opens the line and asks for a translation when there is none, and a watcher closes the line if
 * the waiting ends with nothing.
 */
import { computed, ref, watch, type Ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { trimmedText } from '@/platform/read-values'
import { RED_PACKET_DEFAULT_NOTE, walletNoteDisplay } from '../../data/rules/wallet-cards'
import type { WalletMessageSnapshot } from '../../data/wallet-notice-cache'

/** The words that came with the money, and their Chinese. */
export function useWalletNote(
  { conversationLocalId, messageId }: { conversationLocalId: string; messageId: string },
  detail: Ref<WalletMessageSnapshot | null>,
) {
  const wechat = useWechat()
  const isOpen = ref(false)
  /** None while the chat itself isn't loaded. */
  const message = computed(() => wechat.messagesFor(conversationLocalId).find(({ id }) => id === messageId))
  const zhText = computed(() => trimmedText(message.value?.zhTranslation))
  const isWaiting = computed(() => message.value?.zhTranslationStatus === 'pending')

  // An answer of "pending" leaves the line open in toggle, so this closes it once the message
  // stops waiting and still has no Chinese text.
  watch(isWaiting, (waits, waited) => {
    if (waited && !waits && !zhText.value) isOpen.value = false
  })

  async function toggle(): Promise<void> {
    isOpen.value = !isOpen.value
    // Closing asks for nothing, and neither does opening a translation that is already here.
    if (!isOpen.value || zhText.value) return
    // Without a translation the line closes again, which says enough.
    const status = await wechat.requestChineseCompanion(messageId).then(
      (answer) => answer.status,
      () => 'failed',
    )
    if (status !== 'pending' && !zhText.value) isOpen.value = false
  }

  return {
    note: computed(() =>
      walletNoteDisplay({
        noteText: trimmedText(message.value?.metadata?.walletText) || trimmedText(detail.value?.text),
        displayText: message.value?.walletNoteDisplayText,
        displayTextStatus: message.value?.walletNoteDisplayStatus,
        fallbackText: detail.value?.kind === 'red_packet' ? RED_PACKET_DEFAULT_NOTE : '',
        canRequestZhTranslation: message.value?.canRequestZhTranslation,
      }),
    ),
    translation: computed(() => ({
      zhText: zhText.value,
      zhOpen: isOpen.value,
      zhLoading: isOpen.value && !zhText.value && isWaiting.value,
    })),
    toggle,
  }
}

export type WalletNote = ReturnType<typeof useWalletNote>
