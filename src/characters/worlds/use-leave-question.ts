import { onBeforeUnmount } from 'vue'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'

/** Before unsaved changes are lost the user is asked, whichever way they go back. */
export function useLeaveQuestion(isChanged: () => boolean, mayLeave: () => Promise<boolean>) {
  const { goBack, registerBackInterceptor } = useShellNavigation()
  const isTopPage = useIsTopPage()
  let isAsking = false

  /** Once the work of a page is done: nobody is asked, and no other page is closed. */
  function leave(): void {
    if (isTopPage.value) goBack()
  }

  async function ask(): Promise<void> {
    if (isAsking) return
    isAsking = true
    if (await mayLeave()) leave()
    isAsking = false
  }

  const stopIntercepting = registerBackInterceptor(useRouteFrameKey(), () => {
    if (isChanged()) void ask()
    return isChanged()
  })
  onBeforeUnmount(stopIntercepting)
  return { leave }
}
