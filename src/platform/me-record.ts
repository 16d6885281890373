import { shallowReadonly, shallowRef } from 'vue'
import { getAuthSession } from './auth-session-state'
import { detectPlatformRuntime } from './bridge'
import { callApi } from './call-api'
import { syncDisplayModeFromUiPrefs } from './display/color-scheme'
import { applyInterfaceLanguageFromUiPrefs } from './display/interface-language'
import { normalizeMeUser, type MeUser } from './me-user'
import { notifyStartupMilestone } from './startup-recovery'
import { LocalStorageAdapter } from './storage'
import { createYouthDisableGrace, isYouthModeEnabled, youthRefreshBlockReason } from './youth-refresh-guard'

export type { MeUser } from './me-user'

export interface MeFetchResult {
  status: 'ok' | 'unauthorized' | 'error'
  user: MeUser | null
}

const FAILED: MeFetchResult = { status: 'error', user: null }

const storage = new LocalStorageAdapter()
const current = shallowRef<MeUser | null>(null)
let generation = 0
const JUST_NOW_MS = 5000
let heard = { userId: '', at: -Infinity }

const { graceUntil, ...grace } = createYouthDisableGrace()
export const { startYouthDisableGrace, clearYouthDisableGrace, restoreYouthDisableGrace } = grace
/** When the user's connection ends. */
export const releaseYouthDisableGrace = clearYouthDisableGrace

/** The signed-in user's record; null until it is known. */
export const meUser = shallowReadonly(current)

/** Shows the last known record of the user until the server answers. */
export function hydrateMeFromStorage(userId: string | null): void {
  current.value = userId ? readCache(userId) : null
  if (current.value) applyPreferences(current.value)
}

/** Never rejects. Only a refusal of the session that is still the current one is `unauthorized`. */
export async function fetchMeForSession(
  origin: string,
  accessToken: string,
  userId: string,
): Promise<MeFetchResult> {
  if (!userId || !accessToken) return FAILED
  const startedIn = generation
  const isCurrent = () => {
    const session = getAuthSession()
    return generation === startedIn && session?.userId === userId && session.accessToken === accessToken
  }
  try {
    const { ok, status, json } = await callApi(`${origin.replace(/\/$/, '')}/v1/me`, { token: accessToken })
    if (status === 401) return isCurrent() ? { status: 'unauthorized', user: null } : FAILED
    if (!ok) return FAILED
    const user = userOf(json)
    return user?.id === userId && isCurrent() ? { status: 'ok', user: takeRefreshed(user) } : FAILED
  } catch {
    return FAILED
  }
}

/** The server has told this user's record so lately that asking again would bring the same. */
export function hasJustHeardMe(userId: string): boolean {
  return heard.userId === userId && performance.now() - heard.at < JUST_NOW_MS
}

/** Takes the record that a login or account answer carries; null when it is another user's or missing. */
export function applyMeFromLoginResponse(answer: unknown, userId: string): MeUser | null {
  const user = userOf(answer)
  if (user?.id !== userId) return null
  take(user)
  return user
}

/** Shows a change at once. A patch can't change the id, nor set a route that doesn't exist. */
export function mergeMeUser(patch: Partial<MeUser>, userId: string): void {
  const before = current.value
  if (!before || before.id !== userId) return
  const { inferenceRoute, ...rest } = patch
  const changes = Object.entries(rest).filter(([name, value]) => name in before && value !== undefined)
  const route =
    inferenceRoute === 'cloud' || inferenceRoute === 'edge' ? inferenceRoute : before.inferenceRoute
  const next: MeUser = { ...before, ...Object.fromEntries(changes), id: before.id, inferenceRoute: route }
  current.value = next
  writeCache(next)
}

/** The record stays stored for the next launch. */
export function clearMeUser(): void {
  current.value = null
}

/** Drops every answer that is still on its way. */
export function invalidateMeRequests(): void {
  generation++
}

export function getCachedInferenceRoute(): 'cloud' | 'edge' | null {
  return current.value?.inferenceRoute ?? null
}

export function logYouthModeDiagnostic(event: string, extra: Record<string, unknown> = {}): void {
  const diagnostic = { event, ...extra }
  console.info('[youth-mode]', diagnostic)
  notifyStartupMilestone('youth_mode_diagnostic', diagnostic)
}

/** Answers the record that holds now: the old one when the new one would switch youth mode. */
function takeRefreshed(user: MeUser): MeUser {
  const before = current.value
  const reason =
    before?.id === user.id &&
    youthRefreshBlockReason(before.uiPrefs, user.uiPrefs, detectPlatformRuntime().nativeShell, {
      graceUntilMs: graceUntil(user.id),
    })
  if (!reason) {
    take(user)
    return user
  }
  const serverYouthEnabled = isYouthModeEnabled(user.uiPrefs)
  logYouthModeDiagnostic('me_refresh_blocked', { reason, serverYouthEnabled })
  return before
}

function take(user: MeUser): void {
  current.value = user
  heard = { userId: user.id, at: performance.now() }
  writeCache(user)
  applyPreferences(user)
}

function applyPreferences({ id, uiPrefs }: MeUser): void {
  if (typeof document === 'undefined') return
  syncDisplayModeFromUiPrefs(uiPrefs, id)
  applyInterfaceLanguageFromUiPrefs(uiPrefs, id)
}

function userOf(answer: unknown): MeUser | null {
  return typeof answer === 'object' && answer !== null && 'user' in answer
    ? normalizeMeUser(answer.user)
    : null
}

function cacheKey(userId: string): string {
  return `corvane_me_v2:${userId}`
}

function readCache(userId: string): MeUser | null {
  try {
    const user = normalizeMeUser(JSON.parse(storage.getItem(cacheKey(userId)) ?? 'null'))
    return user?.id === userId ? user : null
  } catch {
    return null // unreadable counts as not stored
  }
}

function writeCache(user: MeUser): void {
  try {
    storage.setItem(cacheKey(user.id), JSON.stringify(user))
  } catch {
    // the next launch then waits for the server
  }
}

hydrateMeFromStorage(getAuthSession()?.userId ?? null)
