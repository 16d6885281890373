/*
 * Follows one order in the shared state and decides when to load it again. Loads come from
 * mounting, a timer, the page coming to the top, a changed badge and a changed acting character,
 * while a pushed order is noted without a load. Every load that ends in its turn with an order at
 * hand goes through planReload, which sets the next timer only while there is something to wait
 * for.
 */
import { computed, onMounted, onUnmounted, ref, watch } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { useEngagement } from '@/core/root/engagement'
import { useTarvo } from '@/core/root/use-tarvo'
import { getActingCharacterId } from '@/core/session/acting-identity'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useDialog } from '@/ui/dialog/use-dialog'
import { armRiderCall, pushedTarvoOrder } from '../data/rider-call'
import { isActiveOrderStatus } from '../display/order-display'
import { syncTarvoDeliveryProgress } from '../progress/delivery-progress'

const TRANSLATING_MS = 2000
const UNDER_WAY_MS = 10_000
const TICK_MS = 1000

/** One order, kept fresh while it is looked at, with a clock for its countdowns. */
export function useOrderDetail(orderId: () => string, armsCall: () => boolean, onLoaded: () => void) {
  const { state, actions } = useTarvo()
  const { getBadgeValue } = useEngagement()
  const { alert } = useDialog()
  const isTopPage = useIsTopPage()

  const order = computed(() => state.value.orderById[orderId()])
  watch(order, (shown) => shown && syncTarvoDeliveryProgress(shown), { immediate: true })
  const error = ref('')
  const now = ref(Date.now())
  // Raised by each load, by a push for this order and by unmounting. A load whose number is no
  // longer the current one drops its outcome, success or failure.
  let sequence = 0
  let isArmed = false
  let reload: ReturnType<typeof setTimeout> | undefined
  const clock = setInterval(() => (now.value = Date.now()), TICK_MS)

  async function load({ quiet = false } = {}): Promise<void> {
    const wasThere = Boolean(order.value)
    const mine = ++sequence
    if (!wasThere) error.value = ''
    try {
      const loaded = await actions.loadOrder(orderId())
      if (mine !== sequence) return
      error.value = ''
      // Moves the clock at once, so the countdown isn't up to a second behind the order just
      // loaded.
      now.value = Date.now()
      onLoaded()
      if (armsCall() && !isArmed) {
        isArmed = true
        armRiderCall(loaded, getActingCharacterId())
      }
      planReload()
    } catch (failure) {
      if (mine !== sequence) return
      const text = friendlyErrorText(failure)
      // With no order to show, the failure stands on the page. Otherwise it becomes an alert,
      // unless the load was a quiet one. The order is read again because it may have arrived
      // during the wait.
      if (!wasThere && !order.value) error.value = text
      else if (!quiet) void alert(text)
      // An order under way is looked after also when one look at it has failed.
      if (order.value) planReload()
    }
  }

  function planReload(): void {
    // Clearing first keeps one timer at most, whichever path planned the last one.
    clearTimeout(reload)
    const isTranslating = order.value?.takeoutRemarkZhStatus === 'pending'
    if (!isTranslating && !isActiveOrderStatus(order.value?.status)) return
    reload = setTimeout(() => void load({ quiet: true }), isTranslating ? TRANSLATING_MS : UNDER_WAY_MS)
  }

  onMounted(() => load())
  onUnmounted(() => {
    // Without this, a load still in flight would plan a new timer after the page is gone.
    sequence += 1
    clearTimeout(reload)
    clearInterval(clock)
  })
  const loadQuietly = () => void load({ quiet: true })
  watch(isTopPage, (isTop) => isTop && loadQuietly())
  watch(
    () => getBadgeValue('shell.app.tarvo'),
    () => isTopPage.value && loadQuietly(),
  )
  watch(getActingCharacterId, loadQuietly)
  watch(pushedTarvoOrder, (pushed) => {
    if (pushed?.id !== orderId()) return
    // Takes the turn from a load in flight, so neither its callback nor its error follows the
    // push.
    sequence += 1
    actions.noteOrder(pushed)
    planReload()
  })

  return { order, error, now, load }
}
