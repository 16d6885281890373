export interface SerialSteps {
  /** The last step asked for, while it waits or runs. */
  current: Promise<void> | null
}

/** Runs a step after all asked for before it, whether those succeed or fail. */
export async function runSerialStep(holder: SerialSteps, step: () => Promise<void>): Promise<void> {
  const before = holder.current
  const mine = (async () => {
    await before?.catch(() => undefined)
    await step()
  })()
  holder.current = mine
  try {
    await mine
  } finally {
    if (holder.current === mine) holder.current = null
  }
}
