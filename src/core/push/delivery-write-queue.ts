interface Write {
  run: () => Promise<void>
  resolve: () => void
  reject: (reason: unknown) => void
}

/** One write at a time, and only the newest waits: of quick changes the last one counts. */
export function createDeliveryWriteQueue(isDisabled: () => boolean) {
  let waiting: Write | null = null
  let draining: Promise<void> | null = null

  function dropWaiting(): void {
    waiting?.resolve()
    waiting = null
  }

  async function drain(): Promise<void> {
    while (waiting) {
      const write: Write = waiting
      waiting = null
      await (isDisabled() ? Promise.resolve() : write.run()).then(write.resolve, write.reject)
    }
    draining = null
  }

  return {
    enqueue(run: () => Promise<void>): Promise<void> {
      dropWaiting()
      const written = new Promise<void>((resolve, reject) => {
        waiting = { run, resolve, reject }
      })
      draining ??= drain()
      return written
    },
    dropWaiting,
    /** Resolves when nothing is being written and nothing waits. */
    whenSettled: async (): Promise<void> => draining ?? undefined,
  }
}
