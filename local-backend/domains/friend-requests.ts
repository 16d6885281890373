/*
 * Keeps the friend requests between characters of one user and carries out what the user does
 * about friends. A signal is first matched to an action, then its two sides are looked up and
 * ordered as the one who acts and the other, and then the action changes requests, friendships,
 * blocks or conversations. A request starts as pending and is resolved by an answer, by a newer
 * request in the same direction, or by a timer when a character was asked. Those timers are set
 * again when a user connects.
 */
import { randomUUID } from 'node:crypto'
import { dataChanged } from '../chat/data-changed'
import { openDirectConversation, pushSnapshot } from '../chat/delivery'
import { sayLine } from '../chat/language-gate'
import { accountOf } from '../chat/message-routes'
import { inboxOf, messagesIn } from '../chat/records'
import type { Backend, CreateDomain, SignalInput } from '../context'
import { announceSummary } from '../engagement/summary'
import { ApiFailure, text } from '../http'
import { writeReply } from '../writer'
import {
  charactersOf,
  findByVirtualAccount,
  onNewPersona,
  onPeopleGone,
  type CharacterRecord,
} from './characters'
import { areFriends, assertNotBlocked, befriend, endFriendship, peerToWire, setBlocked } from './friends'
import { assertIdentity } from './identities'

/**
 * `resolvedAt` is null as long as `status` is 'pending'; both change together in `resolve`.
 * Resolved requests stay in the list and are still sent to the client.
 */
interface RequestRecord {
  id: string
  fromVirtualAccountId: string
  toVirtualAccountId: string
  status: 'pending' | 'accepted' | 'rejected' | 'superseded'
  note: string | null
  rejectNote: string | null
  createdAt: string
  resolvedAt: string | null
}

interface Parties {
  me: CharacterRecord
  peer: CharacterRecord
}

/** How long a character looks at a request before accepting it. */
const CONSIDERS_MS = 3000
const NOTE_LENGTH = 50

/**
 * Take `all` anew from the slice each time: it is replaced by a new array when people go, so a
 * kept reference would go stale.
 */
const requestsIn = (backend: Backend) =>
  backend.state.slice<{ all: RequestRecord[] }>('friendRequests', () => ({ all: [] }))

/** What the user does about friends, by the signal's action. */
const ACTIONS: Record<string, (backend: Backend, parties: Parties, input: SignalInput) => void> = {
  request(backend, { me, peer }, { payload }) {
    ask(backend, me, peer, text(payload.note))
  },
  accept(backend, parties, { payload }) {
    accept(backend, openRequest(backend, parties, payload.requestId))
  },
  reject(backend, parties, { userId, payload }) {
    // Looked up first, since it throws for a request that is gone, foreign or already answered,
    // and nothing may change then.
    const request = openRequest(backend, parties, payload.requestId)
    request.rejectNote = text(payload.note).slice(0, NOTE_LENGTH) || null
    resolve(request, 'rejected')
    dataChanged(backend, userId, 'friend_request')
  },
  delete(backend, { me, peer }, { userId }) {
    endFriendship(backend, me, peer)
    showConversation(backend, me, peer, false)
    dataChanged(backend, userId, 'friendships', 'conversations')
  },
  readd(backend, { me, peer }, { userId }) {
    // No new request is needed here: unless one has blocked the other, the friendship holds at
    // once and the hidden conversation returns.
    assertNotBlocked(backend, me.virtualAccountId, peer.virtualAccountId)
    befriend(backend, me, peer)
    showConversation(backend, me, peer, true)
    dataChanged(backend, userId, 'friendships', 'conversations')
  },
  block(backend, { me, peer }, { userId }) {
    setBlocked(backend, me, peer, true)
    dataChanged(backend, userId, 'blocks')
  },
  unblock(backend, { me, peer }, { userId }) {
    setBlocked(backend, me, peer, false)
    dataChanged(backend, userId, 'blocks')
  },
}

