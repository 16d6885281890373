/*
 * Puts a danger dialog between a delete button and the actual removal. While the dialog is open,
 * going back or unmounting answers it with no, and the removal itself runs only if the user agreed
 * and the situation is unchanged.
 */
import { onBeforeUnmount } from 'vue'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { dialogState, resolveDialog, useDialog } from '@/ui/dialog/use-dialog'

const TITLE = '确认删除么？'

/** Asks before something is removed. What has vanished or is left meanwhile isn't removed any more. */
export function useConfirmedRemoval(
  isStillThere: (value: string) => boolean,
  remove: (value: string) => void,
) {
  const routeKey = useRouteFrameKey()
  const { currentRoute, registerBackInterceptor } = useShellNavigation()
  const { confirmDanger } = useDialog()
  let isPending = false

  // Closes only this hook's own dialog, known by the pending flag and the title, and returns
  // whether it did.
  function dismiss(): boolean {
    if (!isPending || !dialogState.open || dialogState.title !== TITLE) return false
    isPending = false
    resolveDialog(false)
    return true
  }
  onBeforeUnmount(dismiss)

  return async function askToRemove(value: string): Promise<void> {
    if (isPending || dialogState.open) return
    isPending = true
    const removeInterceptor = registerBackInterceptor(routeKey, dismiss)
    const isSure = await confirmDanger({ title: TITLE, cancelText: '取消', confirmText: '删除' })
    // Checked after the wait, because the value or the route may have changed while the dialog was
    // open.
    const isHere = isPending && isStillThere(value) && currentRoute.value.routeKey === routeKey
    isPending = false
    removeInterceptor()
    if (isSure && isHere) remove(value)
  }
}
