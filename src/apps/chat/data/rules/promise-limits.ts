/** Waits for the promise, whatever its outcome, but no longer than this. */
export function settleWithin(promise: Promise<unknown>, milliseconds: number): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, milliseconds)
    const done = () => {
      clearTimeout(timer)
      resolve()
    }
    promise.then(done, done)
  })
}

/** The promise's own outcome, or a failure with this code when the time passes first. */
export function rejectAfter<T>(promise: Promise<T>, milliseconds: number, code: string): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(
      () => reject(Object.assign(new Error(code), { code })),
      Math.max(0, milliseconds),
    )
    promise.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}
