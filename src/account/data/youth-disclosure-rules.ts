/*
 * Decides whether the youth disclosure is due for a user, whom it addresses and when it may be
 * shown again. An age given away in a chat is noted in memory, for one user at a time, and merged
 * into the user record before the compliance rules are asked. The last showing is kept in local
 * storage and a mark for the session in session storage, both under keys with the user's id.
 */
import { readonly, ref } from 'vue'
import { ackYouthDisclosureAdult } from '@/core/compliance/acknowledgements'
import { getComplianceGates } from '@/core/compliance/compliance-gates'
import {
  canConfirmAdultInYouthDisclosure,
  isVerifiedMinor,
  shouldShowYouthDisclosure,
} from '@/core/compliance/compliance-rules'
import { analyzeMinorSignals } from '@/core/guard/minor-signals'
import type { MeUser } from '@/platform/me-record'
import { LocalStorageAdapter, SessionStorageAdapter, type KeyValueStorage } from '@/platform/storage'

type Me = MeUser | null

const EXEMPT_PAGES = ['YouthModeSettings', 'RealNameVerification', 'BatteryStore']

const lasting = new LocalStorageAdapter()
const session = new SessionStorageAdapter()
const lastShownKey = (userId: string) => `youth_disclosure_last_shown:${userId}`
const sessionShownKey = (userId: string) => `youth_disclosure_session_shown:${userId}`

/** Whoever is about to prove their age isn't asked for it. */
export function isYouthDisclosureExemptPage(appId: string | null, pageName: string): boolean {
  return appId === 'settings' && EXEMPT_PAGES.includes(pageName)
}

/** Who has said in a chat that they are a minor, and when. */
let noted = { userId: '', at: '' }
/**
 * The note is a plain variable whose change Vue can't see; this counter gives watchers something
 * to react to.
 */
const revision = ref(0)

export const ageDisclosureRevision = readonly(revision)

export function noteAgeDisclosureInText(userId: string, text: string): void {
  // The message goes out first.
  setTimeout(() => {
    // A user already noted isn't analysed again, so the first time stands until somebody else is
    // noted.
    if (!userId.trim() || noted.userId === userId || !analyzeMinorSignals(text).age) return
    noted = { userId, at: new Date().toISOString() }
    revision.value += 1
  })
}

/**
 * A mark already on the record wins; otherwise a copy gets the noted time, and the record passed
 * in stays untouched.
 */
function withNotedAge(user: Me): Me {
  if (!user || user.suspectedMinorAt || noted.userId !== user.id) return user
  return { ...user, suspectedMinorAt: noted.at }
}

export function isYouthDisclosureDue(userId: string, user: Me, storefront: string | null): boolean {
  return Boolean(userId) && shouldShowYouthDisclosure(withNotedAge(user), getComplianceGates(), storefront)
}

export function youthDisclosureAudience(user: Me): 'minor' | 'adult' {
  return isVerifiedMinor(user) ? 'minor' : 'adult'
}

export function canConfirmAdultForUser(user: Me): boolean {
  return canConfirmAdultInYouthDisclosure(withNotedAge(user), getComplianceGates())
}

/**
 * False when no acknowledgement time comes back; a rejection passes on to the caller.
 */
export async function ackYouthDisclosureAdultNow(): Promise<boolean> {
  return Boolean((await ackYouthDisclosureAdult())?.youthDisclosureAdultAckAt)
}

/**
 * A store that throws reads like one without a mark.
 */
const readMark = (store: KeyValueStorage, key: string): string | null => {
  try {
    return store.getItem(key)
  } catch {
    return null
  }
}

const writeMark = (store: KeyValueStorage, key: string, value: string): void => {
  try {
    store.setItem(key, value)
  } catch {
    // Then it may come back sooner.
  }
}

export function markYouthDisclosureShown(userId: string): void {
  if (!userId) return
  writeMark(session, sessionShownKey(userId), '1')
  writeMark(lasting, lastShownKey(userId), String(Date.now()))
}

/** Whether enough time has passed since it was last shown, or the app was started anew. */
export function shouldReshowYouthDisclosure(userId: string): boolean {
  if (!userId) return false
  const { youthDisclosureReshowOnColdStart, youthDisclosureReshowIntervalSeconds } = getComplianceGates()
  if (youthDisclosureReshowOnColdStart && !readMark(session, sessionShownKey(userId))) return true
  // A missing or unreadable mark becomes 0, which is 1970, so the interval has long passed.
  const lastShown = Number(readMark(lasting, lastShownKey(userId))) || 0
  // With an interval of 3600 it is due again 3,600,000 ms after the last showing; a negative
  // interval counts as 0, which means at once.
  return Date.now() - lastShown >= Math.max(0, youthDisclosureReshowIntervalSeconds) * 1000
}
