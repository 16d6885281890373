/*
 * Runs the colour scheme and language settings against a fetch whose answers the test gives by
 * hand, so it can look at the page between a choice and its answer. Each test begins signed in as
 * the same user, with one unrelated preference that must survive. The scheme's busy flag lives as
 * long as its module, so a test has to await its save, or the next one would be refused.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { clearAuthSession, setAuthSession } from '@/platform/auth-session'
import { applyMeFromLoginResponse, clearMeUser, meUser } from '@/platform/me-record'
import { useColorSchemeSetting } from './use-color-scheme-setting'
import { useInterfaceLanguageSetting } from './use-interface-language-setting'

const scheme = useColorSchemeSetting()
const language = useInterfaceLanguageSetting()
const isDark = () => document.documentElement.getAttribute('data-color-scheme') === 'dark'

/** What the server has been asked, to be answered by the test. */
let saves: { body: string; answer: (response: Response) => void }[] = []
const me = (uiPrefs: object) => Response.json({ user: { id: 'ann', uiPrefs } })

beforeEach(() => {
  saves = []
  localStorage.clear()
  setAuthSession({ accessToken: 'token', userId: 'ann' })
  applyMeFromLoginResponse({ user: { id: 'ann', uiPrefs: { pet: { enabled: true } } } }, 'ann')
  // Each request is only recorded and stays open until its `answer` is called.
  vi.stubGlobal(
    'fetch',
    (_url: string, { body }: RequestInit) =>
      new Promise((answer) => saves.push({ body: String(body), answer })),
  )
})
afterEach(() => {
  clearMeUser()
  vi.unstubAllGlobals()
})

it('shows the night at once and sends only that', async () => {
  const saved = scheme.setColorScheme('dark')
  expect([isDark(), scheme.preference.value]).toEqual([true, 'dark'])
  // The first save is still open, so the second choice is refused and, as the next line shows,
  // sends nothing.
  expect(await scheme.setColorScheme('system')).toBe(false)
  expect(saves.map(({ body }) => body)).toEqual(['{"uiPrefs":{"colorScheme":"dark"}}'])
  saves[0]!.answer(me({ colorScheme: 'dark' }))
  expect(await saved).toBe(true)
})

it('goes back to the day, and to no choice at all, when it was not kept', async () => {
  const saved = scheme.setColorScheme('dark')
  saves[0]!.answer(new Response('', { status: 500 }))
  expect(await saved).toBe(false)
  expect([isDark(), scheme.preference.value]).toEqual([false, 'light'])
  // No scheme had been chosen before, so the failed one leaves no entry behind.
  expect(meUser.value?.uiPrefs).toEqual({ pet: { enabled: true } })
})

it('keeps a second choice that is still on its way when the first is answered', async () => {
  const both = [scheme.setColorScheme('dark'), language.setInterfaceLanguage('hans')]
  // Answers are given by position, so both requests must have arrived first.
  await vi.waitFor(() => expect(saves).toHaveLength(2))
  saves[0]!.answer(me({ colorScheme: 'dark' }))
  expect(await both[0]).toBe(true)
  // The first answer says nothing of the language, yet 'hans' has to stay.
  expect(language.preference.value).toBe('hans')
  saves[1]!.answer(new Response('', { status: 500 }))
  expect(await both[1]).toBe(false)
  // Only the refused language falls back; the scheme, already confirmed, stays dark.
  expect([language.preference.value, scheme.preference.value]).toEqual(['system', 'dark'])
})

it.each([200, 500])('an answer %i that comes after the log-out changes nothing', async (status) => {
  const saved = scheme.setColorScheme('dark')
  // The session ends before the answer, so neither success nor rollback may write to the record
  // again.
  clearMeUser()
  clearAuthSession()
  saves[0]!.answer(status === 200 ? me({ colorScheme: 'dark' }) : new Response('', { status }))
  await saved
  expect([isDark(), meUser.value]).toEqual([false, null])
})
