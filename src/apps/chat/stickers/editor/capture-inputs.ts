import { nextTick } from 'vue'
import { blurActiveEditable } from '@/ui/input/use-keyboard-dismiss-on-tap'

/** Leaving a field ends what an input method still holds, and its text arrives. */
export async function captureInputs(): Promise<void> {
  blurActiveEditable()
  await nextTick()
}
