/*
 * Keeps a persona's home screen in local storage and gives it back only when it's complete and
 * belongs to whoever asks. Reading and writing share one key and one validity check, and a failure
 * of either ends in null or in nothing stored.
 */
import { LocalStorageAdapter } from '@/platform/storage'
import { isValidShellData, type ShellData } from './shell-data'

const VERSION = 1
const storage = new LocalStorageAdapter()

/** One record a user, persona and surface, so that the home screen stands before the network answers. */
export function shellScopeKey(userId: string, maskId: string, surface: string): string {
  return `${userId}:${maskId}:${surface}`
}

const recordKey = (userId: string, maskId: string, surface: string) =>
  `corvane_shell_v1:${shellScopeKey(userId, maskId, surface)}`

export function readShellCache(userId: string, maskId: string, surface: string): ShellData | null {
  if (!userId || !maskId || !surface) return null
  try {
    // A missing record becomes the text 'null', which parses to null and fails the checks below
    // without an exception.
    const record = JSON.parse(storage.getItem(recordKey(userId, maskId, surface)) ?? 'null') as {
      version?: number
      userId?: string
      characterId?: string
      surface?: string
      data?: unknown
    } | null
    // Parts with colons can join to the same key: 'a:b' with 'c' and 'a' with 'b:c' both give
    // 'a:b:c'. The stored fields tell such records apart.
    const own =
      record?.version === VERSION &&
      record.userId === userId &&
      record.characterId === maskId &&
      record.surface === surface
    return own && isValidShellData(record.data, maskId) ? record.data : null
  } catch {
    return null
  }
}

export function writeShellCache(userId: string, maskId: string, surface: string, data: ShellData): void {
  if (!userId || !maskId || !surface || !isValidShellData(data, maskId)) return
  try {
    const record = { version: VERSION, userId, characterId: maskId, surface, data }
    storage.setItem(recordKey(userId, maskId, surface), JSON.stringify(record))
  } catch {
    // A full store only costs the quick first frame.
  }
}
