/*
 * Runs the library's public functions against a stubbed fetch, so queue, storage and requests are
 * exercised together. Each test sets `answer` to decide what the server replies, then checks the
 * requests in `sent` and the library a screen would read. Helpers build entries and whole library
 * answers. Storage and the module's own maps are not reset between tests, which is why each test
 * gets a user of its own.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setAuthSession } from '@/platform/auth-session'
import { readPendingWriterCustomOps, storeLibrary } from './custom-ops'
import { diffProfileCustoms } from './profile-customs'
import {
  addWriterCustom,
  deleteWriterCustom,
  flushWriterCustomOps,
  pullWriterCustomLibrary,
  readWriterCustomLibrary,
  updateWriterCustom,
} from './writer-customs'

const entry = (text: string, id = text) => ({ id, text })
const library = (given: object) => ({ occupation: [], hobbies: [], personality: [], ...given })
const texts = () => readWriterCustomLibrary(user).occupation.map(({ text }) => text)

let user = ''
let users = 0
/** What the server does with a request; its requests, as "POST id". */
let answer: (method: string, id: string) => Response | Promise<Response>
const sent: string[] = []
/**
 * Each successful answer carries the whole library, empty unless the test says otherwise; it
 * replaces the stored copy.
 */
const ok = (occupation: object[] = []) => Response.json({ library: library({ occupation }) })

beforeEach(() => {
  // A new id each time keeps the queue and revisions of earlier tests out of this one.
  user = `user ${(users += 1)}`
  setAuthSession({ accessToken: 'token', userId: user })
  sent.length = 0
  answer = () => ok()
  vi.stubGlobal('fetch', async (url: string, { method = 'GET', body }: RequestInit) => {
    // An add has its id in the body, while update and delete have it in the path; a GET has
    // neither and is logged as plain "GET".
    const id =
      body && method === 'POST' ? JSON.parse(String(body)).id : (url.split('writer-customs/')[1] ?? '')
    sent.push(`${method} ${id}`.trim())
    return answer(method, id)
  })
})
afterEach(() => {
  setAuthSession(null)
  vi.unstubAllGlobals()
})

test('offline, changes show at once and wait; the next one takes them along, the obsolete ones not', async () => {
  // Rejects as fetch does without a network, so each drain stops at its first op and leaves the
  // queue as it is.
  answer = () => Promise.reject(new TypeError('offline'))
  expect(await addWriterCustom(user, 'occupation', 'a', ' 律师 ')).toBe(false)
  expect(await addWriterCustom(user, 'occupation', 'b', '船长')).toBe(false)
  expect(await addWriterCustom(user, 'personality', 'c', '慢热')).toBe(false)
  await updateWriterCustom(user, 'c', '很慢热')
  await updateWriterCustom(user, 'c', '非常慢热')
  expect(await deleteWriterCustom(user, 'b')).toBe(false)
  expect(texts()).toEqual(['律师'])
  expect(readWriterCustomLibrary(user).personality).toEqual([entry('非常慢热', 'c')])

  sent.length = 0
  answer = (method) => (method === 'DELETE' ? new Response('', { status: 404 }) : ok([entry('律师', 'a')]))
  expect(await flushWriterCustomOps(user)).toBe(true)
  // Six changes shrink to four: the add of b falls to its delete, and the first update of c to the
  // second. The delete still goes out, and its 404 counts as done.
  expect(sent).toEqual(['POST a', 'POST c', 'PATCH c', 'DELETE b'])
  expect(readPendingWriterCustomOps(user)).toEqual([])
})

test('what the server refuses holds nothing else up, and is offered again', async () => {
  answer = (_method, id) => (id === 'a' ? new Response('', { status: 409 }) : ok())
  expect(await addWriterCustom(user, 'occupation', 'a', '律师')).toBe(false)
  expect(await addWriterCustom(user, 'occupation', 'b', '船长')).toBe(true)
  // The first call sends a and is refused. The second starts a new drain, which offers a once more
  // and then goes on to b.
  expect(sent).toEqual(['POST a', 'POST a', 'POST b'])
  // The server's answer to b was an empty library, so only the change that is still queued shows.
  expect(texts()).toEqual(['律师'])
})

