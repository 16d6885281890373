/*
 * Runs the shared sticker store against a stubbed `fetch` whose answers are looked up in `server`
 * by method and path. Before each test the timers are faked, the request log is cleared and
 * default answers are set, which a test then replaces by route. The store is one object for the
 * whole run, so signing in a new user is what empties it between tests. Where the order of events
 * matters, `held` gives an answer that the test releases by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { setAuthSession } from '@/platform/auth-session'
import { useStickerPacks } from './use-sticker-packs'

type Answer = () => Response | Promise<Response>

const store = useStickerPacks()
const json = (body: unknown, status = 200) => new Response(JSON.stringify(body), { status })
const sticker = (id: string, semanticText = id) => ({ id, semanticText, imageUrl: `/${id}.png` })
/**
 * The sticker inside has a blank id, so it is readable only if the item's `stickerId` fills in.
 */
const pack = (id: string, stickerIds: string[], more = {}) => ({
  id,
  title: id,
  items: stickerIds.map((stickerId) => ({ stickerId, sticker: { ...sticker(stickerId), id: '' } })),
  ...more,
})

let server: Record<string, Answer>
/**
 * The route is the method plus what follows the API prefix; an unknown one answers 404. Answers
 * are functions because the body of a `Response` can be read once only.
 */
const requests = vi.fn(async (url: string, { method = 'GET' }: RequestInit = {}) => {
  const route = `${method} ${url.split('/v1/rerazozivuriv/')[1]}`
  return (server[route] ?? (() => json({}, 404)))()
})
/**
 * Keeps just the last path segment, so deleting sticker `a` would read `DELETE a`.
 */
const asked = () => requests.mock.calls.map(([url, init]) => `${init?.method} ${url.split('/').at(-1)}`)

/** An answer that comes when the test lets it. */
function held() {
  // The placeholder satisfies the compiler; the promise's executor runs at once and replaces it.
  let release: (response: Response) => void = () => undefined
  const arrived = new Promise<Response>((resolve) => (release = resolve))
  return { answer: () => arrived, release }
}

/**
 * Counts on through the run, so no two tests begin with the same user.
 */
let users = 0
beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', requests)
  requests.mockClear()
  setAuthSession({ accessToken: 'token', userId: `user${++users}` })
  // Holds entries that must be dropped, `untitled` and `broken`, a pack that wrongly calls itself
  // the user's, and a sticker `both` that stands in two lists.
  server = {
    'GET sticker-packs': () =>
      json({
        packs: [pack('bun', ['hi'], { creatorType: 'user' }), { id: 'untitled' }],
        standaloneStickers: [sticker('heart'), sticker('both', '官方')],
      }),
    'GET my-sticker-packs': () => json({ packs: [pack('mine', ['a', 'b'], { coverStickerId: 'a' })] }),
    'GET my-stickers': () => json({ stickers: [sticker('both', '我的'), { id: 'broken' }] }),
  }
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

const titles = () =>
  store.packs.value.map(({ id, creatorType, enabled }) => `${id} ${creatorType} ${enabled}`)

test('official and own stickers stand in one list, and nothing of it is left to the next user', async () => {
  await store.loadStickerPacks()
  expect(titles()).toEqual(['bun official true', 'mine user true'])
  // `both` appears once, in the user's wording and ahead of the official `heart`. The titles come
  // from the semantic text, as the answers have none.
  expect(store.standaloneStickers.value.map(({ title }) => title)).toEqual(['我的', 'heart'])
  setAuthSession({ accessToken: 'other', userId: 'other' })
  expect([store.packs.value, store.standaloneStickers.value, store.loaded.value]).toEqual([[], [], false])
})

test('a load is shared and spared while fresh; a forced one waits for it and runs on its own', async () => {
  await Promise.all([store.loadStickerPacks(), store.loadStickerPacks()])
  // One load makes three GETs, and the two calls share it.
  expect(requests).toHaveBeenCalledTimes(3)
  // At 29 seconds the stickers still count as fresh; 2 seconds later they do not.
  vi.advanceTimersByTime(29_000)
  await store.loadStickerPacks()
  expect(requests).toHaveBeenCalledTimes(3)
  vi.advanceTimersByTime(2000)
  const shown: boolean[] = []
  const stop = watch(store.loading, (loading) => void shown.push(loading), { flush: 'sync' })
  // The unforced load ends without having touched `loading`, since there is already something to
  // show. The forced one then turns it on and off. With the first load that makes 3 + 3 + 3 = 9
  // requests.
  await Promise.all([
    store.loadStickerPacks().then(() => expect(shown).toEqual([])),
    store.loadStickerPacks(true),
  ])
  stop()
  expect([shown, requests.mock.calls.length]).toEqual([[true, false], 9])
})

test('what fails to load leaves what is shown', async () => {
  await store.loadStickerPacks()
  // Failing own lists do not reject the load; they keep their old content.
  server['GET my-stickers'] = server['GET my-sticker-packs'] = () => json({}, 500)
  await store.loadStickerPacks(true)
  expect([store.userPacks.value.length, store.userStandaloneStickers.value.length]).toEqual([1, 1])
  // A failing official list does reject it, and a forced load also sets the error text.
  server['GET sticker-packs'] = () => json({}, 500)
  await expect(store.loadStickerPacks(true)).rejects.toThrow('sticker_packs_http_500')
  expect([store.errorText.value, titles().length]).toEqual(['操作失败，请重试', 2])

  // An empty answer is still a success, so it clears the error text.
  server['GET sticker-packs'] = () => json({})
  vi.advanceTimersByTime(31_000)
  await store.loadStickerPacks()
  expect(store.errorText.value).toBe('')
  // An unforced load that fails still rejects, but leaves the error text empty.
  server['GET sticker-packs'] = () => json({}, 500)
  vi.advanceTimersByTime(31_000)
  await expect(store.loadStickerPacks()).rejects.toThrow('sticker_packs_http_500')
  expect(store.errorText.value).toBe('')
})

