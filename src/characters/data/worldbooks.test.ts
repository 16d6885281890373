/*
 * Runs the worldbook composables against a fetch mock that keeps one world and its entries in
 * memory. Each test may name one request to be refused, then checks the stored entries, the log of
 * requests or the error that comes out. The cases centre on the world's description being kept as
 * an entry too, and on what remains when one step of a save fails.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setAuthSession } from '@/platform/auth-session'
import { useWorldbookEntries } from './worldbook-entries'
import { useWorldbooks } from './worldbooks'

interface Entry {
  id: string
  title: string
  content: string
}

/** One world with its entries, and the requests that come for them. */
let world: { id: string; name: string; description: string }
let entries: Entry[]
/**
 * Method and path of the request to answer with status 500, written as in the log.
 */
let refused: string
let log: string[]

beforeEach(() => {
  setAuthSession({ accessToken: 'token', userId: 'anna' })
  world = { id: 'w', name: '海边', description: '一座小城' }
  entries = [{ id: 'e', title: '海边', content: '一座小城' }]
  refused = ''
  log = []
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    // The query is dropped, so a refusal or a log line names the path alone.
    const path = new URL(String(url)).pathname
    const method = init?.method ?? 'GET'
    const body = JSON.parse(String(init?.body ?? '{}')) as Partial<Entry>
    log.push(`${method} ${path}`)
    // After the log and before any change: a refused request is recorded but leaves the entries as
    // they were.
    if (`${method} ${path}` === refused) return Response.json({ message: '不行' }, { status: 500 })
    // One answer serves for a single world and for the list. A PATCH of the world changes nothing
    // here, so its stored description stays 一座小城 throughout a test.
    if (!path.startsWith('/v1/worldbook/entries')) return Response.json({ ...world, items: [world] })
    if (method === 'POST') entries.push({ id: `e${entries.length}`, title: '', content: '', ...body })
    if (method === 'PATCH') Object.assign(entries.find(({ id }) => path.endsWith(id)) ?? {}, body)
    return Response.json({ items: entries })
  })
})

const { createWorldbook, updateWorldbook, deleteWorldbook } = useWorldbooks()

test('a description follows its world as the first entry', async () => {
  await updateWorldbook('w', '山里', '一座寺')
  expect(entries).toMatchObject([{ title: '山里', content: '一座寺' }])
})

test('an entry that the user has rewritten stays theirs', async () => {
  entries = [{ id: 'e', title: '规则', content: '夜里不点灯' }]
  // The description equals the stored one and the first entry differs from it, so nothing is
  // written. The second update brings a new description, which is added as an entry of its own.
  await updateWorldbook('w', '山里', '一座小城')
  expect(entries).toMatchObject([{ title: '规则', content: '夜里不点灯' }])
  await updateWorldbook('w', '山里', '一座寺')
  expect(entries).toMatchObject([{ content: '夜里不点灯' }, { title: '山里', content: '一座寺' }])
})

test('a save that failed halfway leaves no double when it is repeated', async () => {
  // The entry is written before the world is patched, so the first try has already changed it. On
  // the repeat its content equals the new description, and it is patched again instead of added.
  refused = 'PATCH /v1/worldbooks/w'
  await expect(updateWorldbook('w', '山里', '一座寺')).rejects.toThrow('不行')
  refused = ''
  await updateWorldbook('w', '山里', '一座寺')
  expect(entries).toHaveLength(1)
})

test('a world without its description is taken back', async () => {
  refused = 'POST /v1/worldbook/entries'
  await expect(createWorldbook('海边', '一座小城')).rejects.toThrow('不行')
  // The order matters: the world is deleted only after its entry was refused, and the error shown
  // is that of the entry.
  expect(log).toEqual(['POST /v1/worldbooks', 'POST /v1/worldbook/entries', 'DELETE /v1/worldbooks/w'])
  await expect(createWorldbook('海边', 'a'.repeat(2001))).rejects.toThrow('内容请在 2000 字以内。')
  refused = 'DELETE /v1/worldbooks/w'
  expect(await deleteWorldbook('w')).toBe(false)
})

test('an entry that was written counts as saved, whether or not the list comes back', async () => {
  const { createEntry, errorMsg, saving } = useWorldbookEntries()
  refused = 'GET /v1/worldbook/entries'
  await createEntry('w', '规则', '夜里不点灯')
  // entries is the mock's own list here: one from the setup and one just written, although the
  // reload was refused.
  expect([errorMsg.value, saving.value, entries.length]).toEqual(['', false, 2])
  refused = 'POST /v1/worldbook/entries'
  await expect(createEntry('w', '规则', '夜里不点灯')).rejects.toThrow('不行')
  expect(errorMsg.value).toBe('不行')
})
