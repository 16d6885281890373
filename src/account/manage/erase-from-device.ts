/**
 * Removes whatever this device keeps of a user whose account is gone: chats, memories, recordings, drafts, lists and
 * settings. What others keep here stays. A part that can't be removed doesn't hold up the rest.
 */
export async function eraseFromDevice(userId: string): Promise<void> {
  if (!userId) return
  const parts = await Promise.allSettled([
    import('@/apps/chat/data/archive/archive-removal').then((archive) => archive.eraseArchiveOf(userId)),
    import('@/core/sync/memory-database').then((memories) => memories.eraseMemoriesOf(userId)),
    import('@/voice/data/delete-voice-call-recording').then((calls) => calls.deleteCallRecordingsOf(userId)),
    import('@/pose/engine/history/history-database').then((photos) => photos.deleteHistoryDatabase()),
  ])
  for (const store of [localStorage, sessionStorage]) eraseFromStore(store, userId)
  for (const part of parts) {
    if (part.status === 'rejected') console.warn('[cw-account] not all removed from the device', part.reason)
  }
}

/** Most keys carry the user's id; the rest are lists for all users of the device, or records of the last one. */
function eraseFromStore(store: Storage, userId: string): void {
  for (const key of Object.keys(store)) {
    const value = store.getItem(key) ?? ''
    if (!key.includes(userId) && !value.includes(userId)) continue
    const others = key.includes(userId) ? null : entriesWithout(userId, value)
    if (others) store.setItem(key, others)
    else store.removeItem(key)
  }
}

function entriesWithout(userId: string, value: string): string | null {
  try {
    const list: unknown = JSON.parse(value)
    if (!Array.isArray(list)) return null
    return JSON.stringify(list.filter((entry) => !JSON.stringify(entry).includes(userId)))
  } catch {
    return null // not a list
  }
}
