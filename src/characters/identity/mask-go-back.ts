import { inject, type InjectionKey } from 'vue'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'

export const MASK_GO_BACK: InjectionKey<() => void> = Symbol('maskGoBack')

/** What the back button of a tab does. */
export function useMaskGoBack(): () => void {
  return inject(MASK_GO_BACK, () => useShellNavigation().goBack())
}
