import { onUnmounted, ref, shallowRef } from 'vue'
import { useTarvo } from '@/core/root/use-tarvo'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import type { TarvoCheckoutInput } from '../data/tarvo-actions'
import { TARVO_APP_ID } from '../data/tarvo-keys'
import type { TarvoCartShop } from '../data/tarvo-records'
import { wait } from '../display/receiver-chat'
import { checkoutErrorText } from './checkout-error-text'

const LEAST_PAYING_MS = 2000
const PAID_SHOWN_MS = 800
const LEAVING_MS = 280

/** Pays, shows that it is paid, and leads on to the order; the order page comes even when the sheet is gone. */
export function useCheckoutPayment(close: () => void) {
  const { actions } = useTarvo()
  const { navigate } = useShellNavigation()
  const { alert } = useDialog()

  const isPaying = ref(false)
  const paid = ref<'shown' | 'leaving' | null>(null)
  /** What is being paid: the cart itself is empty as soon as the server has the order. */
  const frozen = shallowRef<TarvoCartShop[] | null>(null)
  let attempt = 0
  onUnmounted(() => (attempt += 1))

  async function pay(shops: TarvoCartShop[], input: TarvoCheckoutInput): Promise<void> {
    const mine = ++attempt
    const isCurrent = () => mine === attempt
    const start = Date.now()
    isPaying.value = true
    frozen.value = shops
    try {
      const { orderIds } = await actions.checkout(input)
      if (isCurrent()) await wait(Math.max(0, LEAST_PAYING_MS - (Date.now() - start)))
      if (isCurrent()) {
        paid.value = 'shown'
        await wait(PAID_SHOWN_MS)
      }
      if (isCurrent()) {
        close()
        paid.value = 'leaving'
      }
      openOrders(orderIds, !input.recipientCharacterId)
      await wait(LEAVING_MS)
      if (isCurrent()) paid.value = null
    } catch (error) {
      if (!isCurrent()) return
      frozen.value = null
      void alert(checkoutErrorText(error))
    } finally {
      if (isCurrent()) isPaying.value = false
    }
  }

  function openOrders([orderId, ...others]: string[], isForSelf: boolean): void {
    if (!orderId || others.length) return navigate(TARVO_APP_ID, 'OrderList')
    navigate(TARVO_APP_ID, 'OrderDetail', { orderId, ...(isForSelf && { armArrival: '1' }) })
  }

  return { isPaying, paid, frozen, pay }
}
