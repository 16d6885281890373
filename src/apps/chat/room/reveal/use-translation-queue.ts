import { logChatReveal, shortLogId } from '../../data/reveal-log'

/** So that the reader can follow one after the other. */
const BETWEEN_MS = 380

export interface TranslationQueueOptions {
  /** False for what is folded open already, or gone. */
  isWanted(id: string): boolean
  isTranslated(id: string): boolean
  expand(id: string): void
}

/** The translations of an answer unfold one by one, and not before the answer has been shown. */
export function useTranslationQueue({ isWanted, isTranslated, expand }: TranslationQueueOptions) {
  /** Not shown yet. */
  const held = new Set<string>()
  let queued: string[] = []
  let timer: ReturnType<typeof setTimeout> | undefined

  function pump(delayMs = 0): void {
    if (timer !== undefined) return
    queued = queued.filter(isWanted)
    const [id] = queued
    // Those behind it wait as well: the answer is read from top to bottom.
    if (id === undefined || !isTranslated(id)) return
    timer = setTimeout(() => {
      timer = undefined
      if (queued[0] !== id || !isTranslated(id) || !isWanted(id)) return pump()
      queued.shift()
      logChatReveal('zh-expand', { id: shortLogId(id) })
      expand(id)
      pump(BETWEEN_MS)
    }, delayMs)
  }

  function enqueue(ids: readonly string[]): void {
    for (const id of ids) held.delete(id)
    // What an earlier answer still lacks doesn't keep this one waiting.
    queued = [...new Set([...queued.filter(isTranslated), ...ids])]
    pump()
  }

  function clear(): void {
    clearTimeout(timer)
    timer = undefined
    queued = []
    held.clear()
  }

  return {
    pump: () => pump(),
    enqueue,
    clear,
    has: (id: string) => held.has(id) || queued.includes(id),
    hold(ids: readonly string[]): void {
      for (const id of ids) held.add(id)
    },
    drop(id: string): void {
      held.delete(id)
      queued = queued.filter((each) => each !== id)
    },
  }
}
