/*
 * Shows cart errors as alerts through a single watcher shared by all pages that use it. The module
 * counts the mounted users: the first starts the watcher and the last to leave stops it.
 */
import { effectScope, onMounted, onUnmounted, watch, type EffectScope } from 'vue'
import { useTarvo } from '@/core/root/use-tarvo'
import { useDialog } from '@/ui/dialog/use-dialog'
import { cartErrorText } from '../display/order-display'

let users = 0
let scope: EffectScope | null = null

/** Says once what went wrong with the cart, however many pages show it. */
export function useCartErrorAlerts(): void {
  onMounted(() => {
    users += 1
    if (users > 1) return
    // Detached, so that the watcher outlives the page that started it while another page is still
    // mounted.
    scope = effectScope(true)
    scope.run(() => {
      const { state, actions } = useTarvo()
      const { alert } = useDialog()
      watch(
        () => state.value.lastError,
        (code) => {
          if (!code) return
          actions.dismissCartError()
          const text = cartErrorText(code)
          if (text) void alert(text)
        },
        { immediate: true },
      )
    })
  })
  onUnmounted(() => {
    users -= 1
    if (users === 0) scope?.stop()
  })
}
