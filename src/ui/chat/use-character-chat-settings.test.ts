/*
 * Exercises the settings composable in mounted components, with mocks in place of the server calls
 * and the shared settings cache left real. openPage starts a page and its load, and settled lets
 * outstanding answers arrive. Some tests hold an answer back by keeping its resolve function,
 * which fixes the order in which loads and saves finish.
 */
import { mount } from '@vue/test-utils'
import { defineComponent } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { setAuthSession } from '@/platform/auth-session-state'
import { normalizeProactiveMessageCharacterSetting } from '@/core/profile/proactive-settings'
import { useCharacterChatSettings } from './use-character-chat-settings'

/**
 * Vitest lifts vi.mock above the imports, so what the factories use has to be made in vi.hoisted
 * to exist by then.
 */
const server = vi.hoisted(() => ({
  character: { wechatWalletEnabled: true, wechatPatEnabled: true, structuredProfile: {} },
  getCharacter: vi.fn(),
  updateCharacterWechatPatEnabled: vi.fn(),
  updateCharacterVoice: vi.fn(),
  updateWithOptionalAvatarFromEditor: vi.fn(),
}))
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => server }))
vi.mock('@/core/root/use-character-moment-api', () => ({
  useCharacterMomentApi: () => ({
    fetchAutoRefreshPref: async () => ({}),
    fetchFriendcircleAutoPostPref: async () => ({}),
  }),
}))
const proactive = vi.hoisted(() => ({ get: vi.fn(), patch: vi.fn() }))
// The module's other exports stay real, among them the normalizer that builds the answers below.
vi.mock('@/core/profile/proactive-settings', async (original) => ({
  ...(await original<object>()),
  getUserProactiveMessageCharacterSetting: proactive.get,
  patchUserProactiveMessageCharacterSetting: proactive.patch,
}))

