/*
 * Builds the picker under a letter and sends the reader's choice. A choice that the letter itself
 * carries outranks the local pick and status. Selecting sets the status to editing; confirming
 * leads through submitting to submitted or error.
 */
import { computed, onBeforeUnmount, ref, type ComputedRef } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import type { MessageLetter } from './letter-message'

/** The answers under a letter; an invitation shows those of its reader and takes none here. */
export function useLetterPageReply(
  props: { conversationLocalId: string; messageId: string },
  letter: ComputedRef<MessageLetter | null>,
) {
  const { chooseHandwrittenLetterFork } = useWechat()
  const picked = ref('')
  const status = ref<'editing' | 'submitting' | 'submitted' | 'error'>('editing')
  let isMounted = true
  onBeforeUnmount(() => (isMounted = false))

  const chosen = computed(() => letter.value?.reply?.chosenOptionKey ?? '')
  // The error status isn't among these, so the reader can pick or confirm again after a failure.
  const isLocked = computed(
    () =>
      letter.value?.isInvite ||
      chosen.value !== '' ||
      status.value === 'submitting' ||
      status.value === 'submitted',
  )
  const picker = computed(() => {
    const shown = letter.value
    if (!shown || shown.isRelationshipReply) return null
    if (shown.isInvite) {
      // An invitation without usable options shows no picker at all.
      if (!shown.inviteOptions.length) return null
      return {
        options: shown.inviteOptions,
        selectedId: shown.inviteChoice,
        status: 'editing' as const,
        heading: 'Ta的选择',
        readonly: true,
      }
    }
    if (!shown.reply) return null
    return {
      options: shown.reply.options.map(({ key, label }) => ({ id: key, label })),
      selectedId: chosen.value || picked.value,
      status: chosen.value ? ('submitted' as const) : status.value,
      heading: shown.reply.heading,
      confirmCopy: shown.reply.submitCopy,
      senderName: shown.senderName,
    }
  })

  function select(id: string): void {
    if (isLocked.value) return
    picked.value = id
    // A new pick also clears an earlier error.
    status.value = 'editing'
  }

  async function confirm(): Promise<void> {
    if (!picked.value || isLocked.value) return
    // Set before the request goes out, so a second tap finds the picker locked.
    status.value = 'submitting'
    try {
      await chooseHandwrittenLetterFork(props.conversationLocalId, props.messageId, picked.value)
      // Once the page is gone, the outcome is no longer written.
      if (isMounted) status.value = 'submitted'
    } catch {
      // The letter was read again meanwhile: it knows whether the choice has arrived.
      if (isMounted) status.value = chosen.value ? 'submitted' : 'error'
    }
  }

  return { picker, select, confirm }
}
