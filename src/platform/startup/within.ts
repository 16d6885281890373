/** The answer of a phone that may never give one: after the time allowed, the start-up goes on without. */
export async function within<T, U>(work: Promise<T>, milliseconds: number, otherwise: U): Promise<T | U> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooLate = new Promise<U>((resolve) => (timer = setTimeout(() => resolve(otherwise), milliseconds)))
  return Promise.race([work, tooLate]).finally(() => clearTimeout(timer))
}
