import { LocalStorageAdapter } from './storage'

/** Whether something that is explained once has been; a store that fails explains it again. */
export function isSeen(key: string): boolean {
  try {
    return new LocalStorageAdapter().getItem(key) === '1'
  } catch {
    return false
  }
}

export function markSeen(key: string): void {
  try {
    new LocalStorageAdapter().setItem(key, '1')
  } catch {
    // It is shown once more.
  }
}
