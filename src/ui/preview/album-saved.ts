import type { KeyValueStorage } from '@/platform/storage'

const ALBUM_SAVED = 'velmora.wechat.imageAlbumSaved.'

/** '' without both ids. */
export function buildScopedFlagKey(prefix: string, userId: string, id: string): string {
  return userId.trim() && id.trim() ? `${prefix}${userId.trim()}:${id.trim()}` : ''
}

/** A store that can't be read holds no flag. */
export function readStorageFlag(key: string, store: KeyValueStorage): boolean {
  try {
    return key !== '' && store.getItem(key) === '1'
  } catch {
    return false
  }
}

export function writeStorageFlag(key: string, store: KeyValueStorage): void {
  if (!key) return
  try {
    store.setItem(key, '1')
  } catch (error) {
    console.debug('[cw-preview] flag not kept', key, error)
  }
}

/** Whether this user has this photo in the album of this device. */
export function isImageAlbumSaved(store: KeyValueStorage, userId: string, photoId: string): boolean {
  return readStorageFlag(buildScopedFlagKey(ALBUM_SAVED, userId, photoId), store)
}

export function markImageAlbumSaved(store: KeyValueStorage, userId: string, photoId: string): void {
  writeStorageFlag(buildScopedFlagKey(ALBUM_SAVED, userId, photoId), store)
}
