/*
 * Holds one shared toast queue and mirrors its visible cards into a Vue ref. Server news is
 * normalized, split and queued in order; the result comes back through the subscription.
 */
import { shallowRef, type Ref } from 'vue'
import { forgetWith } from '@/core/session/forgetting'
import { normalizeBondToastPayload, splitBondToastPayload } from './bond-toast-payload'
import { createBondToastQueue, type BondToastItem } from './bond-toast-queue'

export const bondToastQueue = createBondToastQueue({
  // The wrappers look up the global timers at each call, so fake ones installed later take effect
  // too.
  setTimeout: (work, ms) => setTimeout(work, ms),
  clearTimeout: (timer) => clearTimeout(timer as ReturnType<typeof setTimeout>),
})

const items = shallowRef<readonly BondToastItem[]>([])
bondToastQueue.subscribe((visible) => {
  // The queue hands over a new array each time; a shallow ref wouldn't notice a change inside the
  // old one.
  items.value = visible
})

/** Takes what the server sent; what isn't a bond's change shows nothing. */
export function showBondToast(value: unknown): void {
  const payload = normalizeBondToastPayload(value)
  if (payload) splitBondToastPayload(payload).forEach((each) => bondToastQueue.enqueue(each))
}

export function useBondToast(): { items: Readonly<Ref<readonly BondToastItem[]>> } {
  return { items }
}

export const dismissBondToast = (id: number): void => bondToastQueue.dismiss(id)
export const clearBondToast = (): void => bondToastQueue.clear()
forgetWith('persona', clearBondToast)
