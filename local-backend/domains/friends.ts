import { randomUUID } from 'node:crypto'
import { accountOf } from '../chat/message-routes'
import { directId } from '../chat/records'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, text } from '../http'
import { findByVirtualAccount, type CharacterRecord } from './characters'
import { assertIdentity } from './identities'

interface FriendshipRecord {
  id: string
  aVirtualAccountId: string
  bVirtualAccountId: string
  establishedAt: string
  deletedAt?: string
}

const friendshipsIn = (backend: Backend): FriendshipRecord[] =>
  backend.state.slice<{ all: FriendshipRecord[] }>('friendships', () => ({ all: [] })).all

export function befriend(backend: Backend, a: CharacterRecord, b: CharacterRecord): void {
  friendshipsIn(backend).push({
    id: randomUUID(),
    aVirtualAccountId: a.virtualAccountId,
    bVirtualAccountId: b.virtualAccountId,
    establishedAt: new Date().toISOString(),
  })
  backend.state.changed()
}

function toWire(backend: Backend, account: string, friendship: FriendshipRecord) {
  const { aVirtualAccountId, bVirtualAccountId } = friendship
  const peer = findByVirtualAccount(
    backend,
    aVirtualAccountId === account ? bVirtualAccountId : aVirtualAccountId,
  )
  return {
    ...friendship,
    peerVirtualAccountId: peer?.virtualAccountId ?? '',
    peerCharacterId: peer?.id ?? null,
    peerDisplayName: peer?.displayName ?? null,
    peerCharacterType: peer?.characterType ?? null,
    peerCharacterDeleted: Boolean(peer?.deletedAt),
    peerAvatarUrl: peer?.avatarUrl ?? null,
  }
}

/** Who is friends with whom. */
export const friends: CreateDomain = (backend) => ({
  routes(app) {
    const base = '/v1/rerazozivuriv'
    for (const [path, deleted] of [
      ['friendships', false],
      ['deleted-friendships', true],
    ] as const) {
      app.get(`${base}/${path}`, (context) => {
        const account = accountOf(backend, context)
        const items = friendshipsIn(backend)
          .filter((each) => [each.aVirtualAccountId, each.bVirtualAccountId].includes(account))
          .filter((each) => Boolean(each.deletedAt) === deleted)
          .map((each) => toWire(backend, account, each))
        return context.json({ items })
      })
    }
    app.get(`${base}/dm-conversation-id`, (context) => {
      const { myVirtualAccountId, peerVirtualAccountId } = context.req.query()
      assertIdentity(backend, context.get('session').userId, { virtualAccountId: text(myVirtualAccountId) })
      if (!text(myVirtualAccountId) || !text(peerVirtualAccountId))
        throw new ApiFailure(400, 'account_required')
      return context.json({
        conversationLocalId: directId(text(myVirtualAccountId), text(peerVirtualAccountId)),
      })
    })
  },
})
