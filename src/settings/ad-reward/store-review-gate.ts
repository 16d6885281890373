/*
 * Decides whether the ad entry is shown. Product versions from 1.10.8 on need a word from the
 * server, which fetchStoreReviewGate gets; isAdRewardEntryVisible then weighs it together with the
 * client settings and the native version.
 */
import { getAccessToken } from '@/core/session/access'
import { callApi } from '@/platform/call-api'
import { isVersionAtLeast, nativeVersionAtLeast } from '@/platform/version-compare'

/** While a store reviews a version of the app, its server may keep the ads away. */
export interface StoreReviewGate {
  applies: boolean
  open: boolean
}

const FIRST_GATED_VERSION = [1, 10, 8]
const FIRST_NATIVE_VERSION = [1, 10, 7]

/**
 * Wants exactly three numeric parts, none above 9999 and the minor below 100. Anything else counts
 * as not gated.
 */
export function isGatedVersion(version: string): boolean {
  const [, major, minor, patch] = /^(\d+)\.(\d+)\.(\d+)$/.exec(version.trim()) ?? []
  if ([major, minor, patch].some((part) => part === undefined || Number(part) > 9999)) return false
  return Number(minor) < 100 && isVersionAtLeast(version, FIRST_GATED_VERSION)
}

/** Null when the server gave no useful answer. */
export async function fetchStoreReviewGate(productVersion: string): Promise<StoreReviewGate | null> {
  const version = productVersion.trim()
  if (!version || !getAccessToken()) return null
  try {
    const { ok, fields } = await callApi('/v1/store-review-gate', { query: { aboutVersion: version } })
    if (!ok) return null
    const { applies, open } = fields
    // Both fields must be booleans; half an answer counts as none.
    return typeof applies === 'boolean' && typeof open === 'boolean' ? { applies, open } : null
  } catch {
    return null
  }
}

interface EntryFacts {
  /** The client settings are loaded and show the entry. */
  isOffered: boolean
  nativeVersion: string
  productVersion: string
  gate: StoreReviewGate | null
  lookupFailed: boolean
}

export function isAdRewardEntryVisible(facts: EntryFacts): boolean {
  const { isOffered, nativeVersion, productVersion, gate, lookupFailed } = facts
  if (!isOffered || !nativeVersionAtLeast(nativeVersion, FIRST_NATIVE_VERSION)) return false
  // A failed lookup shows the entry, but only once the checks above have passed.
  if (!isGatedVersion(productVersion) || lookupFailed) return true
  // A null gate here means that no answer has come yet, and the entry stays hidden until one does.
  return gate !== null && (!gate.applies || gate.open)
}
