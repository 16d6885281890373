import { getSessionUserId } from '@/core/session/access'
import { newClientId } from '@/platform/client-ids'
import { isDictionary, textOf } from '@/platform/read-values'
import { LocalStorageAdapter } from '@/platform/storage'

const KEY_PREFIX = 'corvane.wishIds.v1:'
const KEPT = 20

const storage = new LocalStorageAdapter()

const storageKey = () => KEY_PREFIX + getSessionUserId()

function read(): Record<string, unknown> {
  try {
    const kept: unknown = JSON.parse(storage.getItem(storageKey()) ?? '{}')
    return isDictionary(kept) ? kept : {}
  } catch {
    return {}
  }
}

function write(ids: Record<string, unknown>): void {
  try {
    storage.setItem(storageKey(), JSON.stringify(ids))
  } catch {
    // A wish that is made again after a reload may then be a second one.
  }
}

/** The id of what was wished for, also after a reload: the server makes and charges it once. */
export function wishIdFor(wish: string): string {
  const { [wish]: known, ...others } = read()
  const id = textOf(known) || newClientId()
  write(Object.fromEntries([...Object.entries(others).slice(1 - KEPT), [wish, id]]))
  return id
}

/** The same wish is another one from now on. */
export function forgetWishId(wish: string): void {
  const { [wish]: _over, ...others } = read()
  write(others)
}
