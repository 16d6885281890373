/*
 * Checks what becomes of a message whose answer is late, fails or doesn't come: what its bubble
 * says and what the phone still keeps. Most tests start with sendAndWait, which leaves the store's
 * promise open, then settle it by hand and compare shown with kept. The bridge, the store and one
 * fallback check are replaced, while the controller and the storage of unsent messages are real.
 * Time is fake, so settled must run before the outcome of a promise is looked at.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { emitHttpFallbackOutcome } from '@/core/gateway/http-fallback'
import type { StillWaitingInfo } from '@/core/gateway/signal-types'
import { setAuthSession } from '@/platform/auth-session-state'
import { FakePhone } from '@/platform/fake-phone'
import type { HoldOptions } from '../../data/actions/sending'
import { normalizeChatMessage } from '../../data/rules/chat-message'
import { groupMessagesIntoBubbles } from '../../data/rules/group-messages'
import { readUnsentMessages, saveUnsentMessage } from '../../data/unsent-messages'
import { DIRECT, fakeWechat, openTestRoom } from './test-room'

/**
 * Mock factories run before the imports of this module, so what they share with the tests has to
 * be hoisted too. The factory below fills in the fake phone.
 */
const phone = vi.hoisted(() => ({}) as { fake: FakePhone })
vi.mock('@/platform/bridge', async () => {
  const { FakePhone } = await import('@/platform/fake-phone')
  phone.fake = new FakePhone()
  return phone.fake.bridge
})
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => fakeWechat }))
const { isOnHttp } = vi.hoisted(() => ({ isOnHttp: { value: false } }))
// Only the pending check is replaced. emitHttpFallbackOutcome stays real, so an outcome emitted by
// a test reaches the listeners of the code under test.
vi.mock('@/core/gateway/http-fallback', async (original) => ({
  ...(await original<object>()),
  isHttpFallbackPending: () => isOnHttp.value,
}))

/**
 * Moves the fake clock by 500 ms and lets waiting promises run in between.
 */
const settled = () => vi.advanceTimersByTimeAsync(500)
/**
 * Reads for user "u" whoever is signed in, which lets a test look at the storage after the account
 * has changed.
 */
const kept = () => readUnsentMessages('u', DIRECT).map(({ body }) => body)

beforeEach(() => {
  vi.useFakeTimers()
  // Also empties the recorded calls, on which stillWaiting relies: it takes the first call as the
  // one of its own test.
  vi.clearAllMocks()
  // A new Response for each call, since a body can be read only once.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({}))
  localStorage.clear()
  phone.fake.become('android')
  isOnHttp.value = false
  setAuthSession({ userId: 'u', accessToken: 'key' })
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => vi.useRealTimers()
})

/** A text whose answer the test gives, or the gateway's word that there is none yet. */
async function sendAndWait(body = '在吗') {
  let answer = () => {}
  let fail = (_error: Error) => {}
  // Holds for one call only. A retry in the same test gets the default answer, which is ok at
  // once.
  fakeWechat.sendTextMessage.mockImplementationOnce(
    () =>
      new Promise((resolve, reject) => {
        answer = () => resolve({ ok: true })
        fail = reject
      }),
  )
  const chat = openTestRoom()
  chat.write(body)
  await settled()
  return {
    chat,
    // Wrapped, because answer is assigned again when the store is called; passing the variable
    // itself would fix whichever function it held at that moment.
    answer: () => answer(),
    fail: (message: string) => fail(new Error(message)),
    stillWaiting(): void {
      // The fifth argument of sendTextMessage, after conversation, body, context and tempId,
      // carries the callbacks for a held message.
      const options = fakeWechat.sendTextMessage.mock.calls[0]?.[4] as HoldOptions
      const info: Partial<StillWaitingInfo> = { wsState: 'reconnecting', frameSent: false }
      options.onStillWaiting?.(info as StillWaitingInfo)
    },
  }
}

test('a late answer turns a message that was not delivered back into one that is', async () => {
  const { chat, answer, stillWaiting } = await sendAndWait()
  stillWaiting()
  expect([chat.shown(), kept()]).toEqual([[['在吗', '还没送到']], ['在吗']])
  answer()
  await settled()
  expect([chat.shown(), kept()]).toEqual([[['在吗', 'pending']], []])
  // A notice that comes after the answer must not turn the delivered message back into a failed
  // one.
  stillWaiting()
  expect(chat.shown()).toEqual([['在吗', 'pending']])
})

