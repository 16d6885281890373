/*
 * Provides a letter's second text and the switch that shows it. The text comes from the message,
 * from an answer fetched here or from the paper when the body differs from it. toggle flips a text
 * that is there and otherwise asks for one. The watcher starts afresh with another message and
 * shows texts that arrive later.
 */
import { computed, onBeforeUnmount, ref, watch, type ComputedRef } from 'vue'
import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import { useMe } from '@/core/root/session-lifecycle'
import { useWechat } from '@/core/root/use-wechat'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { MessageLetter } from './letter-message'

/** The letter's other text: its Chinese, or the original behind a text that was made for display. */
export function useLetterPageTranslation(
  message: ComputedRef<ChatMessage | null>,
  letter: ComputedRef<MessageLetter | null>,
) {
  const { requestChineseCompanion } = useWechat()
  const { user } = useMe()
  const isShown = ref(false)
  const isRequesting = ref(false)
  /** The server translates and sends the text with the message. */
  const isPending = ref(false)
  const hasFailed = ref(false)
  const fetched = ref('')
  let isMounted = true
  onBeforeUnmount(() => (isMounted = false))

  const canRequest = computed(() => message.value?.canRequestZhTranslation === true)
  const text = computed(() => {
    const translation = message.value?.zhTranslation?.trim() || fetched.value
    // As long as a translation can be requested, the original isn't offered; toggle would flip to
    // it and not send the request.
    if (translation || canRequest.value || !letter.value) return translation
    const { paperBody, body } = letter.value
    return paperBody.trim() === body.trim() ? '' : paperBody.trim()
  })
  const isLoading = computed(() => isRequesting.value || message.value?.zhTranslationStatus === 'pending')
  const isAutomatic = computed(() => user.value?.autoTranslate === true)

  function fail(): void {
    hasFailed.value = true
    showCwGlobalToast('翻译失败，请重试')
  }

  async function toggle(): Promise<void> {
    const id = message.value?.id
    if (!id || isLoading.value) return
    if (text.value) {
      isShown.value = !isShown.value
      return
    }
    if (!canRequest.value) return
    isRequesting.value = true
    hasFailed.value = false
    // A rejected request becomes null and ends in fail, like an answer without text.
    const answer = await requestChineseCompanion(id).catch(() => null)
    // For another message the watcher has already reset the flags, so a late answer must not touch
    // them.
    if (!isMounted || message.value?.id !== id) return
    isRequesting.value = false
    const translation = answer?.status === 'ready' ? answer.zhTranslation?.trim() : ''
    // The text may have come with the message during the request, and then nothing is pending.
    if (answer?.status === 'pending') isPending.value = !text.value
    else if (!translation) fail()
    else {
      fetched.value = translation
      isShown.value = true
    }
  }

  watch(
    () => [message.value?.id, text.value, message.value?.zhTranslationStatus, isAutomatic.value] as const,
    ([id, other, status, automatic], before) => {
      // The first, immediate run has no earlier values and counts as a new message.
      if (!before || id !== before[0]) {
        isRequesting.value = isPending.value = hasFailed.value = false
        fetched.value = ''
        isShown.value = automatic && other !== ''
        return
      }
      if (other) {
        const hasArrived = other !== before[1] || automatic !== before[3]
        // A text that was asked for is shown. An unasked one needs automatic translation and a
        // change just now, so a mere change of status doesn't reopen what the reader has hidden.
        if (isPending.value || isRequesting.value || (automatic && hasArrived)) isShown.value = true
        isRequesting.value = isPending.value = hasFailed.value = false
      } else if (isPending.value && status !== 'pending') {
        // The wait ended without a text, which counts as a failure but shows no toast.
        isPending.value = false
        hasFailed.value = true
      }
    },
    { immediate: true },
  )

  return {
    text,
    isShown,
    isLoading,
    hasFailed,
    isOffered: computed(() => !letter.value?.isInvite && (text.value !== '' || canRequest.value)),
    toggle,
  }
}
