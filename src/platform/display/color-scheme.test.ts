/*
 * Checks how the colour scheme is chosen, shown on the page and passed to the phone, from stored
 * choices through to log-out. Each test loads fresh copies of the modules over a fake phone, sets
 * up storage and the pretended system scheme, and then reads the root's attribute, the storage or
 * the phone's calls. Page and storage are shared by all tests, so they are cleared before each
 * one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'

/**
 * Must be hoisted: `vi.mock` moves above the imports, and its factory needs the phone to exist by
 * then.
 */
const phone = await vi.hoisted(async () => new (await import('../fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)

const root = document.documentElement
let systemDark: boolean
let systemChanged: () => void

async function load() {
  // The modules keep listeners, a running number and a "following" flag; without the reset these
  // would leak from test to test.
  vi.resetModules()
  return { ...(await import('./color-scheme-preference')), ...(await import('./color-scheme')) }
}

function signIn(userId: string): void {
  localStorage.setItem('corvane_auth_v1', JSON.stringify({ accessToken: 't', userId }))
}

async function settle(): Promise<void> {
  // Four frames outlast the two that a resync waits for and the one after which listeners are
  // called.
  for (let frame = 0; frame < 4; frame++) await new Promise((resolve) => requestAnimationFrame(resolve))
}

afterEach(settle)

beforeEach(() => {
  localStorage.clear()
  root.removeAttribute('data-color-scheme')
  phone.become('web')
  systemDark = false
  vi.stubGlobal('matchMedia', () => ({
    // A getter, so that a test can flip `systemDark` and the next read sees it.
    get matches() {
      return systemDark
    },
    addEventListener: (_: string, listener: () => void) => (systemChanged = listener),
  }))
})

describe('the scheme that a user starts in', () => {
  it.each([
    ['nothing stored', {}, 'light'],
    ['their own choice', { 'cw.ui.colorScheme:ann': 'dark' }, 'dark'],
    ['the choice of another user', { 'cw.ui.colorScheme:bea': 'dark' }, 'light'],
    ['the system, which is dark', { 'cw.ui.colorScheme:ann': 'system' }, 'dark'],
    [
      'the me record after an unreadable choice',
      { 'cw.ui.colorScheme:ann': 'blue', 'corvane_me_v2:ann': '{"uiPrefs":{"colorScheme":"system"}}' },
      'dark',
    ],
    ['a me record without a choice', { 'corvane_me_v2:ann': '{"uiPrefs":[]}' }, 'light'],
    ['a broken me record', { 'corvane_me_v2:ann': '{' }, 'light'],
  ])('%s', async (_, stored, expected) => {
    const { resolveFirstFrameDisplayMode } = await load()
    for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value)
    // The system counts as dark throughout, so `system` ends in dark. The choice `blue` is invalid
    // and skipped, and the me record's `system` then decides.
    expect(resolveFirstFrameDisplayMode('ann', true).effective).toBe(expected)
  })

  it('gives the choice from before there were users to the first one who asks', async () => {
    const { readCachedColorSchemePreferenceForUser } = await load()
    localStorage.setItem('cw.ui.colorScheme', 'dark')
    expect(readCachedColorSchemePreferenceForUser('ann')).toBe('dark')
    // The order matters: ann's read moved the old choice to her own key, so nothing is left for
    // bea.
    expect(readCachedColorSchemePreferenceForUser('bea')).toBe('light')
    expect(localStorage.getItem('cw.ui.colorScheme')).toBeNull()
    expect(localStorage.getItem('cw.ui.colorScheme:ann')).toBe('dark')
  })
})

it('follows the me record, and keeps the stored choice when the record has none', async () => {
  const { syncDisplayModeFromUiPrefs } = await load()
  signIn('ann')
  syncDisplayModeFromUiPrefs({ colorScheme: 'dark' }, 'ann')
  // This record names no scheme, so the dark stored by the call before is applied again.
  syncDisplayModeFromUiPrefs({ haptics: {} }, 'ann')
  expect(root.getAttribute('data-color-scheme')).toBe('dark')
  expect(localStorage.getItem('cw.ui.colorScheme:ann')).toBe('dark')
})

it('follows the system only while the choice is "system"', async () => {
  const { startSystemColorSchemeListener, applyDisplayModeFromCache } = await load()
  signIn('ann')
  localStorage.setItem('cw.ui.colorScheme:ann', 'system')
  systemDark = true
  applyDisplayModeFromCache()
  startSystemColorSchemeListener()
  expect(root.getAttribute('data-color-scheme')).toBe('dark')
  systemDark = false
  systemChanged()
  expect(root.hasAttribute('data-color-scheme')).toBe(false)
  // The listener stays registered; it reads the stored choice anew at each change, and now finds
  // `light`.
  localStorage.setItem('cw.ui.colorScheme:ann', 'light')
  systemDark = true
  systemChanged()
  expect(root.hasAttribute('data-color-scheme')).toBe(false)
})

it('leaves the log-in page light, though the last user follows a dark system', async () => {
  const { syncDisplayModeFromUiPrefs, resetDisplayModeOnLogout } = await load()
  const told: unknown[] = []
  phone.become('ios', {
    NativeDisplayMode: {
      apply: async (request: unknown) => told.push(request),
      clearCache: async () => told.push('forget'),
    },
  })
  signIn('ann')
  systemDark = true
  syncDisplayModeFromUiPrefs({ colorScheme: 'system' }, 'ann')
  localStorage.removeItem('corvane_auth_v1')
  // Drops what the sign-in told the phone, so that only the log-out's calls are compared.
  told.length = 0
  resetDisplayModeOnLogout()
  // Leaves time for the resync that the sync began. It finds a newer application and gives up;
  // otherwise ann's stored `system` would turn the page dark again.
  await settle()
  expect(root.hasAttribute('data-color-scheme')).toBe(false)
  expect(localStorage.getItem('cw.ui.colorScheme:ann')).toBe('system')
  expect(told).toEqual([
    'forget',
    { preference: 'light', effective: 'light', backgroundColor: '#FFFDF4', persist: false },
  ])
})

it('tells each listener once a frame, also after one that fails', async () => {
  const { applyEffectiveColorScheme, onDisplayModeApplied } = await load()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const listener = vi.fn()
  // Registered first, and so called first: the listener after it is reached only if the error is
  // caught.
  onDisplayModeApplied(() => {
    throw new Error('not today')
  })
  const stop = onDisplayModeApplied(listener)
  // All three run before the next frame, so the first schedules the call and the others join it.
  for (const scheme of ['dark', 'light', 'dark'] as const) applyEffectiveColorScheme(scheme)
  await settle()
  expect(listener).toHaveBeenCalledOnce()
  stop()
  applyEffectiveColorScheme('light')
  await settle()
  expect(listener).toHaveBeenCalledOnce()
})
