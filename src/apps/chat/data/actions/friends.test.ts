/*
 * Tests the friend actions and the friend graph against a fake chat, with a mocked `submit` for
 * what is sent and mocked fetches for what comes back. They cover the payload of requests and
 * answers, the dropping of late answers after a switch of persona, and the timing of the wait for
 * a friend. `beforeEach` builds a new chat, while `submit` and `fetchFriendships` are shared and
 * only have their calls cleared.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createFakeChat, pendingAnswers } from '../fake-chat'
import type { FriendRequest, Friendship } from '../rules/friend-records'
import {
  blockListForVirtualAccount,
  friendshipReadyForDm,
  loadFriendGraph,
  waitForActiveFriendship,
} from './friend-graph'
import { acceptFriendRequest, rejectFriendRequest, sendFriendRequest } from './friends'
import { activateVirtualAccount } from './owner-switch'

const friend = {
  peerVirtualAccountId: 'ann-va',
  peerCharacterId: 'ann',
  peerCharacterDeleted: false,
} as Friendship
const request = {
  id: 'r',
  direction: 'incoming',
  status: 'pending',
  fromVirtualAccountId: 'ann-va',
  toVirtualAccountId: 'va',
  peerCharacterId: 'ann',
} as FriendRequest
const pair = {
  myVirtualAccountId: 'va',
  myCharacterId: 'me',
  peerVirtualAccountId: 'ann-va',
  peerCharacterId: 'ann',
}

/**
 * Takes any arguments so that the tests can read the payload, which is the third one, at index 2
 * of a recorded call.
 */
const submit = vi.fn(async (..._signal: unknown[]) => ({ ok: true }))
const fetchFriendships = vi.fn(async () => [friend])
let chat: ReturnType<typeof createFakeChat>

beforeEach(() => {
  vi.clearAllMocks()
  const empty = async () => []
  const api = { fetchFriendRequests: empty, fetchDeletedFriendships: empty, fetchBlocks: vi.fn(empty) }
  chat = createFakeChat({ ...api, fetchFriendships })
  Object.assign(chat.signal, { submit })
})

test('a note is sent as its first 50 characters, and not at all when it is blank', async () => {
  // The leading space is trimmed before the cut, so 50 of the 60 characters remain and none is
  // lost to the space.
  await sendFriendRequest(chat, { ...pair, note: ` ${'好'.repeat(60)}` })
  await sendFriendRequest(chat, { ...pair, note: '  ' })
  const notes = submit.mock.calls.map((call) => (call[2] as { note?: string }).note)
  expect(notes).toEqual(['好'.repeat(50), undefined])
})

test('only an open request of somebody else is answered, in whose name it was asked', async () => {
  for (const item of [
    { ...request, direction: 'outgoing' as const },
    { ...request, status: 'accepted' as const },
  ]) {
    await expect(acceptFriendRequest(chat, item, 'me')).rejects.toThrow('friend_accept_invalid_item')
    await expect(rejectFriendRequest(chat, item, 'me')).rejects.toThrow('friend_reject_invalid_item')
  }
  expect(submit).not.toHaveBeenCalled()
  // The reload after the answer fails here, yet accepting must still resolve, since the server has
  // taken the answer.
  fetchFriendships.mockRejectedValueOnce(new Error('offline'))
  await acceptFriendRequest(chat, request, 'me')
  expect(submit.mock.calls[0]?.[2]).toMatchObject({
    wechatFriendAction: 'accept',
    requestId: 'r',
    initiatorVirtualAccountId: 'ann-va',
    initiatorCharacterId: 'ann',
    peerVirtualAccountId: 'va',
    peerCharacterId: 'me',
    activeMaskCharacterId: 'me',
    initiatorIsUserControlled: false,
  })
})

test('friends that arrive after a switch of persona are dropped', async () => {
  const { calls, request: fetchLater } = pendingAnswers<Friendship[]>()
  chat.api.fetchFriendships = fetchLater
  const old = loadFriendGraph(chat, 'va')
  activateVirtualAccount(chat, 'other')
  const current = loadFriendGraph(chat, 'other')
  // The first load belongs to the former persona. Its friends must not be stored, and it must not
  // switch off the loading flag that the second load still needs.
  calls[0]?.answer([friend])
  await old
  expect(chat.store.getState()).toMatchObject({ friendships: [], friendsLoading: true })
  calls[1]?.answer([friend])
  await current
  expect(chat.store.getState()).toMatchObject({ friendships: [friend], friendsLoading: false })
  // 'va' is no longer the owner, so no third fetch is made.
  await loadFriendGraph(chat, 'va')
  expect(calls).toHaveLength(2)
})

test('blocks of another account leave the store alone', async () => {
  expect(await blockListForVirtualAccount(chat, ' ')).toEqual([])
  expect(chat.api.fetchBlocks).not.toHaveBeenCalled()
  // The blocks are fetched directly, without `load`, which would have set the friends context.
  await blockListForVirtualAccount(chat, 'other')
  expect(chat.store.getState().friendsContextVirtualAccountId).toBeNull()
})

test('waiting for a friend lasts five seconds at least, and a deleted one never is ready', async () => {
  vi.useFakeTimers()
  const options = { myVirtualAccountId: 'va', peerVirtualAccountId: 'ann-va' }
  fetchFriendships.mockResolvedValue([{ ...friend, peerCharacterDeleted: true }])
  const waiting = waitForActiveFriendship(chat, { ...options, timeoutMs: 1000, pollIntervalMs: 50 })
  // Attached before the clock moves, so that the rejection already has a handler when it comes.
  const failure = expect(waiting).rejects.toMatchObject({ code: 'friend_request_accept_timeout' })
  await vi.advanceTimersByTimeAsync(4900)
  // The limits turn 1000 and 50 into 5000 and 200. Loads run at 0, 200 and so on up to 4800, which
  // makes 25; the one at 5000 meets the deadline and the wait fails.
  expect(fetchFriendships).toHaveBeenCalledTimes(25)
  await vi.advanceTimersByTimeAsync(200)
  await failure

  fetchFriendships.mockResolvedValue([friend])
  // The first load already finds the friend, so this resolves without any timer being advanced.
  await waitForActiveFriendship(chat, options)
  expect(friendshipReadyForDm(chat, ' ann-va ')).toBe(true)
  vi.useRealTimers()
})
