import { ref } from 'vue'

/** State of an editor's sheet for a refused save. */
export function useSensitiveSaveSheet() {
  const open = ref(false)
  const residualHint = ref('')

  function show(isOpen: boolean, hint = ''): void {
    open.value = isOpen
    residualHint.value = hint
  }

  return {
    open,
    residualHint,
    /** For a failure that `isSensitiveSaveError` knows. */
    onSaveBlocked: () => show(true),
    acknowledge: () => show(false),
    /** `clean` takes the words out of the editor's texts, and answers whether blocked ones remain. */
    clearLiterals(clean: () => boolean): void {
      const isStillBlocked = clean()
      show(isStillBlocked, isStillBlocked ? '还有无法自动清除的内容，请手动改' : '')
    },
  }
}
