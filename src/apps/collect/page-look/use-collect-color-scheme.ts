import { readonly, ref, type Ref } from 'vue'
import { onDisplayModeApplied } from '@/platform/display/color-scheme'
import type { ColorScheme } from './collect-colors'

const readScheme = (): ColorScheme =>
  typeof document === 'object' && document.documentElement.dataset.colorScheme === 'dark' ? 'dark' : 'light'

const scheme = ref(readScheme())
let isWatching = false

/** One for all notebooks, which are painted anew when the phone turns dark. */
export function useCollectColorScheme(): Readonly<Ref<ColorScheme>> {
  if (!isWatching) {
    isWatching = true
    scheme.value = readScheme()
    onDisplayModeApplied(() => (scheme.value = readScheme()))
  }
  return readonly(scheme)
}
