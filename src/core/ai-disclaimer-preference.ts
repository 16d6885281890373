import { computed, ref } from 'vue'
import { clientSurface } from '@/platform/api-origin'
import { LocalStorageAdapter } from '@/platform/storage'

const KEY = 'cw.displayPreferences.hideDecorativeAiCopy'

const isHidden = ref(readPreference())
const hideDecorativeAiCopy = computed({
  get: () => isHidden.value,
  set(hide) {
    isHidden.value = hide
    try {
      new LocalStorageAdapter().setItem(KEY, hide ? 'hide' : 'show')
    } catch {
      // Without storage the choice lasts as long as the page.
    }
  },
})

/** Whether generated contents go without their "made by AI" mark: one choice for the whole phone. */
export function useAiDisclaimerPreference() {
  return { hideDecorativeAiCopy }
}

function readPreference(): boolean {
  const stored = storedChoice()
  if (stored === 'hide' || stored === '1') return true
  return stored !== 'show' && clientSurface() !== 'native'
}

function storedChoice(): string | null {
  try {
    return new LocalStorageAdapter().getItem(KEY)
  } catch {
    return null
  }
}
