import { onScopeDispose, watch } from 'vue'
import { formDraftOf, saveDraft } from '@/core/drafts'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'

/**
 * What is written and not saved yet outlives a reload. Before it is lost the user is asked, whichever way they go back.
 * `before` is what is stored; once it is there, `restore` fills the form.
 */
export function useUnsavedForm<T extends object>(
  place: string,
  form: T,
  before: T,
  mayLeave: () => Promise<boolean>,
) {
  const { goBack, registerBackInterceptor } = useShellNavigation()
  const isTopPage = useIsTopPage()
  const isChanged = () => JSON.stringify(form) !== JSON.stringify(before)
  let isAsking = false

  const restore = (): void => void Object.assign(form, before, formDraftOf<T>(place))
  watch(form, () => saveDraft(place, isChanged() ? JSON.stringify(form) : ''))

  /** Once the work of a page is done: nobody is asked, and no other page is closed. */
  function leave(): void {
    saveDraft(place, '')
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
  onScopeDispose(stopIntercepting)
  return { restore, leave }
}
