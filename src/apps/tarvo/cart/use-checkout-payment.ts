/*
 * Runs a checkout and the short show that follows it. One call of pay freezes the cart, sends the
 * order, keeps the paying state up for a minimum time, shows the paid mark, closes the sheet and
 * opens the order. Every run has a number, and unmounting or a newer run makes the older one
 * stale: it then skips the waits for display and the sheet's state, but a paid order is still
 * opened.
 */
import { onUnmounted, ref, shallowRef } from 'vue'
import { openWechatWalletCard } from '@/apps/chat/data/api/wallet'
import {
  ORVIL_CARD_OPEN_ACTION_TEXT,
  ORVIL_CARD_OPEN_CANCEL_TEXT,
  ORVIL_CARD_OPEN_MESSAGE,
  ORVIL_CARD_OPEN_TITLE,
} from '@/apps/chat/data/rules/wallet-texts'
import { useTarvo } from '@/core/root/use-tarvo'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import type { TarvoCheckoutInput } from '../data/tarvo-actions'
import { TARVO_APP_ID } from '../data/tarvo-keys'
import type { TarvoCartShop } from '../data/tarvo-records'
import { messageOf } from '../display/order-display'
import { wait } from '../display/receiver-chat'
import { checkoutErrorText } from './checkout-error-text'

const LEAST_PAYING_MS = 2000
const PAID_SHOWN_MS = 800
const LEAVING_MS = 280
const NO_CARD = 'wechat_wallet_card_not_opened'
/** Refusals that the shop's fresh figures explain. */
const OUTDATED = ['tarvo_delivery_fee_mismatch', 'tarvo_below_min_order']

/** Pays, shows that it is paid, and leads on to the order; the order page comes even when the sheet is gone. */
export function useCheckoutPayment({ onPaid, close }: { onPaid: () => void; close: () => void }) {
  const { actions } = useTarvo()
  const { navigate } = useShellNavigation()
  const { alert, confirm } = useDialog()

  const isPaying = ref(false)
  const paid = ref<'shown' | 'leaving' | null>(null)
  /** What is being paid: the cart itself is empty as soon as the server has the order. */
  const frozen = shallowRef<TarvoCartShop[] | null>(null)
  let attempt = 0
  // Raising the number on unmount makes isCurrent false for a run still under way.
  onUnmounted(() => (attempt += 1))

  async function pay(shops: TarvoCartShop[], input: TarvoCheckoutInput): Promise<void> {
    // Each run keeps its own number, so that after every wait it can tell whether the sheet still
    // belongs to it.
    const mine = ++attempt
    const isCurrent = () => mine === attempt
    const start = Date.now()
    isPaying.value = true
    frozen.value = shops
    try {
      const { orderIds } = await actions.checkout({ ...input, seen: shops })
      onPaid()
      // Fills up the minimum: an answer after 700 ms waits 1300 more, one after 2600 ms waits no
      // longer.
      if (isCurrent()) await wait(Math.max(0, LEAST_PAYING_MS - (Date.now() - start)))
      if (isCurrent()) {
        paid.value = 'shown'
        await wait(PAID_SHOWN_MS)
      }
      if (isCurrent()) {
        close()
        paid.value = 'leaving'
      }
      // Not tied to isCurrent, since the order exists by now whether or not the sheet does.
      openOrders(orderIds, !input.recipientCharacterId)
      await wait(LEAVING_MS)
      if (isCurrent()) paid.value = null
    } catch (error) {
      if (!isCurrent()) return
      // Gives up the frozen copy, as nothing has been bought. On success it stays, for the live
      // cart no longer holds these shops.
      frozen.value = null
      // Needs at least one shop in the list. The dialog isn't awaited, so the paying state ends
      // without waiting for the user's answer.
      void explain(error, shops[0]!.shopId)
    } finally {
      if (isCurrent()) isPaying.value = false
    }
  }

  async function explain(error: unknown, shopId: string): Promise<void> {
    const message = messageOf(error)
    // Runs beside the alert; if this load fails, the alert is still all the user sees.
    if (OUTDATED.some((code) => message.includes(code))) actions.loadShop(shopId).catch(() => undefined)
    if (!message.includes(NO_CARD)) return alert(checkoutErrorText(error))
    const isAgreed = await confirm({
      title: ORVIL_CARD_OPEN_TITLE,
      message: ORVIL_CARD_OPEN_MESSAGE,
      confirmText: ORVIL_CARD_OPEN_ACTION_TEXT,
      cancelText: ORVIL_CARD_OPEN_CANCEL_TEXT,
    })
    if (!isAgreed) return
    // Only opens the card; the user has to start the payment again.
    try {
      await openWechatWalletCard()
    } catch (failure) {
      await alert(checkoutErrorText(failure))
    }
  }

  function openOrders([orderId, ...others]: string[], isForSelf: boolean): void {
    // One order opens its own page; none or several lead to the list.
    if (!orderId || others.length) return navigate(TARVO_APP_ID, 'OrderList')
    navigate(TARVO_APP_ID, 'OrderDetail', { orderId, ...(isForSelf && { armArrival: '1' }) })
  }

  return { isPaying, paid, frozen, pay }
}
