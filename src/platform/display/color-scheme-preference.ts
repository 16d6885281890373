/**
 * How a user's colour scheme is found on this device. The page's first-frame script carries these very
 * functions, so this file stays free of everything that a script before the first frame can't have.
 */
export type ColorSchemePreference = 'light' | 'dark' | 'system'
export type EffectiveColorScheme = 'light' | 'dark'

export const THEME_COLOR_LIGHT = '#FFFDF4'
export const THEME_COLOR_DARK = '#1c1b19'

const LEGACY_KEY = 'cw.ui.colorScheme'

export function isValidColorSchemePreference(value: unknown): value is ColorSchemePreference {
  return value === 'light' || value === 'dark' || value === 'system'
}

export function normalizeColorSchemePreference(value: unknown): ColorSchemePreference {
  return isValidColorSchemePreference(value) ? value : 'light'
}

export function colorSchemeStorageKey(userId: unknown): string | null {
  return typeof userId === 'string' && userId ? `${LEGACY_KEY}:${userId}` : null
}

/** Read straight from the store: the session's own module isn't there yet when this is first asked. */
export function readAuthUserIdFromStorage(): string | null {
  const userId = readStoredRecord('corvane_auth_v1')?.userId
  return typeof userId === 'string' && userId ? userId : null
}

export function readColorSchemeFromUiPrefs(uiPrefs: unknown): ColorSchemePreference {
  return readExplicitColorSchemeFromUiPrefs(uiPrefs) ?? 'light'
}

export function readExplicitColorSchemeFromUiPrefs(uiPrefs: unknown): ColorSchemePreference | null {
  const chosen = asRecord(uiPrefs)?.colorScheme
  return isValidColorSchemePreference(chosen) ? chosen : null
}

export function readColorSchemeFromMeStorage(userId: string): ColorSchemePreference | null {
  const me = readStoredRecord(`corvane_me_v2:${userId}`)
  return me && readColorSchemeFromUiPrefs(me.uiPrefs)
}

/** Before preferences were kept per user there was one for the device; its first reader inherits it. */
export function migrateLegacyColorSchemeToUser(userId: string): ColorSchemePreference | null {
  const key = colorSchemeStorageKey(userId)
  const legacy = localStorage.getItem(LEGACY_KEY)
  if (!key || !isValidColorSchemePreference(legacy)) return null
  localStorage.setItem(key, legacy)
  localStorage.removeItem(LEGACY_KEY)
  return legacy
}

export function readCachedColorSchemePreferenceForUser(userId: string | null): ColorSchemePreference {
  const key = colorSchemeStorageKey(userId)
  if (!userId || !key) return 'light'
  try {
    const own = localStorage.getItem(key)
    if (isValidColorSchemePreference(own)) return own
    return migrateLegacyColorSchemeToUser(userId) ?? readColorSchemeFromMeStorage(userId) ?? 'light'
  } catch {
    return 'light' // a page without storage has no choice to remember
  }
}

export function resolveEffectiveColorScheme(
  preference: ColorSchemePreference,
  systemDark: boolean,
): EffectiveColorScheme {
  return preference === 'dark' || (preference === 'system' && systemDark) ? 'dark' : 'light'
}

export function resolveFirstFrameDisplayMode(
  userId: string | null,
  systemDark: boolean,
): { preference: ColorSchemePreference; effective: EffectiveColorScheme } {
  const preference = readCachedColorSchemePreferenceForUser(userId)
  return { preference, effective: resolveEffectiveColorScheme(preference, systemDark) }
}

/** What the settings show: the me record's choice, else the one that this device remembers. */
export function resolveDisplayModePreferenceFromUiPrefs(
  uiPrefs: unknown,
  userId: string | null,
): ColorSchemePreference {
  return readExplicitColorSchemeFromUiPrefs(uiPrefs) ?? readCachedColorSchemePreferenceForUser(userId)
}

export function colorSchemeSummaryLabel(preference: ColorSchemePreference): string {
  if (preference === 'dark') return '夜间模式'
  return preference === 'system' ? '跟随系统' : '日间模式'
}

export function systemPrefersDark(): boolean {
  return typeof matchMedia === 'function' && matchMedia('(prefers-color-scheme: dark)').matches
}

/** All dark styles key off the root's attribute; the meta element colours the browser around the page. */
export function writeColorSchemeToDocument(effective: EffectiveColorScheme): void {
  const dark = effective === 'dark'
  if (dark) document.documentElement.setAttribute('data-color-scheme', 'dark')
  else document.documentElement.removeAttribute('data-color-scheme')
  document
    .querySelector('meta[name="theme-color"]')
    ?.setAttribute('content', dark ? THEME_COLOR_DARK : THEME_COLOR_LIGHT)
}

function readStoredRecord(key: string): Record<string, unknown> | null {
  try {
    return asRecord(JSON.parse(localStorage.getItem(key) ?? 'null'))
  } catch {
    return null // unreadable counts as not stored
  }
}

function asRecord(value: unknown): Record<string, unknown> | null {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
    ? (value as Record<string, unknown>)
    : null
}
