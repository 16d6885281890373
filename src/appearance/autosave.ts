/**
 * Saves a moment after the last change. One save runs at a time; what changes meanwhile goes out with one
 * more, so `save` must send the state of its own moment.
 */
export function createAutosave(save: () => Promise<void>, delayMs: number) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let running: Promise<void> | null = null
  let again = false

  function cancel(): void {
    clearTimeout(timer)
    timer = undefined
  }

  async function saveAll(): Promise<void> {
    do {
      again = false
      await save()
    } while (again)
  }

  function saveNow(): Promise<void> {
    cancel()
    again = running !== null
    running ??= saveAll().finally(() => (running = null))
    return running
  }

  return {
    schedule(): void {
      cancel()
      timer = setTimeout(saveNow, delayMs)
    },
    cancel,
    saveNow,
    isPending: () => timer !== undefined,
  }
}
