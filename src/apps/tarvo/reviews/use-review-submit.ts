/*
 * Sends a review and paces what the user sees of it: at least two seconds of submitting, one
 * second of being done, then leaving. After a success isSubmitting stays true, so the same form
 * can't send twice; a failure frees it if the page is still open.
 */
import { onUnmounted, ref, watch } from 'vue'
import { useSensitiveInputNotice } from '@/account/data/use-sensitive-input-notice'
import { friendlyErrorText } from '@/core/error-texts'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { useTarvo } from '@/core/root/use-tarvo'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useDialog } from '@/ui/dialog/use-dialog'
import { messageOf, textForCode } from '../display/order-display'
import { wait } from '../display/receiver-chat'

const LEAST_MS = 2000
const DONE_MS = 1000
const TEXTS = [
  ['该订单已评价', 'tarvo_review_already_exists'],
  ['订单完成后才能评价', 'tarvo_review_order_not_completed'],
  ['评价最多 200 字', 'tarvo_review_body_too_long'],
] as const

export function useReviewSubmit({ onSent, leave }: { onSent: () => void; leave: () => void }) {
  const { actions } = useTarvo()
  const { alert } = useDialog()
  const { checkOrNotice } = useSensitiveInputNotice()
  const isSubmitting = ref(false)
  const isDone = ref(false)
  const mayLeave = ref(false)
  const isTopPage = useIsTopPage()
  let isOpen = true
  onUnmounted(() => (isOpen = false))
  // Another page may have come in front meanwhile.
  watch([mayLeave, isTopPage], ([may, isTop]) => may && isTop && leave())

  async function submit(review: { orderId: string; rating: number; body: string }): Promise<void> {
    if (isSubmitting.value) return
    // A refused text stops here, before isSubmitting is set, so it can be changed and sent again.
    if (!checkOrNotice(review.body)) return void alert(SEND_BLOCKED_MESSAGE)
    const start = Date.now()
    isSubmitting.value = true
    try {
      await actions.submitReview(review)
      // Called as soon as the review is accepted, ahead of the waits and even if the page has
      // closed meanwhile.
      onSent()
      // Waits only for what is left: after a reply in 500 ms another 1500, after 3 seconds
      // nothing.
      await wait(Math.max(0, LEAST_MS - (Date.now() - start)))
      if (!isOpen) return
      isDone.value = true
      await wait(DONE_MS)
      // Leaves through the watcher above, which holds back until this page is on top.
      mayLeave.value = true
    } catch (failure) {
      if (!isOpen) return
      isSubmitting.value = false
      void alert(textForCode(TEXTS, messageOf(failure)) ?? friendlyErrorText(failure))
    }
  }
  return { isSubmitting, isDone, submit }
}