test('a late answer is not given to the next user', async () => {
  const late = held()
  server['GET my-stickers'] = late.answer
  const loading = store.loadStickerPacks()
  // The request must have gone out under the first user before the session changes, or nothing
  // would be late.
  await vi.waitFor(() => expect(asked()).toContain('GET my-stickers'))
  setAuthSession({ accessToken: 'other', userId: 'other' })
  late.release(json({ stickers: [sticker('private')] }))
  await loading
  expect(store.userStandaloneStickers.value).toEqual([])
})

test.each([
  [409, { code: 'wechat_sticker_pack_limit_reached', message: 'no' }, '最多创建 20 个表情包'],
  [400, { message: ' 名称太长 ', error: 'x' }, '名称太长'],
  [400, { message: ' ', error: 'too_long' }, 'too_long'],
  [502, '', '请求失败 (502)'],
  [503, 'busy', 'busy'],
])('a refusal with %s %j says %s', async (status, body, text) => {
  // A string goes out as it stands, which covers an empty body and one that is not JSON.
  server['POST my-sticker-packs'] = () =>
    new Response(typeof body === 'string' ? body : JSON.stringify(body), { status })
  await expect(store.createUserStickerPack({ title: '新', stickers: [] })).rejects.toThrow(text)
  expect(store.userPacks.value).toEqual([])
})

test('a deleted sticker leaves every own pack at once', async () => {
  await store.loadStickerPacks()
  // A 204 may not carry a body, so `Response` needs null here.
  server['DELETE my-stickers/a'] = () => new Response(null, { status: 204 })
  // With the reload held back, the changes checked below can only come from the store's own edit.
  const late = held()
  server['GET my-sticker-packs'] = late.answer
  const deleting = store.deleteUserSticker('a')
  await vi.waitFor(() => expect(store.userPacks.value[0]?.coverStickerId).toBeNull())
  expect(store.userPacks.value[0]?.items.map(({ stickerId }) => stickerId)).toEqual(['b'])
  await vi.waitFor(() => expect(asked().at(-1)).toBe('GET my-sticker-packs'))
  // The reload after the deletion fails, and the deletion must succeed all the same.
  late.release(json({}, 500))
  await deleting
})

test('a switch that is refused goes back alone', async () => {
  await store.loadStickerPacks()
  const late = held()
  server['PATCH sticker-packs/bun/enabled'] = late.answer
  server['POST my-sticker-packs'] = () => json({ pack: pack('new', ['c']) })
  const switching = store.setStickerPackEnabled(' bun ', false)
  // Checked without an await: the switch shows before the server has answered.
  expect(titles()[0]).toBe('bun official false')
  await store.createUserStickerPack({ title: '新', stickers: [] })
  late.release(json({}, 500))
  await expect(switching).rejects.toThrow()
  // Only the switch of `bun` goes back. The pack made in the meantime stays, which putting back
  // the whole old list would have undone.
  expect(titles()).toEqual(['bun official true', 'new user true', 'mine user true'])
  await expect(store.setStickerPackEnabled(' ', true)).rejects.toThrow('sticker_pack_not_found')
})

test('a sticker moves to the front of a pack that only the server knows yet', async () => {
  let sent = ''
  // Nothing has been loaded, so the store must fetch `mine` with its stickers `a` and `b` before
  // it can send the new order.
  server['PUT my-sticker-packs/mine'] = () => {
    sent = String(requests.mock.lastCall?.[1]?.body)
    return json({ pack: pack('mine', ['b', 'a']) })
  }
  await store.movePackStickerToFront('mine', 'b')
  expect(JSON.parse(sent)).toEqual({ title: 'mine', stickers: [{ stickerId: 'b' }, { stickerId: 'a' }] })
  expect(store.userPacks.value[0]?.items[0]?.stickerId).toBe('b')
})

test('blocked words are found before anything is sent', async () => {
  const input = { title: '约炮', stickers: [] }
  await expect(store.createUserStickerPack(input)).rejects.toThrow('内容包含敏感词，请修改后再保存')
  // Only the writes to the own lists are checked; other requests are not ruled out.
  expect(asked().filter((route) => route.startsWith('POST my-'))).toEqual([])
})

test('pictures are loaded ahead twelve at a time, each once', async () => {
  const urls: string[] = []
  // Stands in for the browser's `Image` and notes each address instead of loading it.
  vi.stubGlobal(
    'Image',
    class {
      set src(url: string) {
        urls.push(url)
      }
    },
  )
  const ids = Array.from({ length: 20 }, (_, at) => `s${at}`)
  server['GET sticker-packs'] = () => json({ items: [pack('long', ids)] })
  await store.loadStickerPacks()
  // Of 20 pictures the first call takes 12, the second the remaining 8, the third none.
  for (const expected of [12, 20, 20]) {
    store.prefetchStickerTab('long')
    expect(urls).toHaveLength(expected)
  }
})
