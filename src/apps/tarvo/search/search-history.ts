import type { KeyValueStorage } from '@/platform/storage'

const KEY = 'tarvo.search.history'
const LONGEST = 12

/** What was searched on this device, newest first. The page works as well when the store fails. */
export class SearchHistory {
  constructor(private readonly store: KeyValueStorage) {}

  read(): string[] {
    try {
      const stored: unknown = JSON.parse(this.store.getItem(KEY) ?? '[]')
      if (!Array.isArray(stored)) return []
      return stored.filter((entry): entry is string => typeof entry === 'string').slice(0, LONGEST)
    } catch {
      return []
    }
  }

  /** The list as it is now. */
  add(entries: readonly string[], text: string): string[] {
    const next = [text, ...entries.filter((entry) => entry !== text)].slice(0, LONGEST)
    this.quietly(() => this.store.setItem(KEY, JSON.stringify(next)))
    return next
  }

  clear(): void {
    this.quietly(() => this.store.removeItem(KEY))
  }

  private quietly(write: () => void): void {
    try {
      write()
    } catch (error) {
      console.warn('[tarvo] search history not kept', error)
    }
  }
}
