/*
 * Decides from the user's record and the current gates whether the battery store is open and
 * whether the youth disclosure is shown or may be confirmed. The functions keep no state, so
 * callers must ask again when either input changes.
 */
import type { MeUser } from '@/platform/me-record'
import { isYouthModeEnabled } from '@/platform/youth-refresh-guard'
import type { ComplianceGates } from './compliance-gates'

type Me = Partial<MeUser> | null | undefined

const isVerifiedAdult = (me: Me) => me?.realNameVerified === true && me.realNameIsAdult === true

/**
 * Needs an explicit false: a verified user whose age is unknown counts as neither adult nor minor,
 * and is "unverified" to the store.
 */
export function isVerifiedMinor(me: Me): boolean {
  return me?.realNameVerified === true && me.realNameIsAdult === false
}

export function canOpenBatteryStore(me: Me, gates: ComplianceGates): boolean {
  return !gates.batteryStoreRequiresCompliance || isVerifiedAdult(me)
}

export function batteryStoreComplianceBlock(me: Me, gates: ComplianceGates): 'minor' | 'unverified' | null {
  if (canOpenBatteryStore(me, gates)) return null
  return isVerifiedMinor(me) ? 'minor' : 'unverified'
}

export function meHasYouthMode(me: Me): boolean {
  return isYouthModeEnabled(me?.uiPrefs)
}

export function hasSuspectedMinorMark(value: unknown): boolean {
  if (value instanceof Date) return !Number.isNaN(value.getTime())
  return typeof value === 'string' && value.trim() !== ''
}

const mustProveAge = (me: Me, gates: ComplianceGates) =>
  gates.suspectedMinorForceRealName && hasSuspectedMinorMark(me?.suspectedMinorAt)

export function canConfirmAdultInYouthDisclosure(me: Me, gates: ComplianceGates): boolean {
  // Once the real name is verified, the mark no longer matters and only the general gate below
  // counts.
  if (mustProveAge(me, gates) && me?.realNameVerified !== true) return false
  return !gates.youthAdultAckRequiresCompliance || isVerifiedAdult(me)
}

/** Shops outside mainland China may not need the disclosure. */
export function skipsYouthDisclosureForStorefront(gates: ComplianceGates, storefront: unknown): boolean {
  // An unknown or blank storefront doesn't skip the disclosure.
  if (!gates.iosNonChinaStorefrontSkipYouthDisclosure || typeof storefront !== 'string') return false
  const country = storefront.trim().toUpperCase()
  return country !== '' && country !== 'CHN'
}

export function shouldShowYouthDisclosure(me: Me, gates: ComplianceGates, storefront: unknown): boolean {
  if (me?.realNameVerified || meHasYouthMode(me) || skipsYouthDisclosureForStorefront(gates, storefront))
    return false
  // A forced suspected minor sees the disclosure even while it is switched off for everybody else.
  return gates.youthDisclosureEnabled || mustProveAge(me, gates)
}
