// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import { openDirectConversation } from '../chat/delivery'
import { inboxOf } from '../chat/records'
import { unreadMessagesOf } from '../chat/unread'
import { addCharacter, type CharacterRecord } from './characters'
import { createFakeBackend } from './fake-backend'
import { friendRequests } from './friend-requests'
import { assertMayWrite, friends } from './friends'

let server: ReturnType<typeof createFakeBackend>
let me: CharacterRecord
let ann: CharacterRecord

beforeEach(() => {
  // Fake timers come first, so that delays started while the people are set up already run on the
  // test's clock. The server must exist before the people do, as it provides their owner.
  vi.useFakeTimers()
  server = createFakeBackend(friends, friendRequests)
  me = person('我', 'persona')
  ann = person('安')
  // Vitest runs a function returned from here as the cleanup after each test.
  return () => {
    server.close()
    vi.useRealTimers()
  }
})

/**
 * The default owner is read at the time of the call, when the server of the current test is in
 * place.
 */
function person(displayName: string, characterType: 'npc' | 'persona' = 'npc', ownerUserId = server.userId) {
  return addCharacter(server.backend, { ownerUserId, displayName, characterType })
}

/**
 * Sends one friend signal, from the user's persona to the character unless told otherwise. The
 * extra fields are spread last, so they can add to the payload or override it.
 */
function act(wechatFriendAction: string, more: object = {}, initiator = me, peer = ann) {
  return server.signal('friend', {
    wechatFriendAction,
    initiatorVirtualAccountId: initiator.virtualAccountId,
    initiatorCharacterId: initiator.id,
    peerVirtualAccountId: peer.virtualAccountId,
    peerCharacterId: peer.id,
    ...more,
  })
}
const list = async (name: string, { virtualAccountId } = me) =>
  (await server.get(`/v1/rerazozivuriv/${name}?forVirtualAccountId=${virtualAccountId}`)).items as Record<
    string,
    unknown
  >[]
/**
 * Doesn't send a message; it throws when writing isn't allowed and otherwise returns.
 */
const write = () =>
  assertMayWrite(
    server.backend,
    openDirectConversation(server.backend, me.virtualAccountId, ann.virtualAccountId),
  )

test('a character accepts after a moment and says hello', async () => {
  await act('request', { note: '嗨' })
  expect(await list('friend-requests')).toMatchObject([
    { status: 'pending', direction: 'outgoing', note: '嗨' },
  ])
  expect(write).toThrow('wechat_not_friends')
  // The async variant also lets promises settle between timers, so whatever follows the acceptance
  // is done before the checks.
  await vi.advanceTimersByTimeAsync(3000)
  expect(await list('friendships')).toMatchObject([{ peerDisplayName: '安', peerCharacterDeleted: false }])
  expect(server.pushed('append_bubble')).toHaveLength(1)
  await expect(act('request')).rejects.toMatchObject({ code: 'wechat_already_friends' })
})

test('a new persona is asked by a friend of the first, and only that persona can answer', async () => {
  // Creating the persona is enough for the request to exist; no action is sent for it.
  const second = person('第二个我', 'persona')
  const [request] = await list('friend-requests', second)
  expect(request).toMatchObject({ direction: 'incoming', peerDisplayName: '林夏' })
  const { id: requestId, peerCharacterId } = request!
  // A cast is enough here, because the helper reads just these two fields.
  const linxia = { id: peerCharacterId, virtualAccountId: request!.peerVirtualAccountId } as CharacterRecord
  // The first persona is given as the one asked, so the request isn't found, although its id is
  // right.
  await expect(act('accept', { requestId }, linxia, me)).rejects.toMatchObject({
    code: 'friend_request_not_found',
  })
  await act('reject', { requestId, note: '改天' }, linxia, second)
  expect(await list('friend-requests', second)).toMatchObject([{ status: 'rejected', rejectNote: '改天' }])
  // An answer is final: after the rejection the same request can't be accepted.
  await expect(act('accept', { requestId }, linxia, second)).rejects.toMatchObject({
    code: 'friend_request_resolved',
  })
})

test('a deleted friend can be added again, a blocked one hears nothing', async () => {
  // Makes the two friends at once; no timer has to be advanced as it is after a request.
  await act('readd')
  const chat = openDirectConversation(server.backend, me.virtualAccountId, ann.virtualAccountId)
  // Set by hand, since the test needs unread messages and not their delivery. Deleting the friend
  // takes the count from 2 to 0.
  inboxOf(server.backend, me.virtualAccountId, chat.conversationLocalId).unread = 2
  const waiting = () => unreadMessagesOf(server.backend, server.userId)
  expect(waiting()).toBe(2)
  await act('delete')
  expect(waiting()).toBe(0)
  expect(await list('friendships')).toEqual([])
  expect(await list('deleted-friendships')).toMatchObject([{ peerCharacterId: ann.id }])
  await act('readd')
  expect(await list('deleted-friendships')).toEqual([])

  // The friendship was restored just before, so the refusal comes from the block and not from a
  // missing friendship.
  await act('block')
  expect(write).toThrow('wechat_dm_blocked')
  expect(await list('blocks')).toMatchObject([{ blockedVirtualAccountId: ann.virtualAccountId }])
  await act('unblock')
  // The bare call is the check: it would throw if the block still held.
  write()
})

test("nobody acts for, or reaches, another user's people", async () => {
  const stranger = person('别人', 'npc', 'stranger')
  // The stranger stands once as the one who acts and once as the one acted on; both are refused
  // with the same code.
  for (const sides of [
    [stranger, ann],
    [me, stranger],
  ] as const) {
    await expect(act('block', {}, ...sides)).rejects.toMatchObject({ code: 'identity_not_owned' })
  }
})
