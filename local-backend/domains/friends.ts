/*
 * Holds who is friends with whom and who has blocked whom, and answers whether one account may
 * write to another. Both are lists of records between two virtual accounts in the stored state.
 * Friendships are compared as pairs without direction, and blocks keep theirs, though either
 * direction stops both from writing. An ended friendship stays in its list with `deletedAt` set,
 * so it can be shown as deleted and taken up again by `befriend`.
 */
import { randomUUID } from 'node:crypto'
import { accountOf } from '../chat/message-routes'
import { directId, type Conversation } from '../chat/records'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, text } from '../http'
import { findByVirtualAccount, onPeopleGone, type CharacterRecord } from './characters'
import { assertIdentity } from './identities'
import { remarkFor } from './scoped-prefs'

interface FriendshipRecord {
  id: string
  aVirtualAccountId: string
  bVirtualAccountId: string
  establishedAt: string
  deletedAt?: string
}

interface BlockRecord {
  id: string
  blockerVirtualAccountId: string
  blockedVirtualAccountId: string
  createdAt: string
}

const friendshipsIn = (backend: Backend) =>
  backend.state.slice<{ all: FriendshipRecord[] }>('friendships', () => ({ all: [] }))
const blocksIn = (backend: Backend) =>
  backend.state.slice<{ all: BlockRecord[] }>('chatBlocks', () => ({ all: [] }))

/**
 * Pairs are compared by their direct id, which rests on `directId` giving the same id whichever
 * account comes first. Ended friendships are found as well; callers have to look at `deletedAt`.
 */
const findFriendship = (backend: Backend, a: string, b: string) =>
  friendshipsIn(backend).all.find(
    (each) => directId(each.aVirtualAccountId, each.bVirtualAccountId) === directId(a, b),
  )

export function areFriends(backend: Backend, a: string, b: string): boolean {
  const friendship = findFriendship(backend, a, b)
  return friendship !== undefined && !friendship.deletedAt
}

/** Also for two who once were friends: they begin anew. */
export function befriend(backend: Backend, a: CharacterRecord, b: CharacterRecord): void {
  const accounts = [a.virtualAccountId, b.virtualAccountId] as const
  if (areFriends(backend, ...accounts)) return
  const friendships = friendshipsIn(backend)
  // The ended record is taken out and a new one put at the end: it keeps the old id but has a new
  // date and no `deletedAt`, so a pair never has two records.
  const former = findFriendship(backend, ...accounts)
  friendships.all = friendships.all.filter((each) => each !== former)
  friendships.all.push({
    id: former?.id ?? randomUUID(),
    aVirtualAccountId: a.virtualAccountId,
    bVirtualAccountId: b.virtualAccountId,
    establishedAt: new Date().toISOString(),
  })
  backend.state.changed()
}

export function endFriendship(backend: Backend, a: CharacterRecord, b: CharacterRecord): void {
  const friendship = findFriendship(backend, a.virtualAccountId, b.virtualAccountId)
  if (!friendship || friendship.deletedAt)
    throw new ApiFailure(404, 'friendship_not_found', '你们已经不是好友了')
  friendship.deletedAt = new Date().toISOString()
}

export function setBlocked(
  backend: Backend,
  { virtualAccountId: blocker }: CharacterRecord,
  { virtualAccountId: blocked }: CharacterRecord,
  on: boolean,
): void {
  // Removing first means that blocking twice leaves one record. A block in the other direction is
  // another record and stays, so unblocking lifts just one's own.
  const blocks = blocksIn(backend)
  blocks.all = blocks.all.filter(
    (each) => each.blockerVirtualAccountId !== blocker || each.blockedVirtualAccountId !== blocked,
  )
  if (!on) return
  blocks.all.push({
    id: randomUUID(),
    blockerVirtualAccountId: blocker,
    blockedVirtualAccountId: blocked,
    createdAt: new Date().toISOString(),
  })
}

export function assertNotBlocked(backend: Backend, a: string, b: string): void {
  // A block by either side counts, so the one who blocked cannot write either.
  const isBlocked = blocksIn(backend).all.some(
    (each) => directId(each.blockerVirtualAccountId, each.blockedVirtualAccountId) === directId(a, b),
  )
  if (isBlocked) throw new ApiFailure(403, 'wechat_dm_blocked')
}

