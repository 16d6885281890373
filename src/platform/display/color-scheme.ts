import { addPluginListener, detectPlatformRuntime } from '@/platform/bridge'
import {
  colorSchemeStorageKey,
  readAuthUserIdFromStorage,
  readCachedColorSchemePreferenceForUser,
  readExplicitColorSchemeFromUiPrefs,
  resolveEffectiveColorScheme,
  systemPrefersDark,
  THEME_COLOR_DARK,
  THEME_COLOR_LIGHT,
  writeColorSchemeToDocument,
  type ColorSchemePreference,
  type EffectiveColorScheme,
} from './color-scheme-preference'
import {
  applyNativeDisplayMode,
  clearNativeDisplayModeCache,
  type NativeDisplayModeRequest,
} from './native-display-mode'
import { applyStatusBarRuntimeToDocument } from './status-bar'

export interface ApplyColorSchemeOptions {
  preference?: ColorSchemePreference
  userId?: string | null
  /** False keeps the phone from starting its next launch in this scheme. */
  persistNative?: boolean
  skipSystemResync?: boolean
}

export function readCachedColorSchemePreference(userId = readAuthUserIdFromStorage()): ColorSchemePreference {
  return readCachedColorSchemePreferenceForUser(userId)
}

export function persistColorSchemePreference(
  preference: ColorSchemePreference,
  userId = readAuthUserIdFromStorage(),
): void {
  const key = colorSchemeStorageKey(userId)
  if (!key) return
  try {
    localStorage.setItem(key, preference)
  } catch {
    // the choice then lasts as long as the page, and comes back with the me record
  }
}

let latestApplication = 0

export function applyEffectiveColorScheme(
  effective: EffectiveColorScheme,
  options: ApplyColorSchemeOptions = {},
): void {
  if (typeof document === 'undefined') return
  writeColorSchemeToDocument(effective)
  const preference = options.preference ?? readCachedColorSchemePreference()
  const userId = options.userId ?? readAuthUserIdFromStorage()
  const handled = showOnPhone({
    preference,
    effective,
    backgroundColor: effective === 'dark' ? THEME_COLOR_DARK : THEME_COLOR_LIGHT,
    userId,
    persist: options.persistNative !== false,
  })
  callListeners()
  const application = ++latestApplication
  if (preference !== 'system' || options.skipSystemResync) return
  void handled
    .then(nextFrame)
    .then(nextFrame)
    .then(() => application === latestApplication && resyncWithSystem({ ...options, userId }))
}

export function applyDisplayModeFromCache(): void {
  applyPreference(readCachedColorSchemePreference())
}

export function syncDisplayModeFromUiPrefs(uiPrefs: unknown, userId = readAuthUserIdFromStorage()): void {
  const chosen = readExplicitColorSchemeFromUiPrefs(uiPrefs)
  if (chosen) persistColorSchemePreference(chosen, userId)
  applyPreference(chosen ?? readCachedColorSchemePreference(userId), userId)
}

/** The next person to sign in shall not start in the last one's scheme; what each chose stays stored. */
export function resetDisplayModeOnLogout(): void {
  void clearNativeDisplayModeCache()
  applyEffectiveColorScheme('light', { preference: 'light', persistNative: false })
}

const listeners = new Set<() => void>()
let callScheduled = false

/** For screens that compute colours in code. Returns the function that unsubscribes. */
export function onDisplayModeApplied(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Several changes within a frame give one call. */
function callListeners(): void {
  if (callScheduled) return
  callScheduled = true
  void nextFrame().then(() => {
    callScheduled = false
    for (const listener of listeners) callSafely(listener)
  })
}

function callSafely(listener: () => void): void {
  try {
    listener()
  } catch (error) {
    console.error('[cw-display] a listener failed', error)
  }
}

function nextFrame(): Promise<void> {
  return new Promise((resolve) => {
    if (typeof requestAnimationFrame === 'function') requestAnimationFrame(() => resolve())
    else resolve()
  })
}

let followingSystem = false

export function startSystemColorSchemeListener(): void {
  if (followingSystem || typeof matchMedia !== 'function') return
  followingSystem = true
  matchMedia('(prefers-color-scheme: dark)').addEventListener('change', () => {
    if (readCachedColorSchemePreference() === 'system') applyPreference('system')
  })
  // Some web views miss the change while they sleep.
  document.addEventListener(
    'visibilitychange',
    () => document.visibilityState === 'visible' && catchUpWithSystem(),
  )
  if (!detectPlatformRuntime().nativeShell) return
  addPluginListener<{ isActive: boolean }>('App', 'appStateChange', ({ isActive }) => {
    if (isActive) catchUpWithSystem()
  }).catch((error: unknown) => console.warn('[cw-display] no app state from the phone', error))
}

/** A change of scheme needs no effect of its own; the callback runs at once. */
export function runDisplayModeTransition(change: () => void): void {
  change()
}

function applyPreference(preference: ColorSchemePreference, userId?: string | null): void {
  applyEffectiveColorScheme(resolveEffectiveColorScheme(preference, systemPrefersDark()), {
    preference,
    userId,
  })
}

function catchUpWithSystem(): void {
  if (readCachedColorSchemePreference() === 'system' && documentScheme() !== systemScheme()) {
    applyPreference('system')
  }
}

/** Telling the phone its new scheme can itself change what it reports as the system's. */
function resyncWithSystem({ userId, persistNative }: ApplyColorSchemeOptions): void {
  if (readCachedColorSchemePreference(userId ?? null) !== 'system' || documentScheme() === systemScheme())
    return
  applyEffectiveColorScheme(systemScheme(), {
    preference: 'system',
    userId,
    persistNative,
    skipSystemResync: true,
  })
}

function systemScheme(): EffectiveColorScheme {
  return systemPrefersDark() ? 'dark' : 'light'
}

function documentScheme(): EffectiveColorScheme {
  return document.documentElement.getAttribute('data-color-scheme') === 'dark' ? 'dark' : 'light'
}

/** Android takes the bar's style from the page before it stores the scheme; elsewhere the order is free. */
async function showOnPhone(request: NativeDisplayModeRequest): Promise<void> {
  const { nativeShell, platform } = detectPlatformRuntime()
  const bars = applyStatusBarRuntimeToDocument()
  if (nativeShell && platform === 'android') await bars
  await applyNativeDisplayMode(request)
}