function partiesOf(backend: Backend, { userId, payload }: SignalInput): Parties {
  const side = (role: 'initiator' | 'peer') => {
    const virtualAccountId = text(payload[`${role}VirtualAccountId`])
    // Users know only their own characters, so both sides belong to them.
    assertIdentity(backend, userId, { virtualAccountId, characterId: text(payload[`${role}CharacterId`]) })
    const person = findByVirtualAccount(backend, virtualAccountId)
    if (!person) throw new ApiFailure(400, 'account_required')
    return person
  }
  const [initiator, peer] = [side('initiator'), side('peer')]
  // Compares the records themselves, so it relies on the lookup giving the same object for the
  // same account.
  if (initiator === peer) throw new ApiFailure(400, 'wechat_friend_self', '不能添加自己')
  // An answer names the one who asked as its initiator.
  const isAnswer = ['accept', 'reject'].includes(text(payload.wechatFriendAction))
  // If A asked B and B accepts, the signal has A as initiator; swapping makes B `me`, which is
  // what `openRequest` compares with the receiver. For other actions the initiator is the one who
  // acts.
  return isAnswer ? { me: peer, peer: initiator } : { me: initiator, peer }
}

function ask(backend: Backend, from: CharacterRecord, to: CharacterRecord, note: string): void {
  const fromVirtualAccountId = from.virtualAccountId
  const toVirtualAccountId = to.virtualAccountId
  assertNotBlocked(backend, fromVirtualAccountId, toVirtualAccountId)
  if (areFriends(backend, fromVirtualAccountId, toVirtualAccountId)) {
    throw new ApiFailure(409, 'wechat_already_friends', '你们已经是好友了')
  }
  // Asking again replaces the open request, so one direction has at most one pending. A request
  // the other way is left as it is.
  for (const earlier of requestsIn(backend).all) {
    const isSame =
      earlier.fromVirtualAccountId === fromVirtualAccountId &&
      earlier.toVirtualAccountId === toVirtualAccountId
    if (isSame && earlier.status === 'pending') resolve(earlier, 'superseded')
  }
  const request: RequestRecord = {
    id: randomUUID(),
    fromVirtualAccountId,
    toVirtualAccountId,
    status: 'pending',
    note: note.slice(0, NOTE_LENGTH) || null,
    rejectNote: null,
    createdAt: new Date().toISOString(),
    resolvedAt: null,
  }
  requestsIn(backend).all.push(request)
  dataChanged(backend, from.ownerUserId, 'friend_request')
  consider(backend, request)
}

/** A character accepts by itself; a persona's requests wait for the user. */
function consider(backend: Backend, request: RequestRecord): void {
  const asked = findByVirtualAccount(backend, request.toVirtualAccountId)
  if (asked?.characterType !== 'npc') return
  backend.later(CONSIDERS_MS, () => {
    // Checked again after the wait: within those three seconds the request may have been answered
    // or superseded, or the character deleted. It also means that a second timer for the same
    // request does nothing.
    if (request.status === 'pending' && !asked.deletedAt) accept(backend, request)
  })
}

function accept(backend: Backend, request: RequestRecord): void {
  const sides = [request.fromVirtualAccountId, request.toVirtualAccountId] as const
  const [from, to] = sides.map((account) => findByVirtualAccount(backend, account))
  // Thrown before anything is changed, so the request stays pending if one side cannot be found.
  if (!from || !to) throw new ApiFailure(404, 'friend_request_not_found')
  resolve(request, 'accepted')
  befriend(backend, from, to)
  const conversation = openDirectConversation(backend, ...sides)
  // The first character of the two greets, the asker before the one asked; between two personas
  // nobody does. What was already said in the conversation goes to the writer, and without a line
  // from it nothing is said.
  const character = [from, to].find(({ characterType }) => characterType === 'npc')
  const answered = messagesIn(backend, conversation.conversationLocalId).map(({ body }) => body)
  const [greeting] = character ? writeReply(character, { said: ['你好'], answered }) : []
  if (character && greeting) sayLine(backend, conversation, character, greeting)
  dataChanged(backend, from.ownerUserId, 'friend_request', 'friendships', 'conversations')
}

