/*
 * Turns one question to the user into a promise: `choose` opens it, and `finish` closes it and
 * passes on the answer. Unmounting answers 'cancel', so no caller is left waiting.
 */
import { onBeforeUnmount, ref } from 'vue'
import type { SplitDecision } from '../../data/detailed-blocks'

type Answer = SplitDecision | 'cancel'

/** Asks whether a long text becomes several; one question at a time. */
export function useSplitDecisionPrompt() {
  const open = ref(false)
  let resolve: ((answer: Answer) => void) | null = null

  function finish(answer: Answer): void {
    // Cleared before the answer goes out, so a second `finish` settles nothing.
    const settle = resolve
    resolve = null
    open.value = false
    settle?.(answer)
  }
  onBeforeUnmount(() => finish('cancel'))

  return {
    open,
    finish,
    choose(): Promise<Answer> {
      // The question already pending stays; the later caller gets a cancel at once.
      if (resolve) return Promise.resolve('cancel')
      open.value = true
      return new Promise((settle) => (resolve = settle))
    },
  }
}