const setting = (raw: object) => normalizeProactiveMessageCharacterSetting(raw, 'c')
/**
 * A timer fires after the promise callbacks already queued, so chains of immediately resolved
 * mocks have run to their end.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))
let people = 0
let characterId = ''

beforeEach(() => {
  // Without a user the composable has no target, and would neither load nor change anything.
  setAuthSession({ userId: 'u', accessToken: 'key' })
  // The cache is shared between pages and looked up by user and character, so a new id keeps one
  // test's settings out of the next.
  characterId = `c${++people}`
  server.character = { wechatWalletEnabled: true, wechatPatEnabled: true, structuredProfile: {} }
  proactive.get.mockResolvedValue(setting({ enabled: true }))
  proactive.patch.mockReset()
  server.getCharacter.mockReset().mockImplementation(async () => server.character)
  // Replaces the stored character as well as answering, so that a later getCharacter agrees with
  // the save.
  server.updateCharacterWechatPatEnabled.mockReset().mockImplementation(async (_id, wechatPatEnabled) => {
    server.character = { ...server.character, wechatPatEnabled }
    return server.character
  })
})

function openPage() {
  const alert = vi.fn()
  // Set during setup, which mount runs synchronously, so it is filled by the time openPage
  // returns.
  let page!: ReturnType<typeof useCharacterChatSettings>
  const Page = defineComponent(() => {
    page = useCharacterChatSettings({ characterId, alert })
    return () => null
  })
  mount(Page)
  return { ...page, alert }
}

test('pages that show a character share one load and every change', async () => {
  const [first, second] = [openPage(), openPage()]
  expect(first.settingsHydrated.value).toBe(false)
  await settled()
  expect(server.getCharacter).toHaveBeenCalledOnce()
  expect(second.settings.value).toMatchObject({ walletEnabled: true, patEnabled: true })
  void first.change('patEnabled', false)
  // Until the save is answered, the change lies over the settings of the page that made it; the
  // other page gets it through the cache.
  expect([first.settings.value.patEnabled, second.settings.value.patEnabled]).toEqual([false, true])
  await settled()
  expect(second.settings.value.patEnabled).toBe(false)
  const third = openPage()
  // The cache supplies values at once, but this page's own load is still running, so they don't
  // count as hydrated yet.
  expect([third.settingsKnown.value, third.settingsHydrated.value]).toEqual([true, false])
})

test('a load that a change has overtaken does not bring the old value back', async () => {
  // The mocked save puts a new object in place and leaves this one alone, so it still says
  // patEnabled is true.
  const before = server.character
  let answer = (_character: object): void => undefined
  server.getCharacter.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)))
  const page = openPage()
  void page.change('patEnabled', false)
  await settled()
  // Only now does the first load deliver the character from before the change.
  answer(before)
  await settled()
  expect(page.settings.value).toMatchObject({ walletEnabled: true, patEnabled: false })
})

test('a change before anything is known leaves the other switches to the server', async () => {
  // Fails once: the page's load leaves nothing known, while a later load can succeed.
  server.getCharacter.mockRejectedValueOnce(new Error('offline'))
  const page = openPage()
  await settled()
  expect(page.settingsHydrated.value).toBe(false)
  await page.change('patEnabled', false)
  // When the answer can't be patched into cached settings, the change is followed by a full load,
  // which supplies the rest.
  expect(page.settings.value).toMatchObject({ walletEnabled: true, patEnabled: false })
  expect(page.settingsHydrated.value).toBe(true)
})

test('a switch that can not be saved goes back', async () => {
  const page = openPage()
  await settled()
  server.updateCharacterWechatPatEnabled.mockRejectedValueOnce(new Error('离线'))
  // This resolves although the save fails: change catches the error, drops the shown value and
  // reports through alert.
  await page.change('patEnabled', false)
  expect(page.alert).toHaveBeenCalledExactlyOnceWith('离线')
  expect(page.settings.value.patEnabled).toBe(true)
})

test('an answer brings the settings kept beside it, unless one of them was changed meanwhile', async () => {
  const page = openPage()
  await settled()
  // letterEnabled was not part of the change. With no other write beside it, the answer is taken
  // whole.
  proactive.patch.mockResolvedValueOnce(setting({ enabled: false, letterEnabled: true }))
  await page.change('proactiveEnabled', false)
  expect(page.settings.value).toMatchObject({ proactiveEnabled: false, letterEnabled: true })

  let answerFirst = (_setting: object): void => undefined
  proactive.patch.mockImplementationOnce(() => new Promise((resolve) => (answerFirst = resolve)))
  proactive.patch.mockResolvedValueOnce(setting({ enabled: true, letterEnabled: false }))
  // Left unanswered while the next change is sent and answered, so the two answers arrive in
  // reverse order.
  const first = page.change('proactiveEnabled', true)
  await page.change('letterEnabled', false)
  // This answer still says letterEnabled is true. If the first write was counted as 1, the second
  // brought the count to 2 and then 3, so this one arrives at 4 and not at 2; only the field it
  // changed is taken.
  answerFirst(setting({ enabled: true, letterEnabled: true }))
  await first
  expect(page.settings.value).toMatchObject({ proactiveEnabled: true, letterEnabled: false })
})

test('a language goes out with the whole profile, and what fails goes back and is told to the picker', async () => {
  const profile = { gender: '女', common_language: '普通话' }
  const character = {
    editorTemplateKey: 'k',
    displayName: '遥',
    structuredProfile: profile,
    ttsVoiceId: 'old',
  }
  server.getCharacter.mockResolvedValue(character)
  server.updateWithOptionalAvatarFromEditor.mockImplementation(async (_id, changes) => changes)
  server.updateCharacterVoice.mockRejectedValue(new Error('offline'))
  const page = openPage()
  await settled()
  // With languageOnly and a language given, the null is not a request to clear the voice.
  await page.onUpdateVoice(null, ' 粤语 ', { languageOnly: true })
  // The language is one key of structuredProfile, so gender has to travel with it.
  expect(server.updateWithOptionalAvatarFromEditor.mock.calls[0]![1]).toMatchObject({
    structuredProfile: { gender: '女', common_language: '粤语' },
    ttsVoiceId: 'old',
  })
  // Not awaited, so that the next lines see the page during the save.
  const saving = page.onUpdateVoice('new', null)
  expect(page.settings.value.ttsVoiceId).toBe('new')
  // A second choice is refused and not queued, because the voice field stays busy until the first
  // save ends.
  await expect(page.onUpdateVoice('other')).rejects.toThrow('保存中，请稍候')
  await expect(saving).rejects.toThrow('offline')
  // Only the failed voice goes back; the language saved before it stays.
  expect(page.settings.value).toMatchObject({ ttsVoiceId: 'old', commonLanguage: '粤语' })
})
