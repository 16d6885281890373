/*
 * Shows one message at a time for 2.4 seconds; a new text clears the older timer, which would
 * otherwise hide it too early.
 */
import { setText } from './elements'

const TOAST_MS = 2400

export interface Toast {
  show(text: string): void
  clear(): void
}

export function createToast(element: HTMLElement | null): Toast {
  let timer = 0
  return {
    show(text) {
      clearTimeout(timer)
      setText(element, text)
      element?.classList.add('visible')
      timer = window.setTimeout(() => element?.classList.remove('visible'), TOAST_MS)
    },
    // Stops only the timer; a message already on show stays.
    clear: () => clearTimeout(timer),
  }
}
