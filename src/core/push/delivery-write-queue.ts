interface Write {
  run: () => Promise<void>
  resolve: () => void
  reject: (reason: unknown) => void
}

/** One write at a time, and only the newest waits: of quick changes the last one counts. */
export function createDeliveryWriteQueue(isDisabled: () => boolean) {
  let waiting: Write | null = null
  let draining: Promise<void> = Promise.resolve()
  let busy = false

  function dropWaiting(): void {
    waiting?.resolve()
    waiting = null
  }

  async function drain(): Promise<void> {
    while (waiting) {
      if (isDisabled()) return dropWaiting()
      const write: Write = waiting
      waiting = null
      try {
        await write.run()
        write.resolve()
      } catch (error) {
        write.reject(error)
      }
    }
  }

  return {
    enqueue(run: () => Promise<void>): Promise<void> {
      dropWaiting()
      const written = new Promise<void>((resolve, reject) => {
        waiting = { run, resolve, reject }
      })
      if (!busy) {
        busy = true
        draining = drain().finally(() => {
          busy = false
        })
      }
      return written
    },
    dropWaiting,
    whenSettled: () => draining,
  }
}
