import { mount } from '@vue/test-utils'
import { defineComponent } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { setAuthSession } from '@/platform/auth-session-state'
import { useCharacterChatSettings } from './use-character-chat-settings'

const server = vi.hoisted(() => ({
  character: { wechatWalletEnabled: true, wechatPatEnabled: true },
  getCharacter: vi.fn(),
  updateCharacterWechatPatEnabled: vi.fn(),
}))
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => server }))
vi.mock('@/core/root/use-character-moment-api', () => ({
  useCharacterMomentApi: () => ({
    fetchAutoRefreshPref: async () => ({}),
    fetchFriendcircleAutoPostPref: async () => ({}),
  }),
}))
vi.mock('@/core/profile/proactive-settings', () => ({
  getUserProactiveMessageCharacterSetting: async () => ({ enabled: true }),
}))

const settled = () => new Promise((resolve) => setTimeout(resolve))
let people = 0
let characterId = ''

beforeEach(() => {
  setAuthSession({ userId: 'u', accessToken: 'key' })
  characterId = `c${++people}`
  server.character = { wechatWalletEnabled: true, wechatPatEnabled: true }
  server.getCharacter.mockReset().mockImplementation(async () => server.character)
  server.updateCharacterWechatPatEnabled.mockReset().mockImplementation(async (_id, wechatPatEnabled) => {
    server.character = { ...server.character, wechatPatEnabled }
    return server.character
  })
})

function openPage() {
  const onFailure = vi.fn()
  let page!: ReturnType<typeof useCharacterChatSettings>
  const Page = defineComponent(() => {
    page = useCharacterChatSettings({ characterId, onFailure })
    return () => null
  })
  mount(Page)
  return { ...page, onFailure }
}

test('pages that show a character share one load and every change', async () => {
  const [first, second] = [openPage(), openPage()]
  expect(first.settingsHydrated.value).toBe(false)
  await settled()
  expect(server.getCharacter).toHaveBeenCalledOnce()
  expect(second.settings.value).toMatchObject({ walletEnabled: true, patEnabled: true })
  void first.change('patEnabled', false)
  expect([first.settings.value.patEnabled, second.settings.value.patEnabled]).toEqual([false, true])
  await settled()
  expect(second.settings.value.patEnabled).toBe(false)
})

test('a load that a change has overtaken does not bring the old value back', async () => {
  const before = server.character
  let answer = (_character: object): void => undefined
  server.getCharacter.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)))
  const page = openPage()
  void page.change('patEnabled', false)
  await settled()
  answer(before)
  await settled()
  expect(page.settings.value).toMatchObject({ walletEnabled: true, patEnabled: false })
})

test('a change before anything is known leaves the other switches to the server', async () => {
  server.getCharacter.mockRejectedValueOnce(new Error('offline'))
  const page = openPage()
  await settled()
  expect(page.settingsHydrated.value).toBe(false)
  await page.change('patEnabled', false)
  expect(page.settings.value).toMatchObject({ walletEnabled: true, patEnabled: false })
  expect(page.settingsHydrated.value).toBe(true)
})

test('a switch that can not be saved goes back', async () => {
  const page = openPage()
  await settled()
  const failure = new Error('offline')
  server.updateCharacterWechatPatEnabled.mockRejectedValueOnce(failure)
  await page.change('patEnabled', false)
  expect(page.onFailure).toHaveBeenCalledExactlyOnceWith(failure)
  expect(page.settings.value.patEnabled).toBe(true)
})
