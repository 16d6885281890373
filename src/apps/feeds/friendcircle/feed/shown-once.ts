import { LocalStorageAdapter } from '@/platform/storage'

const storage = new LocalStorageAdapter()

/** Whether the user has been told or asked before. */
export function wasShown(key: string, whenUnknown: boolean): boolean {
  try {
    return storage.getItem(key) === '1'
  } catch {
    return whenUnknown
  }
}

export function noteShown(key: string): void {
  try {
    storage.setItem(key, '1')
  } catch {
    // Once more next time.
  }
}
