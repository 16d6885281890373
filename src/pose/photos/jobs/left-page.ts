const LEFT = 'couple_selfie_left'

/** Fails what is still running for a page that is gone; nobody is told. */
export function throwIfLeft(signal: AbortSignal): void {
  if (signal.aborted) throw new Error(LEFT)
}

export const hasLeft = (error: unknown): boolean => error instanceof Error && error.message === LEFT

/** Whatever a running call says once the page is gone, the page being gone is the reason. */
export async function unlessLeft<T>(signal: AbortSignal, work: () => Promise<T>): Promise<T> {
  throwIfLeft(signal)
  try {
    return await work()
  } finally {
    throwIfLeft(signal)
  }
}
