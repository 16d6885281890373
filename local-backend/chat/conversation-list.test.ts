// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import { createChatApi } from '@/apps/chat/data/chat-api'
import { signUp, startLocalServer } from '../test-server'

/**
 * The token is read at each request, so the one that `beforeEach` assigns later is used.
 */
const api = createChatApi('http://local', () => token)
const FOREIGN = '楼下的面包店终于又开门了'
let token: string
let userId: string
let account: string

/** A user with a first persona, whose friends have written already; time passes as the test says. */
beforeEach(async () => {
  // Only the timeouts are faked; dates and promises run as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const local = startLocalServer({ instant: false })
  // The client's requests go straight to the local server's handler, so client and server are
  // tested together without a network.
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => local.fetch(new Request(url, init)))
  const person = await signUp(local)
  ;({ token, userId } = person)
  account = await person.addPersona()
  return () => void vi.useRealTimers()
})

/**
 * Fetches the list anew on each call, so every use sees the current preview, count and revision.
 */
async function rowOf(name: string) {
  const rows = await api.fetchConversations(userId, account)
  const row = rows.find((each) => each.directPeerDisplayName === name)
  if (!row) throw new Error(`no chat with ${name}`)
  return row
}

test('a foreign message enters the list with its display text, and is translated on request', async () => {
  // The chat exists from the start, but its first message waits on a timer, hence the empty
  // preview.
  expect((await rowOf('Mia')).lastPreview).toBe('')
  await vi.advanceTimersByTimeAsync(1000)
  const { conversationLocalId, lastPreview } = await rowOf('Mia')
  expect(lastPreview).toContain('bakery')

  const [message] = (await api.fetchMessagePage(userId, conversationLocalId, account)).items
  // The same request both starts the translation and asks after it: first it is pending, and two
  // seconds later it returns the text.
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
  // Reading up to the first message leaves the second unread, so the count goes from 2 to 1 and
  // the revision rises by one. The revision travels as a string, hence the conversion.
  const read = await api.markConversationNotificationsRead(userId, id, account, first)
  expect(read).toEqual({ unreadCount: 1, inboxRevision: String(Number(inboxRevision) + 1) })
  await api.softDeleteMessages(userId, account, [String(second)])
  // With the unread second message removed, nothing is left to count and the preview falls back to
  // the first.
  expect(await rowOf('林夏')).toMatchObject({ unreadCount: 0, lastPreview: '你来啦' })
})
