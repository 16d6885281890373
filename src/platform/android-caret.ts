import { nextTick } from 'vue'
import { detectPlatformRuntime } from './bridge'

/** Android keyboards put the caret before a text that the page has just set; three times is enough. */
export function keepAndroidCaretAtEnd(input: HTMLInputElement | null | undefined): void {
  if (!input) return
  moveToEnd(input)
  void nextTick(() => {
    moveToEnd(input)
    requestAnimationFrame(() => moveToEnd(input))
  })
}

function moveToEnd(input: HTMLInputElement): void {
  if (detectPlatformRuntime().platform !== 'android') return
  try {
    input.setSelectionRange(input.value.length, input.value.length)
  } catch {
    // inputs of some types have no selection
  }
}
