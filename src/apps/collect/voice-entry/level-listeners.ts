/**
 * Passes each sound level on to the current listeners; a function added twice is told once, and
 * add returns the function that removes it.
 */
type LevelListener = (level: number) => void

export class LevelListeners {
  private readonly listeners = new Set<LevelListener>()

  readonly add = (listener: LevelListener): (() => void) => {
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }

  tell(level: number): void {
    for (const listener of this.listeners) listener(level)
  }

  clear(): void {
    this.listeners.clear()
  }
}

export const ALREADY_ENDED_TEXT = '录音已结束'