test('nothing is said while the message goes another way, and then only if that fails too', async () => {
  const { chat, stillWaiting } = await sendAndWait()
  isOnHttp.value = true
  stillWaiting()
  expect(chat.shown()).toEqual([['在吗', 'pending']])
  isOnHttp.value = false
  const { tempId: clientEventId } = chat.room.temps.value[0]!
  // The outcome finds its bubble by the client event id, which is the bubble's tempId.
  emitHttpFallbackOutcome({ clientEventId, outcome: 'failed' })
  expect(chat.shown()).toEqual([['在吗', '还没送到']])
})

// A lost connection leaves the text on the phone for another try. A refusal by the server removes
// it, as the same text would be refused again.
test.each([
  ['ws_connection_closed', '还没送到', ['在吗']],
  ['wechat_peer_not_friend', '无法发送：对方不是你的聊天好友', []],
])('after %s', async (message, text, left) => {
  const { chat, fail } = await sendAndWait()
  fail(message)
  await settled()
  expect([chat.shown(), kept()]).toEqual([[['在吗', text]], left])
})

test('what was on its way when the chat was left is found there again, unless it arrived', async () => {
  const { chat } = await sendAndWait()
  const { tempId } = chat.room.temps.value[0]!
  // Left while the first promise is still open, so the new room can know of the message only from
  // storage.
  chat.leave()
  const again = openTestRoom()
  expect(again.shown()).toEqual([['在吗', '还没送到']])
  again.onRetry(tempId)
  expect(again.shown()).toEqual([['在吗', 'pending']])
  // The stored message carries the tempId as clientMessageId, and by that the kept copy is
  // recognised and dropped.
  again.room.messages.value = [normalizeChatMessage({ id: 'm', clientMessageId: tempId })]
  await settled()
  expect(kept()).toEqual([])
})

test('what another tab sends is left to that tab, though it has arrived', async () => {
  const room = openTestRoom().room
  const message = { userId: 'u', messageKind: 'text', createdAt: '', conversationLocalId: DIRECT } as const
  // Written straight to storage after the room was opened, so this room has never tracked it and
  // must not clear it.
  saveUnsentMessage({ ...message, clientEventId: '1', body: '在吗', isFresh: true })
  room.messages.value = [normalizeChatMessage({ id: 'm', clientMessageId: '1' })]
  await settled()
  expect(kept()).toEqual(['在吗'])
})

test('another user of the phone sees nothing of it', async () => {
  const { chat, stillWaiting } = await sendAndWait()
  stillWaiting()
  setAuthSession({ userId: 'other', accessToken: 'key' })
  await settled()
  // Both rooms are empty for the other user, while the text is still kept under the first one.
  expect([chat.shown(), openTestRoom().shown(), kept()]).toEqual([[], [], ['在吗']])
})

test('the phone keeps of each message what sending again needs', () => {
  const message = { userId: 'u', messageKind: 'sticker', createdAt: '', conversationLocalId: DIRECT } as const
  // Of these, the mentions and the ids that are blank or no string are dropped, which leaves only
  // "a".
  const metadata = { stickerId: 's', mentions: [{}], mentionedCharacterIds: ['a', ' ', 3] }
  saveUnsentMessage({ ...message, clientEventId: '1', body: '1', metadata })
  expect(readUnsentMessages('u', DIRECT)[0]?.metadata).toEqual({
    stickerId: 's',
    mentionedCharacterIds: ['a'],
  })
  // Broken JSON reads as nothing kept instead of throwing.
  localStorage.setItem('corvane.wechat.unsent.v1:u', '{"broken"')
  expect(kept()).toEqual([])
})

test('whatever was written is kept from its first moment, on any phone', async () => {
  phone.fake.become('ios')
  const { chat, answer } = await sendAndWait()
  // Looked at before any answer, so the copy must have been written when the sending began,
  // together with the context it needs.
  expect(readUnsentMessages('u', DIRECT)).toMatchObject([
    { body: '在吗', isFresh: true, virtualAccountId: 'me', context: { peerVirtualAccountId: 'ann' } },
  ])
  answer()
  await settled()
  expect([chat.shown(), kept()]).toEqual([[['在吗', 'pending']], []])
})

test('a deleted message leaves no bubble of its own behind', async () => {
  const { chat, answer } = await sendAndWait()
  answer()
  await settled()
  const { tempId } = chat.room.temps.value[0]!
  chat.room.messages.value = [normalizeChatMessage({ id: 'm', clientMessageId: tempId })]
  await settled()
  // The stored message has taken the bubble's place by now. Removing it must not bring the
  // temporary bubble back into the list.
  chat.room.messages.value = []
  await settled()
  expect(groupMessagesIntoBubbles([], chat.room.temps.value, new Set(), new Map(), 'c-me', String)).toEqual(
    [],
  )
})
