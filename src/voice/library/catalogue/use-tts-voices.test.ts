/*
 * Checks the shared voice catalogue and the title lookup against a stubbed `fetch`. The catalogue
 * lives as long as its module, so the setup before a test calls the captured `forget` to empty the
 * lists, as a change of user would. Replies come from `answers`, keyed by the part of the address
 * after `/voices`.
 */
import { effectScope, nextTick, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { useTtsVoices } from './use-tts-voices'
import { useVoiceTitle } from './use-voice-title'

/**
 * Hoisted because vitest moves `vi.mock` above the imports, and the catalogue registers its
 * callback as soon as it is imported. The mock keeps that callback in `session.forget`.
 */
const session = vi.hoisted(() => ({ token: 'token' as string | null, forget: () => {} }))
vi.mock('@/core/session/access', () => ({
  getAccessToken: () => session.token,
  forgetOnUserChange: (forget: () => void) => (session.forget = forget),
}))
const send = vi.fn<typeof fetch>()
vi.stubGlobal('fetch', send)

const catalogue = useTtsVoices()
const answers: Record<string, object> = {}
const ids = () => catalogue.voices.value.map(({ voiceId }) => voiceId)

beforeEach(() => {
  session.forget()
  session.token = 'token'
  send.mockReset().mockImplementation(async (url) => Response.json(answers[String(url).split('/voices')[1]!]))
  answers['/official'] = { items: [{ voiceId: 'a', displayTitle: '官方' }, { voiceId: 'b' }, null] }
  answers['/my'] = { items: [{ voiceId: 'a', displayTitle: ' 我的 ' }, { voiceId: 'c' }] }
})

test('the lists are fetched once, merged with the own record first, and forgotten with the user', async () => {
  // Four calls make two requests: the second `loadOfficial` joins the pending one, and the last
  // finds the list loaded.
  await Promise.all([catalogue.loadOfficial(), catalogue.loadMy(), catalogue.loadOfficial()])
  await catalogue.loadOfficial()
  expect(send).toHaveBeenCalledTimes(2)
  expect(ids()).toEqual(['a', 'b', 'c'])
  expect([catalogue.findName('a'), catalogue.findName('x'), catalogue.findName(' ')]).toEqual([
    '我的',
    '未命名声音',
    '',
  ])

  // The slash in 'd/1' must arrive encoded, or no answer is found under this key.
  answers['/my/clone-material-drafts/d%2F1/confirm'] = { item: { voiceId: 'c', displayTitle: '新' } }
  await catalogue.confirmMyCloneMaterialDraft('d/1', { displayTitle: '新' })
  expect(catalogue.myVoices.value.map(({ voiceId }) => voiceId)).toEqual(['c', 'a'])

  // The user changes while a forced load is under way, so its answer must not fill the emptied
  // lists.
  const late = catalogue.loadMy(true)
  session.forget()
  await late
  expect([ids(), catalogue.myLoaded.value, catalogue.myLoading.value]).toEqual([[], false, false])
})

test.each([
  [404, { error: 'tts_voice_not_found', message: 'x' }, '暂时无法获取声音'],
  [402, { error: 'voice_card_insufficient' }, '音色卡不足，请先去商城购买音色卡'],
  [502, { error: 'e', message: 'payment_service_http_503' }, '音色卡服务暂时不可用，请稍后再试'],
  [400, { error: 'tts_language_not_allowed' }, '请选择该声音支持的口音'],
  [200, {}, '操作失败，请重试'],
])('a refusal with %i is told in words', async (status, body, words) => {
  // Forced, so that options kept from an earlier call can't answer in place of the server.
  send.mockResolvedValue(Response.json(body, { status, statusText: 'OK' }))
  await expect(catalogue.loadEditorOptions(true)).rejects.toThrow(words)
})

test('nothing is sent without a token', async () => {
  session.token = null
  await expect(catalogue.loadOfficial()).rejects.toThrow('未登录')
  expect([send.mock.calls.length, catalogue.officialLoading.value]).toEqual([0, false])
})

test('a title that is looked up is the one of the latest voice', async () => {
  const id = ref<string | null>('b')
  const scope = effectScope()
  const { title, pending } = scope.run(() => useVoiceTitle(() => id.value))!
  expect(pending.value).toBe(true)
  id.value = ' a '
  await nextTick()
  await vi.waitFor(() => expect(pending.value).toBe(false))
  // The official title wins here although the merged list holds the user's own record, because the
  // lookup searches the official list first.
  expect(title.value).toBe('官方')
  scope.stop()
})
