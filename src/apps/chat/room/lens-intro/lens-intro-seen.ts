/*
 * Remembers in two places that a user has seen the lens intro: in local storage, and in the user's
 * own record. Either is enough, and a failed write to one is swallowed.
 */
import { patchMe } from '@/core/profile/patch-me'
import { meUser } from '@/platform/me-record'
import { LocalStorageAdapter } from '@/platform/storage'

/**
 * It is part of the local key and compared with the record, so a new value makes the intro unseen
 * again.
 */
const VERSION = 'v4'
const keyOf = (userId: string) => `rerazozivuriv.lens_intro.${VERSION}${userId && `.${userId}`}`

/** On this phone, or on another one of the user's. */
export function isLensIntroSeen(userId: string): boolean {
  if (meUser.value?.uiPrefs.lensIntroVersion === VERSION) return true
  try {
    return new LocalStorageAdapter().getItem(keyOf(userId)) === '1'
  } catch {
    return false
  }
}

export function markLensIntroSeen(userId: string): void {
  try {
    new LocalStorageAdapter().setItem(keyOf(userId), '1')
  } catch {
    // The user's record knows it as well.
  }
  const uiPrefs = meUser.value?.uiPrefs
  if (!uiPrefs || uiPrefs.lensIntroVersion === VERSION) return
  patchMe({ uiPrefs: { ...uiPrefs, lensIntroSeen: true, lensIntroVersion: VERSION } }).catch(() => undefined)
}
