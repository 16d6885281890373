// @vitest-environment node
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { createChatApi } from '@/apps/chat/data/chat-api'
import { createLocalBackend, type LocalBackend } from '../server'

const api = createChatApi('http://local', () => token)
const FOREIGN = '楼下的面包店终于又开门了'
let local: LocalBackend
let token: string
let userId: string
let account: string

async function call<T>(route: string, body?: object): Promise<T> {
  const [method, url] = route.split(' ') as [string, string]
  const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' }
  const init = { method, headers, body: body && JSON.stringify(body) }
  return (await (await local.fetch(new Request(`http://local${url}`, init))).json()) as T
}

/** A user with a first persona, whose friends have written already; time passes as the test says. */
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const stateDir = fs.mkdtempSync(path.join(os.tmpdir(), 'list-'))
  local = createLocalBackend({ stateDir, instant: false })
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => local.fetch(new Request(url, init)))
  const admitted = await call<{ accessToken: string; user: { id: string } }>('POST /v1/auth/register', {
    username: 'xiaoman',
    password: 'warm paper 1',
    deviceId: 'device',
  })
  token = admitted.accessToken
  userId = admitted.user.id
  const { items } = await call<{ items: { id: string }[] }>('GET /v1/worldbooks')
  const persona = await call<{ virtualAccountId: string }>('POST /v1/character-editor/characters', {
    characterType: 'persona',
    displayName: '小满',
    worldbookId: items[0]?.id,
    structuredProfile: { gender: '女', age: '24' },
  })
  account = persona.virtualAccountId
  return () => {
    local.close()
    vi.useRealTimers()
    fs.rmSync(stateDir, { recursive: true })
  }
})

async function rowOf(name: string) {
  const rows = await api.fetchConversations(userId, account)
  const row = rows.find((each) => each.directPeerDisplayName === name)
  if (!row) throw new Error(`no chat with ${name}`)
  return row
}

test('a foreign message enters the list with its display text, and is translated on request', async () => {
  expect((await rowOf('Mia')).lastPreview).toBe('')
  await vi.advanceTimersByTimeAsync(1000)
  const { conversationLocalId, lastPreview } = await rowOf('Mia')
  expect(lastPreview).toContain('bakery')

  const [message] = (await api.fetchMessagePage(userId, conversationLocalId, account)).items
  const ask = () => api.requestChineseCompanion(String(message?.id), account)
  expect((await ask()).status).toBe('pending')
  await vi.advanceTimersByTimeAsync(2000)
  expect(await ask()).toMatchObject({ status: 'ready', zhTranslation: expect.stringContaining(FOREIGN) })
  const translated = await api.fetchMessageOne(userId, account, {
    messageId: message?.id,
    conversationLocalId,
  })
  expect(translated).toMatchObject({ zhTranslationStatus: 'succeeded' })
})

test('reads and removals count again what is left, each with a new revision', async () => {
  const { conversationLocalId: id, inboxRevision, unreadCount } = await rowOf('林夏')
  expect(unreadCount).toBe(2)
  const [first, second] = (await api.fetchMessagePage(userId, id, account)).items.map((item) => item.id)
  const read = await api.markConversationNotificationsRead(userId, id, account, first)
  expect(read).toEqual({ unreadCount: 1, inboxRevision: String(Number(inboxRevision) + 1) })
  await api.softDeleteMessages(userId, account, [String(second)])
  expect(await rowOf('林夏')).toMatchObject({ unreadCount: 0, lastPreview: '你来啦' })
})
