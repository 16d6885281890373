/*
 * Checks what the chat api sends and how it reads the answers, with the global `fetch` replaced by
 * a mock. `answers` sets the response for the requests that follow, and `sent` takes the last
 * request apart. The api is built once, before the mock is in place, so it has to look `fetch` up
 * at the time of a call.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createChatApi } from './chat-api'

const send = vi.fn<typeof fetch>()
/**
 * The slash at the end is there on purpose: the addresses expected below have a single one before
 * `v1`.
 */
const api = createChatApi('https://api.test/', () => 'token')

beforeEach(() => {
  // Forgets earlier calls as well as the answer, which the check for no request at all relies on.
  send.mockReset()
  vi.stubGlobal('fetch', send)
})

function answers(body: unknown, status = 200, statusText = 'OK') {
  const text = typeof body === 'string' ? body : JSON.stringify(body)
  // Makes a new response each time, because a body can be read just once and some tests send
  // several requests for one answer.
  send.mockImplementation(async () => new Response(text, { status, statusText }))
}
/** What the last request asked for. */
function sent() {
  const [url, { method, headers, body } = {}] = send.mock.lastCall ?? []
  return { url: String(url), method, headers, body: body && JSON.parse(String(body)) }
}

test('a page names its conversation; a cursor that is incomplete ends the paging', async () => {
  // The cursor lacks its `messageOrder`, so the page must report no older messages although the
  // server says there are some. The two items that aren't objects are dropped.
  answers({
    items: [{ id: 'm' }, null, 'x'],
    pageInfo: { hasMoreOlder: true, oldestCursor: { createdAt: 't' } },
  })
  // An empty `beforeCreatedAt` must stay out of the address, while `historyOnly` goes in as 1.
  const page = await api.fetchMessagePage('u', 'dm:a:b', 'va', { beforeCreatedAt: '', historyOnly: true })
  expect(sent().url).toBe(
    'https://api.test/v1/rerazozivuriv/messages?userId=u&conversationLocalId=dm%3Aa%3Ab&forVirtualAccountId=va&historyOnly=1',
  )
  expect(page.items).toMatchObject([{ id: 'm', conversationLocalId: 'dm:a:b' }])
  expect(page.pageInfo).toEqual({ hasMoreOlder: false, oldestCursor: null })

  // A complete cursor is kept, with its numeric order turned into text.
  answers({ pageInfo: { hasMoreOlder: true, oldestCursor: { createdAt: 't', messageOrder: 7 } } })
  expect((await api.fetchMessagePage('u', 'c', 'va')).pageInfo.oldestCursor).toEqual({
    createdAt: 't',
    messageOrder: '7',
  })
})

test('a deleted group reads as empty and a missing message as null, other answers of 404 fail', async () => {
  // The status is the same in all three cases here; the error code and the kind of call decide
  // between an empty result and a failure.
  answers({ error: 'group_not_found_or_deleted' }, 404)
  expect((await api.fetchMessagePage('u', 'c', 'va')).items).toEqual([])
  answers({ error: 'wechat_conversation_not_found', message: '会话不存在' }, 404)
  await expect(api.fetchMessagePage('u', 'c', 'va')).rejects.toThrow('wechat_conversation_not_found')
  answers('<html>', 404)
  expect(await api.fetchMessageOne('u', 'va', { messageId: 'm' })).toBeNull()
})

test('each call reads the error fields in its own order', async () => {
  // With both fields filled, the list, browsing and the resend report `error`, while the search
  // and the new group report `message`.
  answers({ error: 'code', message: '文字' }, 400)
  await expect(api.fetchConversations('u', 'va')).rejects.toThrow('code')
  await expect(api.browseMessages('u', 'c', 'va', { bucket: 'image' })).rejects.toThrow('code')
  await expect(api.searchMessages('u', 'c', 'va', { q: 'x' })).rejects.toThrow('文字')
  await expect(api.createGroup('u', 'va', 'n', [])).rejects.toThrow('文字')
  await expect(api.resendNpcImage('m', 'va')).rejects.toMatchObject({ message: 'code', code: 'code' })
  // Neither body nor status text says anything, so the call's own code is what remains.
  answers('', 503, '')
  await expect(api.generateVoiceTts('m', 'va')).rejects.toMatchObject({ code: 'wechat_voice_tts_failed' })
  // A body that isn't JSON gives way to the status text.
  answers('oops', 502, 'Bad Gateway')
  await expect(api.fetchFriendships('u', 'va')).rejects.toThrow('Bad Gateway')
})

