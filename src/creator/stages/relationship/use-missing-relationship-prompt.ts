/*
 * Watches a message and opens a dialog when it turns into a new text; agreeing leads on to the
 * first field to fill in. While the dialog is open, going back answers it with no, and so does
 * unmounting.
 */
import { nextTick, onBeforeUnmount, watch } from 'vue'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { resolveDialog, useDialog } from '@/ui/dialog/use-dialog'

/** The last stage says in a dialog what it still needs; the same message only once. */
export function useMissingRelationshipPrompt(
  message: () => string | undefined,
  focusFirst: () => void,
): void {
  const routeKey = useRouteFrameKey()
  const { registerBackInterceptor } = useShellNavigation()
  const { confirm } = useDialog()
  let last = ''
  let isAsking = false

  async function ask(): Promise<void> {
    if (isAsking) return
    isAsking = true
    const removeInterceptor = registerBackInterceptor(routeKey, () => {
      resolveDialog(false)
      return true
    })
    const isWilling = await confirm({
      title: '角色档案尚未完成',
      message: '还需要填写：关系',
      confirmText: '去填写',
      cancelText: '稍后',
      messageAlign: 'center',
    })
    isAsking = false
    removeInterceptor()
    if (!isWilling) return
    // The focus waits until Vue has applied its pending updates to the page.
    await nextTick()
    focusFirst()
  }

  watch(message, (text = '') => {
    const isNew = text !== '' && text !== last
    // An empty message is remembered too, so the same text asks again once it has been cleared in
    // between.
    last = text
    if (isNew) void ask()
  })
  onBeforeUnmount(() => isAsking && resolveDialog(false))
}