function resolve(request: RequestRecord, status: RequestRecord['status']): void {
  request.status = status
  request.resolvedAt = new Date().toISOString()
}

function openRequest(backend: Backend, { me, peer }: Parties, id: unknown): RequestRecord {
  const request = requestsIn(backend).all.find((each) => each.id === text(id))
  const isMeant =
    request?.toVirtualAccountId === me.virtualAccountId &&
    request.fromVirtualAccountId === peer.virtualAccountId
  if (!request || !isMeant) throw new ApiFailure(404, 'friend_request_not_found')
  if (request.status !== 'pending') throw new ApiFailure(409, 'friend_request_resolved', '这条申请已处理')
  return request
}

function showConversation(
  backend: Backend,
  me: CharacterRecord,
  peer: CharacterRecord,
  shown: boolean,
): void {
  const conversation = openDirectConversation(backend, me.virtualAccountId, peer.virtualAccountId)
  // Only the inbox of `me` is hidden or shown; the other side keeps its own setting.
  const inbox = inboxOf(backend, me.virtualAccountId, conversation.conversationLocalId)
  inbox.hidden = !shown
  inbox.revision += 1
  pushSnapshot(backend, me.virtualAccountId, conversation)
  announceSummary(backend, me.ownerUserId)
}

/** How people become friends and part again. */
export const friendRequests: CreateDomain = (backend) => {
  onNewPersona(backend, (persona, first) => {
    if (first) return
    // Later personas get a request from this character, if the user has it. As the one asked is a
    // persona, no timer accepts it.
    const linxia = charactersOf(backend, persona.ownerUserId).find(({ manner }) => manner === 'linxia')
    if (linxia) ask(backend, linxia, persona, `我是${linxia.displayName}，可以认识一下吗`)
  })
  onPeopleGone(backend, () => {
    const requests = requestsIn(backend)
    requests.all = requests.all.filter((each) => findByVirtualAccount(backend, each.fromVirtualAccountId))
  })

  return {
    routes(app) {
      app.get('/v1/rerazozivuriv/friend-requests', (context) => {
        const account = accountOf(backend, context)
        // Requests are appended as they are made, so reversing the list puts the newest first.
        const items = requestsIn(backend)
          .all.filter((each) => [each.fromVirtualAccountId, each.toVirtualAccountId].includes(account))
          .map((each) => {
            const isIncoming = each.toVirtualAccountId === account
            const peerAccount = isIncoming ? each.fromVirtualAccountId : each.toVirtualAccountId
            return {
              ...each,
              ...peerToWire(backend, account, peerAccount),
              direction: isIncoming ? 'incoming' : 'outgoing',
            }
          })
          .reverse()
        return context.json({ items })
      })
    },
    signals: {
      'rerazozivuriv.friend': (input) => {
        const action = text(input.payload.wechatFriendAction)
        // Own keys only: a name such as 'constructor' would otherwise find something inherited
        // from Object and be taken for an action.
        const run = Object.hasOwn(ACTIONS, action) && ACTIONS[action]
        if (!run) throw new ApiFailure(400, 'unknown_friend_action')
        run(backend, partiesOf(backend, input), input)
        return {}
      },
    },
    /** Requests over which a character was thinking when the server stopped. */
    connected(userId) {
      // The wait starts over from its full length. Requests to personas are passed over again in
      // `consider`, and those resolved are skipped here.
      const own = new Set(charactersOf(backend, userId).map(({ virtualAccountId }) => virtualAccountId))
      for (const request of requestsIn(backend).all) {
        if (request.status === 'pending' && own.has(request.fromVirtualAccountId)) consider(backend, request)
      }
    },
  }
}
