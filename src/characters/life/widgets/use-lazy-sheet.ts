import { reactive, watch } from 'vue'

/** A sheet whose code loads when it first opens, and which stays mounted so that it can close in motion. */
export function useLazySheet() {
  const sheet = reactive({
    isOpen: false,
    isWanted: false,
    open: () => {
      sheet.isOpen = true
    },
    close: () => {
      sheet.isOpen = false
    },
  })
  watch(
    () => sheet.isOpen,
    () => (sheet.isWanted = true),
  )
  return sheet
}

export type LazySheet = ReturnType<typeof useLazySheet>
