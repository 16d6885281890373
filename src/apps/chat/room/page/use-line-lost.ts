import { readonly, ref, watch, type Ref } from 'vue'
import { gatewayState } from '@/core/root/connection'

/** Most gaps are over before anybody has read a word about them. */
const SAID_AFTER_MS = 2000

/** Whether the connection has been gone for long enough to say so. */
export function useLineLost(): Readonly<Ref<boolean>> {
  const isLost = ref(false)
  watch(
    () => gatewayState.value === 'connected',
    (isConnected, _before, onCleanup) => {
      isLost.value = false
      if (isConnected) return
      const timer = setTimeout(() => (isLost.value = true), SAID_AFTER_MS)
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true },
  )
  return readonly(isLost)
}