/** In a direct chat only friends reach each other, and nobody who was blocked. */
export function assertMayWrite(
  backend: Backend,
  { kind, memberAccounts }: Conversation,
  refusal = 'wechat_not_friends',
): void {
  const [a, b] = memberAccounts
  // Groups and conversations without two members pass unchecked.
  if (kind !== 'direct' || !a || !b) return
  // The block comes first: two who are not friends and have a block between them get
  // 'wechat_dm_blocked', not `refusal`.
  assertNotBlocked(backend, a, b)
  if (!areFriends(backend, a, b)) throw new ApiFailure(403, refusal)
}

/** Also for what was begun before a friendship ended. */
export function mayWrite(backend: Backend, conversation: Conversation): boolean {
  try {
    assertMayWrite(backend, conversation)
    return true
  } catch (error) {
    // Just a refusal becomes false; any other error goes on, so that a failure in the code is not
    // taken for a lost friendship.
    if (error instanceof ApiFailure) return false
    throw error
  }
}

/** The other side of a friendship or a request, as the account sees it. */
export function peerToWire(backend: Backend, account: string, peerAccount: string): Record<string, unknown> {
  // A peer who cannot be found still gives a full object, with null fields and marked as deleted.
  // An empty avatar also becomes null.
  const peer = findByVirtualAccount(backend, peerAccount)
  return {
    peerVirtualAccountId: peerAccount,
    peerCharacterId: peer?.id ?? null,
    peerDisplayName: peer?.displayName ?? null,
    peerCharacterType: peer?.characterType ?? null,
    peerCharacterDeleted: !peer || Boolean(peer.deletedAt),
    peerAvatarUrl: peer?.avatarUrl || null,
    wechatPeerRemark: remarkFor(backend, account, peerAccount),
  }
}

/** Who is friends with whom, and who has shut out whom. */
export const friends: CreateDomain = (backend) => {
  const exists = (account: string) => findByVirtualAccount(backend, account) !== null
  onPeopleGone(backend, () => {
    const friendships = friendshipsIn(backend)
    // Looking at one account is enough as long as both in a record belong to the same user and go
    // together.
    friendships.all = friendships.all.filter((each) => exists(each.aVirtualAccountId))
    const blocks = blocksIn(backend)
    blocks.all = blocks.all.filter((each) => exists(each.blockerVirtualAccountId))
  })

  return {
    routes(app) {
      const base = '/v1/rerazozivuriv'
      for (const [path, deleted] of [
        ['friendships', false],
        ['deleted-friendships', true],
      ] as const) {
        app.get(`${base}/${path}`, (context) => {
          const account = accountOf(backend, context)
          const items = friendshipsIn(backend).all.flatMap((each) => {
            const { aVirtualAccountId: a, bVirtualAccountId: b, deletedAt } = each
            // The account may stand on either side. An ended friendship has `deletedAt`, so it
            // passes for 'deleted-friendships' and is dropped for 'friendships'.
            if ((a !== account && b !== account) || Boolean(deletedAt) !== deleted) return []
            return { ...each, ...peerToWire(backend, account, a === account ? b : a) }
          })
          return context.json({ items })
        })
      }

      app.get(`${base}/blocks`, (context) => {
        const account = accountOf(backend, context)
        const items = blocksIn(backend).all.filter((each) =>
          [each.blockerVirtualAccountId, each.blockedVirtualAccountId].includes(account),
        )
        return context.json({ items })
      })

      app.get(`${base}/dm-conversation-id`, (context) => {
        const { myVirtualAccountId, peerVirtualAccountId } = context.req.query()
        assertIdentity(backend, context.get('session').userId, { virtualAccountId: text(myVirtualAccountId) })
        if (!text(myVirtualAccountId) || !text(peerVirtualAccountId))
          throw new ApiFailure(400, 'account_required')
        // Works out the id without opening a conversation; the identity was checked for the asking
        // side alone.
        return context.json({
          conversationLocalId: directId(text(myVirtualAccountId), text(peerVirtualAccountId)),
        })
      })
    },
  }
}
