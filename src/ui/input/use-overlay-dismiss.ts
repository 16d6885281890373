/*
 * Closes overlays one at a time, the latest first. Each opening puts an entry on the shared
 * `openOverlays` stack and registers its key and back handlers; closing takes all of them away
 * again.
 */
import { watch } from 'vue'
import { registerOverlayBackHandler } from '@/platform/back-button'
import { registerBackInterceptor } from '@/shell/navigation/back-interceptors'
import { currentRoute } from '@/shell/navigation/route-stack'

interface Overlay {
  dismiss: () => void
}

const openOverlays: Overlay[] = []

/** While something lies above the page, Escape, the phone's back button and the back swipe close it first. */
export function useOverlayDismiss(isOpen: () => boolean, dismiss: () => void): void {
  watch(
    isOpen,
    (open, _before, onCleanup) => {
      if (!open) return
      // A new object for each opening, since the stack finds its entry by identity.
      const overlay = { dismiss }
      const goBack = (): boolean => {
        dismiss()
        return true
      }
      const onKeydown = (event: KeyboardEvent): void => {
        const mine = openOverlays.at(-1) === overlay
        // While text is being composed, Escape belongs to the input method.
        if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented || !mine) return
        event.preventDefault()
        dismiss()
      }
      openOverlays.push(overlay)
      document.addEventListener('keydown', onKeydown)
      const removers = [
        registerOverlayBackHandler(goBack),
        registerBackInterceptor(currentRoute.value.routeKey, goBack),
        () => document.removeEventListener('keydown', onKeydown),
        () => openOverlays.splice(openOverlays.indexOf(overlay), 1),
      ]
      // Runs when `isOpen` turns false and also when the component goes away with the overlay
      // still open.
      onCleanup(() => removers.forEach((remove) => remove()))
    },
    { immediate: true },
  )
}
