/*
 * Submits a wish after checking its text, its price and whether the battery notice is due.
 * `submit` runs these steps in turn and hands failures to `tellFailure`, which picks a toast, a
 * reload or an alert. A wish whose answer never came is remembered in `unanswered`, and sending
 * the same text again skips the price check and the notice. `isSubmitting` lets one submission run
 * at a time.
 */
import { ref } from 'vue'
import { useSensitiveInputNotice } from '@/account/data/use-sensitive-input-notice'
import { friendlyErrorText } from '@/core/error-texts'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { useTarvo } from '@/core/root/use-tarvo'
import { stateOf } from '@/core/session/forgetting'
import { callOutcome } from '@/platform/call-outcome'
import { LocalStorageAdapter } from '@/platform/storage'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { messageOf, textForCode } from '../display/order-display'
import { wishPrice } from './wish-text'

const NOTICE_KEY = 'tarvo.wish.battery-notice'
const DAILY_LIMIT = 'tarvo_wish_daily_limit'
const TOASTS = [
  ['许得太勤了，过一会儿再许', 'tarvo_wish_too_frequent'],
  ['这一下还在扣费，稍等一下', 'tarvo_wish_in_flight'],
] as const
const ALERTS = [
  ['Orvil余额不够', 'tarvo_wish_insufficient_gold'],
  ['小电池余额不够', 'tarvo_wish_insufficient_battery', 'battery_insufficient'],
  ['许愿规则变化', 'tarvo_wish_billing_invalid'],
] as const

/** Perhaps the server has it: it goes out again as it is, though the next wish may cost something else. */
const unanswered = stateOf('persona', () => '')

/** Sends a wish, and says what stands in its way. */
export function useWishSubmit() {
  const { state, actions } = useTarvo()
  const { alert } = useDialog()
  const { checkOrNotice } = useSensitiveInputNotice()
  const isSubmitting = ref(false)
  const store = new LocalStorageAdapter()

  async function tellOfBatteries(): Promise<void> {
    const { wishQuote: quote } = state.value
    // Told once per store, and only when the quote just loaded is paid in batteries for a reason
    // other than `risk`.
    if (quote?.kind !== 'battery' || quote.reason === 'risk' || isNoticeSeen()) return
    await alert({ title: '今日Orvil许愿次数用完，可以使用小电池继续许愿' })
    try {
      store.setItem(NOTICE_KEY, '1')
    } catch {
      // Without a store it is told again next time.
    }
  }
  function isNoticeSeen(): boolean {
    try {
      return store.getItem(NOTICE_KEY) === '1'
    } catch {
      // A store that can't be read counts as not told yet.
      return false
    }
  }

  function tellFailure(failure: unknown): void {
    const message = messageOf(failure)
    const toast = textForCode(TOASTS, message)
    if (toast) showCwGlobalToast(toast)
    // The button says it as soon as it knows.
    else if (message.includes(DAILY_LIMIT)) actions.loadWishes().catch(() => undefined)
    else void alert(textForCode(ALERTS, message) ?? friendlyErrorText(failure))
  }

  /** False when no wish is left for today. */
  async function confirmPrice(): Promise<boolean> {
    // Must be read before the load replaces the quote. The prices are compared as shown: if
    // "2.5Orvil" becomes "2小电池", the error thrown here stops the wish and `tellFailure` finds its
    // text in `ALERTS`.
    const seen = wishPrice(state.value.wishQuote)
    await actions.loadWishes()
    // Ends without an alert, and `submit` returns false.
    if (state.value.wishQuoteBlocked) return false
    if (wishPrice(state.value.wishQuote) !== seen) throw new Error('tarvo_wish_billing_invalid')
    return true
  }

  /** Whether the wish is on its way. */
  async function submit(wish: string): Promise<boolean> {
    if (isSubmitting.value || !wish || state.value.wishQuoteBlocked) return false
    if (!checkOrNotice(wish)) {
      void alert(SEND_BLOCKED_MESSAGE)
      return false
    }
    isSubmitting.value = true
    try {
      // The texts must be exactly equal; a wish changed by one character goes through the price
      // check again.
      if (unanswered.value !== wish) {
        if (!(await confirmPrice())) return false
        await tellOfBatteries()
      }
      // Remembered before the call, so that a timeout or lost connection leaves it in place.
      // Success clears it, and so does a refusal, after which the same text is checked like a new
      // one.
      unanswered.value = wish
      await actions.submitWish(wish)
      unanswered.value = ''
      return true
    } catch (failure) {
      if (callOutcome(failure) === 'refused') unanswered.value = ''
      tellFailure(failure)
      return false
    } finally {
      isSubmitting.value = false
    }
  }
  return { isSubmitting, submit }
}