test('a read without a last seen message has no body', async () => {
  // The negative count is raised to 0. The blank message id counts as none, and the account is
  // trimmed before it goes into the address.
  answers({ ok: true, unreadCount: -2, inboxRevision: '12' })
  const read = await api.markConversationNotificationsRead('u', 'dm:a:b', ' va ', ' ')
  expect(read).toEqual({ unreadCount: 0, inboxRevision: '12' })
  expect(sent()).toMatchObject({ method: 'POST', body: undefined })
  expect(sent().headers).not.toHaveProperty('Content-Type')
  expect(sent().url).toContain('/conversations/dm%3Aa%3Ab/read?userId=u&forVirtualAccountId=va')
  // This answer lacks both `ok` and a revision and is refused, but the request did go out, so its
  // body can still be checked.
  answers({ unreadCount: 3 })
  await expect(api.markConversationNotificationsRead('u', 'c', 'va', 'm')).rejects.toThrow(
    'mark_conversation_read_unexpected_response',
  )
  expect(sent().body).toEqual({ seenThroughMessageId: 'm' })
})

// The first two differ in the digits of their fraction and in the type of their order; neither
// form passes, and neither does an array or a bare string.
test.each([
  [{ createdAt: '2026-05-01T10:00:00.123Z', messageOrder: '7' }],
  [{ createdAt: '2026-05-01T10:00:00.123456Z', messageOrder: 7 }],
  [[]],
  ['x'],
])('the browse cursor %o is refused', async (nextCursor) => {
  answers({ items: [], nextCursor })
  await expect(api.browseMessages('u', 'c', 'va', { bucket: 'date' })).rejects.toThrow(
    'invalid_browse_cursor',
  )
})

test('what a search or a calendar leaves out is filled in or dropped', async () => {
  // An empty answer gets a limit of 30 and the offset that was asked for.
  answers({})
  expect(await api.searchMessages('u', 'c', 'va', { q: 'x', offset: 60 })).toEqual({
    items: [],
    limit: 30,
    offset: 60,
    nextOffset: null,
  })
  // The second day lacks its leading zeros and the third is a number, so just the first is kept.
  answers({ days: ['2026-05-01', '2026-5-1', 20260501] })
  const window = { from: 'a', to: 'b', utcOffsetMinutes: 480 }
  expect(await api.browseMessageDays('u', 'c', 'va', window)).toEqual({ days: ['2026-05-01'] })
})

test('a resend answers with the message, or with what was written into it', async () => {
  // This item is no whole message, but the flag together with its metadata makes it acceptable.
  // The flag itself isn't passed on.
  answers({ item: { id: 'm', conversationLocalId: 'c', npcImageWritePersisted: true, metadata: { a: 1 } } })
  expect(await api.resendNpcImage('m', 'va', true, 'consent')).toEqual({
    id: 'm',
    conversationLocalId: 'c',
    metadata: { a: 1 },
  })
  expect(sent().body).toEqual({ confirmed: true, confirmCode: 'consent' })
  // The flag alone isn't enough when the conversation and the metadata are absent.
  answers({ item: { id: 'm', npcImageWritePersisted: true } })
  await expect(api.resendNpcImage('m', 'va')).rejects.toThrow('npc_image_resend_missing_message')
})

test('without a token some calls are not even made', async () => {
  // Without the second argument the token getter answers null.
  const signedOut = createChatApi('https://api.test')
  await expect(signedOut.generateVoiceTts('m', 'va')).rejects.toThrow('unauthorized')
  await expect(signedOut.resendNpcImage('m', 'va')).rejects.toThrow('unauthorized')
  await expect(signedOut.requestChineseCompanion('m', 'va')).rejects.toThrow('unauthorized')
  expect(send).not.toHaveBeenCalled()
  // Reading the blocks is still tried when signed out, just without any header.
  answers({ items: [] })
  await signedOut.fetchBlocks('u', 'va')
  expect(sent().headers).toEqual({})
})

test('answers of another shape than agreed are errors', async () => {
  answers({ ok: false, blockReason: 'tired' })
  await expect(api.fetchVoiceCallEntryPrecheck('ann')).rejects.toThrow('voice_call_entry_precheck_invalid')
  // A text of spaces counts as missing.
  answers({ entryBilling: { title: 't', message: 'm', confirmText: ' ' } })
  await expect(api.fetchVoiceCallClientTips()).rejects.toThrow('voice_call_client_tips_invalid')
  // An unknown status is read as `pending`, and a blank translation as none.
  answers({ status: 'queued', zhTranslation: ' ' })
  expect(await api.requestChineseCompanion('m', 'va')).toEqual({ status: 'pending', zhTranslation: null })
  answers({ prefs: ['x'] })
  expect(await api.fetchScopedPrefs('u', 'va', 'conversation', 'c')).toEqual({})
})
