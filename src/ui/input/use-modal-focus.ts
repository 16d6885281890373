import type { ElementRef } from './element-listeners'
import { whileElement } from './element-listeners'

const FOCUSABLE =
  'a[href], button:not(:disabled), input:not(:disabled), textarea:not(:disabled), select:not(:disabled), [tabindex]:not([tabindex="-1"])'

const openPanels: HTMLElement[] = []

/**
 * Keeps the keyboard's focus inside a modal panel while it is there, and gives it back afterwards.
 * The panel itself (`tabindex="-1"`) takes it first, unless `first` names a better place.
 */
export function useModalFocus(panelRef: ElementRef, first?: () => HTMLElement | null | undefined): void {
  whileElement(panelRef, (panel, signal) => {
    const before = document.activeElement
    const isTop = (): boolean => openPanels.at(-1) === panel

    function keepInside(event: KeyboardEvent): void {
      if (event.key !== 'Tab' || !isTop()) return
      const stops = [...panel.querySelectorAll<HTMLElement>(FOCUSABLE)]
      const active = document.activeElement
      const edge = event.shiftKey ? stops[0] : stops.at(-1)
      const isInside = active !== panel && panel.contains(active)
      if (isInside && active !== edge) return
      event.preventDefault()
      const next = event.shiftKey ? stops.at(-1) : stops[0]
      ;(next ?? panel).focus()
    }

    panel.ariaHidden = null
    openPanels.push(panel)
    document.addEventListener('keydown', keepInside, { signal })
    ;(first?.() ?? panel).focus({ preventScroll: true })
    signal.addEventListener('abort', () => {
      const wasTop = isTop()
      openPanels.splice(openPanels.indexOf(panel), 1)
      const active = document.activeElement
      const isFree = !active || active === document.body || panel.contains(active)
      if (wasTop && isFree && before instanceof HTMLElement && before.isConnected) {
        before.focus({ preventScroll: true })
      }
      // While it fades out, the next panel may already ask the same question.
      panel.ariaHidden = 'true'
    })
  })
}
