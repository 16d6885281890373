import { SessionStorageAdapter } from '@/platform/storage'

const VALID_MS = 30_000
const keyOf = (id: string) => `cw:wallet-success-sound:${id.trim()}`

/** Remembers that a wallet message still owes its sound, which the next page plays. */
export function markWalletSuccessSound(id: string): void {
  if (!id.trim()) return
  try {
    new SessionStorageAdapter().setItem(keyOf(id), String(Date.now()))
  } catch {
    // Without storage the message arrives silently.
  }
}

/** True once for a mark of the last half minute. */
export function consumeWalletSuccessSound(id: string): boolean {
  if (!id.trim()) return false
  try {
    const storage = new SessionStorageAdapter()
    const markedAt = storage.getItem(keyOf(id))
    if (markedAt === null) return false
    storage.removeItem(keyOf(id))
    const age = Date.now() - Number(markedAt)
    return age >= 0 && age <= VALID_MS
  } catch {
    return false
  }
}
