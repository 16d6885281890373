/** The work's answer, or `otherwise` when it takes longer than this: a phone may never give one. */
export async function within<T, U>(work: Promise<T>, milliseconds: number, otherwise: U): Promise<T | U> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooLate = new Promise<U>((resolve) => (timer = setTimeout(() => resolve(otherwise), milliseconds)))
  return Promise.race([work, tooLate]).finally(() => clearTimeout(timer))
}

const LATE = Symbol('late')

/** Fails with this code when there is no answer in time. */
export async function rejectAfter<T>(work: Promise<T>, milliseconds: number, code: string): Promise<T> {
  const answer = await within(work, milliseconds, LATE)
  if (answer === LATE) throw Object.assign(new Error(code), { code })
  return answer as T
}

/** Waits for the work to end, however it does, but no longer than this. */
export async function settleWithin(work: Promise<unknown>, milliseconds: number): Promise<void> {
  await within(
    work.catch(() => undefined),
    milliseconds,
    undefined,
  )
}
