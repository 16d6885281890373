import { nextTick, watch, type Ref } from 'vue'

export interface TextareaAutosizeOptions {
  maxHeight?: number
  minHeight?: number
  afterResize?: () => void
}

/** Lets a text field grow with its text, up to `maxHeight`; from there on it scrolls. */
export function useTextareaAutosize(
  value: Readonly<Ref<string>>,
  fieldRef: Readonly<Ref<HTMLTextAreaElement | null>>,
  { maxHeight = 100, minHeight = 0, afterResize }: TextareaAutosizeOptions = {},
): { syncHeight: () => void } {
  function syncHeight(): void {
    const field = fieldRef.value
    if (!field) return
    field.style.height = 'auto'
    field.style.height = `${Math.min(Math.max(field.scrollHeight, minHeight), maxHeight)}px`
    if (afterResize) requestAnimationFrame(afterResize)
  }

  watch([value, fieldRef], () => nextTick(syncHeight), { immediate: true })
  return { syncHeight }
}
