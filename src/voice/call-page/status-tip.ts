import { shallowReactive } from 'vue'

const SHOWN_MS = 2800

/** The line under the name of a live call. */
export function createStatusTip() {
  const shown = shallowReactive({
    text: '',
    /** Stays until it is cleared. */
    isSticky: false,
    /** A tap on it tries again. */
    isAction: false,
  })
  let timer: ReturnType<typeof setTimeout> | undefined

  function show(text: string, isSticky: boolean, isAction: boolean): void {
    if (!text) return
    clearTimeout(timer)
    Object.assign(shown, { text, isSticky, isAction })
    if (!isSticky) timer = setTimeout(clear, SHOWN_MS)
  }

  function clear(): void {
    clearTimeout(timer)
    Object.assign(shown, { text: '', isSticky: false, isAction: false })
  }

  return {
    shown,
    clear,
    showBriefly: (text: string): void => show(text, false, false),
    showSticky: (text: string, isAction = false): void => show(text, true, isAction),
  }
}

export type StatusTip = ReturnType<typeof createStatusTip>
