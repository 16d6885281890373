/*
 * Checks the rules for requests, profiles, block lists and former friends on small handmade
 * records. One peer runs through them, and the tests vary the friendships, blocks and statuses put
 * beside it. The records hold only some fields and are cast to the full types.
 */
import { expect, test } from 'vitest'
import type { ChatBlock, DeletedFriendship, FriendRequest, Friendship } from '../../data/rules/friend-records'
import { blockRows, deletedAgo, deletedFriends } from '@/ui/friends/block-list'
import { buildFriendProfile } from './friend-profile'
import { listedRequests } from '@/ui/friends/friend-requests'

const PEER = { peerVirtualAccountId: 'peer-account', peerCharacterId: 'peer', peerDisplayName: '林夏' }
const friend = { ...PEER, wechatPeerRemark: '夏夏' } as Friendship
/**
 * Given fields are spread last, so they replace the defaults of an incoming, pending request.
 */
const request = (given: Partial<FriendRequest> = {}) =>
  ({ ...PEER, direction: 'incoming', status: 'pending', ...given }) as FriendRequest
const block = (blocker: string, blocked: string) =>
  ({ id: blocker, blockerVirtualAccountId: blocker, blockedVirtualAccountId: blocked }) as ChatBlock
const myBlock = block('me', 'peer-account')

test('requests stay listed until they have led to a friendship', () => {
  const all = [
    request(),
    request({ status: 'accepted' }),
    request({ status: 'rejected' }),
    request({ direction: 'outgoing' }),
  ]
  // Four requests go in, and the outgoing one is missing from both results. Once the peer is a
  // friend the answered ones go as well, while the pending one stays.
  const statuses = (friends: Friendship[]) => listedRequests(all, friends).map(({ status }) => status)
  expect(statuses([])).toEqual(['pending', 'accepted', 'rejected'])
  expect(statuses([friend])).toEqual(['pending'])
})

// The cases run from the strongest rule to the weakest: the first has a friendship and blocks both
// ways, and my block wins. In the third the peer has blocked somebody else, which must not count
// as a block against me.
test.each<[string, Partial<FriendRequest>, Friendship[], ChatBlock[]]>([
  ['你已拉黑对方', {}, [friend], [myBlock, block('peer-account', 'me')]],
  ['对方已拉黑你', {}, [friend], [block('peer-account', 'me')]],
  ['好友', {}, [friend], [block('peer-account', 'somebody')]],
  ['对方申请加你为好友', {}, [], []],
  ['等待对方验证', { direction: 'outgoing' }, [], []],
  ['已添加', { status: 'accepted' }, [], []],
  ['已拒绝', { status: 'rejected' }, [], []],
  ['申请已失效', { status: 'superseded' }, [], []],
])('a profile says %s', (subtitle, given, friendships, wechatBlocks) => {
  const view = buildFriendProfile(request(given), 'me', { friendships, wechatBlocks })
  // The remark comes with the friendship; without one, the name in the request is shown.
  expect([view.subtitle, view.displayName]).toEqual([subtitle, friendships.length ? '夏夏' : '林夏'])
})

test('whom I blocked can be unblocked, also after the friendship has ended', () => {
  const graph = { wechatBlocks: [myBlock], friendships: [friend], deletedFriendships: [] }
  const former = friend as DeletedFriendship
  expect(blockRows('blocked', 'me', graph)).toMatchObject([
    { name: '夏夏', subtitle: '', peerCharacterId: 'peer' },
  ])
  // The only block here is my own, so it must not turn up in the opposite list.
  expect(blockRows('blockedBy', 'me', graph)).toEqual([])
  // A deleted friendship still supplies the remark and the character, and only the subtitle tells
  // the difference.
  expect(
    blockRows('blocked', 'me', { ...graph, friendships: [], deletedFriendships: [former] }),
  ).toMatchObject([{ name: '夏夏', subtitle: '非好友或暂无资料', peerCharacterId: 'peer' }])
})

test('only characters that are still there can become friends again', () => {
  const former = (given: Partial<DeletedFriendship>) =>
    ({ ...friend, peerCharacterType: 'npc', ...given }) as DeletedFriendship
  // The first is an npc that still exists, the second has been deleted and the third is a persona,
  // so just the first remains.
  const all = [former({}), former({ peerCharacterDeleted: true }), former({ peerCharacterType: 'persona' })]
  expect(deletedFriends(all)).toEqual([all[0]])
})

test.each([
  ['2026-03-01T00:00:00Z', '1天前删除'],
  ['2026-03-02T11:00:00Z', '今天删除'],
  ['2026-03-05T00:00:00Z', '今天删除'],
  ['', '已删除'],
])('a friendship that ended at %s: %s', (deletedAt, text) => {
  // The present is passed in, so the results don't depend on the clock. An end 36 hours ago counts
  // as one day; one an hour ago and one still ahead both read as today, and a missing time gives a
  // text without a number.
  expect(deletedAgo(deletedAt, Date.parse('2026-03-02T12:00:00Z'))).toBe(text)
})
