import { reactive, ref, watch } from 'vue'
import type { TarvoOrder } from '../data/tarvo-records'
import { preloadEatMedia } from '../eating/eat-media'

export type OrderSlot = 'receipt' | 'review'

const isSlot = (id: string): id is OrderSlot => id === 'receipt' || id === 'review'

/** The main button, which first takes the food and then asks how it was. */
export function useOrderSlot(order: () => TarvoOrder | undefined) {
  const slot = ref<OrderSlot | null>(null)
  const labels = reactive<Record<OrderSlot, string>>({ receipt: '确认收货', review: '去评价' })
  let isLocked = false

  function update(): void {
    if (isLocked) return
    const action = order()?.presentation?.actions?.find(({ id }) => isSlot(id))
    if (!action || !isSlot(action.id)) return void (slot.value = null)
    labels[action.id] = action.label
    slot.value = action.id
  }
  watch(order, update, { immediate: true })
  watch(slot, (mode) => mode === 'receipt' && preloadEatMedia(), { immediate: true })

  return {
    slot,
    labels,
    /** While the food is being eaten the button stays what it is. */
    lock: () => (isLocked = true),
    unlock(): void {
      isLocked = false
      update()
    },
  }
}
