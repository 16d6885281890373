import { ref } from 'vue'
import { useSensitiveInputNotice } from '@/account/data/use-sensitive-input-notice'
import { friendlyErrorText } from '@/core/error-texts'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { useTarvo } from '@/core/root/use-tarvo'
import { LocalStorageAdapter } from '@/platform/storage'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { messageOf, textForCode } from '../display/order-display'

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

/** Sends a wish, and says what stands in its way. */
export function useWishSubmit() {
  const { state, actions } = useTarvo()
  const { alert } = useDialog()
  const { checkOrNotice } = useSensitiveInputNotice()
  const isSubmitting = ref(false)
  const store = new LocalStorageAdapter()

  async function tellOfBatteries(): Promise<void> {
    const { wishQuote: quote } = state.value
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

  /** Whether the wish is on its way. */
  async function submit(wish: string): Promise<boolean> {
    if (isSubmitting.value || !wish || state.value.wishQuoteBlocked) return false
    if (!checkOrNotice(wish)) {
      void alert(SEND_BLOCKED_MESSAGE)
      return false
    }
    isSubmitting.value = true
    try {
      await tellOfBatteries()
      await actions.submitWish(wish)
      return true
    } catch (failure) {
      tellFailure(failure)
      return false
    } finally {
      isSubmitting.value = false
    }
  }
  return { isSubmitting, submit }
}
