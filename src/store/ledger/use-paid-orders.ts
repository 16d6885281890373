/*
 * Holds the paid orders with their loading and failure state. load fetches each time, while
 * loadOnce does nothing during a request or after a success.
 */
import { ref, shallowRef } from 'vue'
import { listBatteryOrders, type BatteryOrder } from '../data/orders'

export function usePaidOrders() {
  const orders = shallowRef<BatteryOrder[]>([])
  const isLoading = ref(false)
  const failure = ref('')
  let isLoaded = false

  async function load(): Promise<void> {
    isLoading.value = true
    failure.value = ''
    try {
      orders.value = await listBatteryOrders('PAID')
      // Set only on success, so loadOnce tries again after a failure.
      isLoaded = true
    } catch {
      failure.value = '暂时无法获取Velmora 订单记录'
    } finally {
      isLoading.value = false
    }
  }

  async function loadOnce(): Promise<void> {
    if (!isLoaded && !isLoading.value) await load()
  }

  return { orders, isLoading, failure, load, loadOnce }
}
