import { detectPlatformRuntime } from '@/platform/bridge'
import { getCachedDeviceSnapshot } from '@/platform/startup-recovery'
import { readAuthUserIdFromStorage } from './color-scheme-preference'
import { ensureTextConverters, setDisplayScript, type DisplayScript } from './display-text'

const LANGUAGES = ['hans', 'hant', 'hant-hk', 'system'] as const

/** Simplified, Traditional of Taiwan, Traditional of Hong Kong, or whatever the device speaks. */
export type InterfaceLanguage = (typeof LANGUAGES)[number]

let current: InterfaceLanguage = 'system'
/** What was asked for last, perhaps still waiting for its dictionaries. */
let wanted: InterfaceLanguage = 'system'
let knownSystemLocale: string | null = null

export function getInterfaceLanguage(): InterfaceLanguage {
  return current
}

export function interfaceLanguageFromUiPrefs(uiPrefs: unknown): InterfaceLanguage | undefined {
  if (typeof uiPrefs !== 'object' || uiPrefs === null || Array.isArray(uiPrefs)) return undefined
  return asLanguage((uiPrefs as Record<string, unknown>).interfaceLanguage)
}

/** The page's first language: the one that the signed-in user chose on this device. */
export function initInterfaceLanguage(): void {
  const userId = readAuthUserIdFromStorage()
  change((userId && readStored(userId)) || 'system')
  void applyCurrent()
}

/** Follows the choice that came with the me record. */
export function applyInterfaceLanguageFromUiPrefs(uiPrefs: unknown, userId: string | null): void {
  const chosen = interfaceLanguageFromUiPrefs(uiPrefs) ?? 'system'
  const changed = chosen !== current
  if (changed) change(chosen)
  if (userId) {
    const stored = readStored(userId)
    if (stored !== chosen && (stored || chosen !== 'system')) store(userId, chosen)
  }
  if (changed || resolveDisplayScript(chosen, knownSystemLocale ?? '') !== 'hans') void applyCurrent()
}

/** Answers whether the texts now follow the choice; the last of several choices wins. */
export async function setInterfaceLanguage(next: InterfaceLanguage, userId: string | null): Promise<boolean> {
  const before = current
  wanted = next
  const script = await prepareScript(next)
  if (!script || wanted !== next || (current !== before && current !== next)) return false
  change(next)
  if (userId) store(userId, next)
  setDisplayScript(script)
  return true
}

/** At sign-out; what each user chose stays stored. */
export function resetInterfaceLanguage(): void {
  change('system')
  void applyCurrent()
}

export function resolveDisplayScript(preference: InterfaceLanguage, locale: string): DisplayScript {
  if (preference === 'hans') return 'hans'
  if (preference === 'hant') return 'tw'
  if (preference === 'hant-hk') return 'hk'
  const tag = locale.trim().toLowerCase().replaceAll('_', '-')
  if (!tag.includes('hant') && !/^zh-(tw|hk|mo)(-|$)/.test(tag)) return 'hans'
  return /-(hk|mo)/.test(tag) ? 'hk' : 'tw'
}

function change(next: InterfaceLanguage): void {
  current = next
  wanted = next
}

async function applyCurrent(): Promise<void> {
  const preference = current
  const script = await prepareScript(preference)
  if (script && preference === current) setDisplayScript(script)
}

/** The script of a preference, once it can be shown; null when its dictionaries don't load. */
async function prepareScript(preference: InterfaceLanguage): Promise<DisplayScript | null> {
  const script = resolveDisplayScript(preference, preference === 'system' ? await systemLocale() : '')
  if (script === 'hans') return script
  return ensureTextConverters().then(
    () => script,
    () => null,
  )
}

/** On iOS the web view speaks the app's language, not the phone's, so the phone itself is asked. */
async function systemLocale(): Promise<string> {
  if (knownSystemLocale !== null) return knownSystemLocale
  const { nativeShell, platform } = detectPlatformRuntime()
  const locale = nativeShell && platform === 'ios' ? await phoneLanguage() : navigator.language
  return (knownSystemLocale ??= locale || '')
}

async function phoneLanguage(): Promise<string> {
  const { preferredLanguage } = await getCachedDeviceSnapshot()
  return typeof preferredLanguage === 'string' ? preferredLanguage.trim() : ''
}

function readStored(userId: string): InterfaceLanguage | undefined {
  try {
    return asLanguage(localStorage.getItem(storageKey(userId)))
  } catch {
    return undefined // without storage the choice comes with the me record
  }
}

function store(userId: string, language: InterfaceLanguage): void {
  try {
    localStorage.setItem(storageKey(userId), language)
  } catch {
    // the server keeps the choice as well
  }
}

function storageKey(userId: string): string {
  return `cw.ui.interfaceLanguage:${userId}`
}

function asLanguage(value: unknown): InterfaceLanguage | undefined {
  return LANGUAGES.find((language) => language === value)
}
