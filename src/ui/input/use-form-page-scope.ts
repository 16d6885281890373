import type { ElementRef } from './element-listeners'
import { useKeyboardAwareFocusScope } from './use-keyboard-aware-focus-scope'
import type { FocusScope, FocusScopeOptions } from './use-keyboard-aware-focus-scope'
import { useKeyboardDismissOnTap } from './use-keyboard-dismiss-on-tap'
import { useScrollBoundaryGuard } from './use-scroll-boundary-guard'

export interface FormPageScopeOptions extends Pick<
  FocusScopeOptions,
  'scopeRef' | 'scrollRef' | 'pageName' | 'extra' | 'longFormBottomPadding'
> {
  /** The bar with the form's main button; it stands by itself. */
  dockRef?: ElementRef
  nestedScrollSelector?: string
  scrollBoundaryEventTargetRef?: ElementRef
}

export interface FormPageScope extends FocusScope {
  dismissKeyboard: () => void
}

/** Everything a page with a long form needs: fields above the keyboard, a tap beside them closes it. */
export function useCwKeyboardFormPageScope(options: FormPageScopeOptions): FormPageScope {
  const { scopeRef, scrollRef, pageName, extra, longFormBottomPadding } = options
  useScrollBoundaryGuard(scopeRef, {
    threshold: 24,
    nestedScrollSelector: options.nestedScrollSelector,
    eventTargetRef: options.scrollBoundaryEventTargetRef,
  })
  const { dismissKeyboard } = useKeyboardDismissOnTap(scopeRef)
  const scope = useKeyboardAwareFocusScope({
    mode: 'form',
    scopeRef,
    scrollRef,
    pageName,
    extra,
    longFormBottomPadding,
  })
  return { ...scope, dismissKeyboard }
}

export const useAuthKeyboardFormScope = useCwKeyboardFormPageScope
