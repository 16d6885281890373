/*
 * Runs the language choice and the text conversion together, with the dictionary loader replaced
 * by a mock. The choice, the script, the loaded converters and the caches live at module level, so
 * each test imports both modules afresh and starts with an empty localStorage. A choice then
 * travels from a setter through the mocked load to the script, and the tests read the result
 * through `displayText`.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'

/**
 * Hoisted because `vi.mock` runs before the imports and its factory already needs this object.
 */
const converters = vi.hoisted(() => ({ load: vi.fn() }))
vi.mock('./text-converters', () => ({ loadTextConverters: converters.load }))

type Module = typeof import('./interface-language') & typeof import('./display-text')
let language: Module
let convert: ReturnType<typeof vi.fn<(text: string) => string>>

beforeEach(async () => {
  localStorage.clear()
  vi.resetModules()
  // Changes a single character, so a text without 话 comes back equal, which `displayText` returns
  // without caching.
  convert = vi.fn((text: string) => text.replaceAll('话', '話'))
  converters.load
    .mockReset()
    .mockImplementation(async () => ({ tw: convert, hk: (text: string) => `${text}(hk)` }))
  // Both imports follow the same `resetModules`, so the script that one module sets is the script
  // that the other reads.
  language = { ...(await import('./interface-language')), ...(await import('./display-text')) }
})

// Underscores, capitals and outer blanks don't matter. 'zh-Hans-HK' stays Simplified because it
// lacks "hant" and its region doesn't directly follow "zh".
it.each([
  ['zh-Hant-HK', 'hk'],
  ['zh_HK', 'hk'],
  [' zh-MO ', 'hk'],
  ['zh-TW', 'tw'],
  ['zh-Hant', 'tw'],
  ['zh-CN', 'hans'],
  ['zh-Hans-HK', 'hans'],
  ['en-US', 'hans'],
  ['', 'hans'],
])('a phone that speaks %s shows %s', (locale, script) => {
  expect(language.resolveDisplayScript('system', locale)).toBe(script)
})

describe('choosing a language', () => {
  it('shows and remembers Traditional, and goes back to the phone at sign-out', async () => {
    expect(language.displayText('电话')).toBe('电话')
    expect(await language.setInterfaceLanguage('hant', 'ann')).toBe(true)
    expect(language.displayText('电话')).toBe('电話')
    expect(language.displayText(7)).toBe(7)
    expect(localStorage.getItem('cw.ui.interfaceLanguage:ann')).toBe('hant')
    language.resetInterfaceLanguage()
    // The reset doesn't wait for the script to change: that follows once the system locale is
    // known, hence the polling.
    await vi.waitFor(() => expect(language.displayText('电话')).toBe('电话'))
    expect(localStorage.getItem('cw.ui.interfaceLanguage:ann')).toBe('hant')
  })

  it('stays as it was when the dictionaries do not load, and tries again', async () => {
    converters.load.mockRejectedValueOnce(new Error('offline'))
    expect(await language.setInterfaceLanguage('hant', 'ann')).toBe(false)
    expect(language.getInterfaceLanguage()).toBe('system')
    expect(localStorage.length).toBe(0)
    expect(await language.setInterfaceLanguage('hant', 'ann')).toBe(true)
  })

  it('ends with the last of two quick choices, even when that is the one it had', async () => {
    await language.setInterfaceLanguage('hans', 'ann')
    // Both calls run up to their first await before either goes on. By then the second has set
    // `wanted` to 'hans', so the first finds itself overtaken and answers false.
    const answers = [
      language.setInterfaceLanguage('hant', 'ann'),
      language.setInterfaceLanguage('hans', 'ann'),
    ]
    expect(await Promise.all(answers)).toEqual([false, true])
    expect(language.getInterfaceLanguage()).toBe('hans')
    expect(language.displayText('电话')).toBe('电话')
  })

  it('is forgotten when the user signs out before the dictionaries arrive', async () => {
    const choice = language.setInterfaceLanguage('hant', 'ann')
    // The reset sets `wanted` to 'system' while the choice still waits, so the choice changes and
    // stores nothing.
    language.resetInterfaceLanguage()
    expect(await choice).toBe(false)
    expect(language.displayText('电话')).toBe('电话')
  })
})

it('follows the me record and starts in the stored language', async () => {
  // An empty record means 'system'. With nothing stored before, that default isn't written either.
  language.applyInterfaceLanguageFromUiPrefs({}, 'ann')
  expect(localStorage.length).toBe(0)
  language.applyInterfaceLanguageFromUiPrefs({ interfaceLanguage: 'hant-hk' }, 'ann')
  await vi.waitFor(() => expect(language.displayText('话')).toBe('话(hk)'))

  // A second set of modules plays the next page start: it finds ann here, and her 'hant-hk' under
  // the key written above.
  localStorage.setItem('corvane_auth_v1', '{"userId":"ann"}')
  vi.resetModules()
  const next = { ...(await import('./interface-language')), ...(await import('./display-text')) }
  next.initInterfaceLanguage()
  await vi.waitFor(() => expect(next.displayText('话')).toBe('话(hk)'))
})

it('converts a text once, and forgets the oldest thousands rather than growing', async () => {
  await language.setInterfaceLanguage('hant', null)
  const show = (text: string) => language.displayText(text)
  show('话')
  show('话')
  expect(convert).toHaveBeenCalledTimes(1)
  // 话 is the first entry and 话0 to 话3999 bring the cache to 4001. 话4000 finds it above 4000 and
  // empties it whole, so 话 must be converted again.
  for (let i = 0; i <= 4000; i++) show(`话${i}`)
  convert.mockClear()
  show('话')
  expect(convert).toHaveBeenCalledTimes(1)
})
