import type { PlatformRuntime } from './bridge'

const SELECTABLE = 'input, textarea, .cw-allow-text-select, [contenteditable]:not([contenteditable="false"])'

let installed = false

/** On iOS a long press would select the page's own texts; only what is meant to be copied lets it. */
export function installNativeTextSelectionGuard({ nativeShell, platform }: PlatformRuntime): void {
  if (installed || typeof document === 'undefined' || !nativeShell || platform !== 'ios') return
  installed = true
  document.addEventListener('selectstart', refuseSelection, { capture: true })
}

function refuseSelection(event: Event): void {
  // Text is selected in a text node; the element around it decides.
  const target = event.target instanceof Element ? event.target : (event.target as Node | null)?.parentElement
  if (!target?.closest(SELECTABLE)) event.preventDefault()
}
