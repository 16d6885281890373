import { watch } from 'vue'
import { registerOverlayBackHandler } from '@/platform/back-button'

/** The phone's own back button, for steps that aren't pages of their own. It does what their arrow does. */
export function useBackButton(hasWayBack: () => boolean, goBack: () => void): void {
  watch(
    hasWayBack,
    (isOn, _before, onCleanup) => {
      if (!isOn) return
      onCleanup(
        registerOverlayBackHandler(() => {
          goBack()
          return true
        }),
      )
    },
    { immediate: true },
  )
}
