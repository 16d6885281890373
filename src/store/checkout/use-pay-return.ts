/*
 * Notices that the user is back from a payment page and asks how it went. `watchForReturn` leaves
 * a marker in session storage and waits for an event of the page or for the timer;
 * `askAfterReload` relies on that marker when the app itself was replaced. Both look up `isPaid`
 * first and end in `ask`, which calls `onPaid` only if the user confirms.
 */
import { onBeforeUnmount } from 'vue'
import { dismissAllDialogs, useDialog } from '@/ui/dialog/use-dialog'
import { useTimer } from '@/ui/preview/use-timer'
import { clearPayReturn, isPayReturnOf, markPayReturn } from './pay-return-marker'

const LONGEST_WAIT_MS = 3500
const MESSAGES = {
  paid: '若已在微信完成支付，请点「已完成支付」查看订单。',
  open: '未检测到支付完成。若你其实已付，仍可点「已完成支付」刷新订单。',
}

/** Asks whoever comes back from a payment page whether they have paid. */
export function usePayReturn(orderNo: () => string, isPaid: () => Promise<boolean>, onPaid: () => void) {
  const dialog = useDialog()
  const timer = useTimer()
  let stopListening = (): void => undefined
  let isAsking = false
  let isGone = false

  async function ask(hasPaidAlready: boolean): Promise<void> {
    // One dialog at a time, and none once the component is gone.
    if (isAsking || isGone) return
    isAsking = true
    const hasPaid = await dialog.confirm({
      title: '是否已完成支付？',
      message: hasPaidAlready ? MESSAGES.paid : MESSAGES.open,
      confirmText: '已完成支付',
      cancelText: '未完成',
    })
    isAsking = false
    // The component may have been unmounted while the dialog was open; `onPaid` must not run then.
    if (isGone) return
    endWatch()
    clearPayReturn(orderNo())
    if (hasPaid) onPaid()
  }

  /** After the app was loaded anew: once, and for this order only. */
  function askAfterReload(): void {
    if (!isPayReturnOf(orderNo())) return
    clearPayReturn(orderNo())
    void askWithOrder()
  }

  /** Nobody who has paid should read that they haven't. */
  async function askWithOrder(): Promise<void> {
    await ask(await isPaid())
  }

  function endWatch(): void {
    timer.stop()
    stopListening()
  }

  function watchForReturn(): void {
    // A second call replaces the first watch, so listeners don't pile up.
    endWatch()
    markPayReturn(orderNo())
    const back = () => {
      // If the timer fires while the page is hidden, the listeners stay and ask on the return.
      if (document.visibilityState !== 'visible') return
      // Coming back can raise several of these events; the first one removes the listeners for the
      // rest, so one question is asked.
      endWatch()
      clearPayReturn(orderNo())
      void askWithOrder()
    }
    document.addEventListener('visibilitychange', back)
    window.addEventListener('focus', back)
    window.addEventListener('pageshow', back)
    stopListening = () => {
      document.removeEventListener('visibilitychange', back)
      window.removeEventListener('focus', back)
      window.removeEventListener('pageshow', back)
    }
    timer.start(LONGEST_WAIT_MS, back)
  }

  onBeforeUnmount(() => {
    // Set before the dialog is dismissed, so that `ask` stops whatever answer it gets.
    isGone = true
    endWatch()
    if (isAsking) dismissAllDialogs()
  })

  return { ask, askAfterReload, watchForReturn }
}