test('an entry deleted while it is being added is deleted on the server too', async () => {
  // Holds the reply to the POST back until the test calls it, leaving time for a delete in
  // between.
  let arrive = (_answer: Response): void => undefined
  answer = (method) => (method === 'POST' ? new Promise((resolve) => (arrive = resolve)) : ok())
  const adding = addWriterCustom(user, 'occupation', 'a', '律师')
  // The delete has to come after the add was sent; any earlier, and compacting would drop the add
  // before it reached the server.
  await vi.waitFor(() => expect(sent).toEqual(['POST a']))
  const deleting = deleteWriterCustom(user, 'a')
  arrive(ok([entry('律师', 'a')]))
  expect(await Promise.all([adding, deleting])).toEqual([true, true])
  // The add had already left the queue when its answer came. The delete follows it once, although
  // both the caller and the settling of the add ask for it.
  expect(sent).toEqual(['POST a', 'DELETE a'])
  expect(texts()).toEqual([])
})

test('an older answer never replaces a newer library', async () => {
  let arrive = (_answer: Response): void => undefined
  answer = (method) =>
    method === 'GET' ? new Promise((resolve) => (arrive = resolve)) : ok([entry('律师', 'a')])
  // The pull starts first but is answered last, after the add has stored a newer library.
  const pulling = pullWriterCustomLibrary(user)
  await addWriterCustom(user, 'occupation', 'a', '律师')
  arrive(ok())
  // The pull still reports success, although its empty answer was not stored.
  expect(await pulling).toBe(true)
  expect(texts()).toEqual(['律师'])
})

test('one user’s changes never go out under another’s name', async () => {
  // The drain compares the signed-in user with the owner of the queue before each request, so the
  // change stays local.
  setAuthSession({ accessToken: 'other token', userId: 'somebody else' })
  expect(await addWriterCustom(user, 'occupation', 'a', '律师')).toBe(false)
  expect(sent).toEqual([])
  expect(texts()).toEqual(['律师'])
})

test('a full list makes room for the newest', () => {
  const many = Array.from({ length: 25 }, (_, at) => entry(`${at}`))
  // The repeated text "24" and the entry with a separator in it are refused; of the 25 others the
  // last 20 stay, "5" to "24".
  storeLibrary(user, library({ occupation: [...many, entry('24', 'x'), entry('a、b')] }))
  expect(texts()).toHaveLength(20)
  // This request never ends, so what shows is the queued change alone. It is stored before the
  // first await, which lets the next line read it without waiting.
  answer = () => new Promise(() => undefined)
  void addWriterCustom(user, 'occupation', 'new', '律师')
  // The new entry pushes out "5", so the list starts at "6".
  expect([texts()[0], texts().at(-1)]).toEqual(['6', '律师'])
})

test('a finished character leaves what nobody had offered it', () => {
  const uuid = '7f9c24e5-1a2b-4c3d-8e4f-5a6b7c8d9e0f'
  // The known personality entry already uses the UUID that the second draft brings along.
  const known = library({ personality: [entry('安静', uuid)], hobbies: [entry('看海')] })
  let ids = 0
  const ops = diffProfileCustoms(
    known,
    {
      occupationText: '医生、律师、律师',
      occupationPresets: ['医生'],
      hobbies: ['看海', ' 拆收音机 ', 'a、b', 'x'.repeat(101)],
      hobbyPresets: [],
      personalityText: '话很少',
      personalityIsPreset: false,
      drafts: [entry('爱笑', 'draft-1'), entry('话很少', uuid)],
    },
    () => `new ${(ids += 1)}`,
  )
  // Left out are the preset 医生, the repeated 律师, the known 看海, the hobby with a separator and the
  // one of 101 characters. 话很少 appears as draft and as profile text but is added once, under a new
  // id because its own is taken.
  expect(ops).toEqual([
    { type: 'add', id: 'new 1', kind: 'occupation', text: '律师' },
    { type: 'add', id: 'new 2', kind: 'hobby', text: '拆收音机' },
    { type: 'add', id: 'new 3', kind: 'personality', text: '爱笑' },
    { type: 'add', id: 'new 4', kind: 'personality', text: '话很少' },
  ])
})
