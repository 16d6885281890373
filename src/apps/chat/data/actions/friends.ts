/*
 * Sends the user's friend actions as signals and then reloads the lists they affect. Each action
 * builds its fields with `fromMe` or `answerTo`, goes through `submit`, and returns the
 * acknowledgement once the reload has settled. An error from `submit` reaches the caller and skips
 * the reload, whereas a failed reload is swallowed, because the action has already been taken.
 * Opening a direct chat sends no signal: it asks for the conversation's id and loads its content.
 */
import type { SignalAck } from '@/core/gateway/signal-types'
import { CHAT_APP_ID } from '../chat-state'
import { cutText } from '../rules/cut-text'
import type { DmParticipants } from '../rules/dm-participants'
import type { FriendRequest } from '../rules/friend-records'
import type { ChatContext } from './context'
import { loadConversations } from './conversation-list'
import { loadFriendGraph, loadFriendRequests } from './friend-graph'
import { loadMessages } from './message-loading'

const NOTE_LENGTH = 50

type FriendAction = 'request' | 'accept' | 'reject' | 'delete' | 'readd' | 'block' | 'unblock'

export async function sendFriendRequest(
  chat: ChatContext,
  { note, ...pair }: DmParticipants & { note?: string | null },
): Promise<SignalAck> {
  const ack = await submit(chat, 'request', { ...fromMe(pair), ...noteField(note) })
  // Nothing but the requests is reloaded, since asking doesn't make a friendship yet.
  await Promise.allSettled([loadFriendRequests(chat, pair.myVirtualAccountId)])
  return ack
}

export async function acceptFriendRequest(
  chat: ChatContext,
  request: FriendRequest,
  myCharacterId: string,
): Promise<SignalAck> {
  // Checked before anything is sent: the user's own requests and those already answered are turned
  // down here.
  if (!isOpen(request)) throw new Error('friend_accept_invalid_item')
  const ack = await submit(chat, 'accept', answerTo(request, myCharacterId))
  await reloadAll(chat, request.toVirtualAccountId)
  return ack
}

export async function rejectFriendRequest(
  chat: ChatContext,
  request: FriendRequest,
  myCharacterId: string,
  note?: string | null,
): Promise<SignalAck> {
  if (!isOpen(request)) throw new Error('friend_reject_invalid_item')
  const ack = await submit(chat, 'reject', { ...answerTo(request, myCharacterId), ...noteField(note) })
  // The account is the one the request was addressed to, which is the user's side of an incoming
  // request.
  await Promise.allSettled([loadFriendRequests(chat, request.toVirtualAccountId)])
  return ack
}

export function deleteFriendship(
  chat: ChatContext,
  { friendshipId, ...pair }: DmParticipants & { friendshipId: string },
): Promise<SignalAck> {
  // The friendship's id goes along with the pair, which the other changes send alone.
  return changeFriend(chat, 'delete', pair, { friendshipId })
}

export function readdDeletedFriendship(chat: ChatContext, pair: DmParticipants): Promise<SignalAck> {
  return changeFriend(chat, 'readd', pair)
}

export function blockUser(chat: ChatContext, pair: DmParticipants): Promise<SignalAck> {
  return changeFriend(chat, 'block', pair)
}

export function unblockUser(chat: ChatContext, pair: DmParticipants): Promise<SignalAck> {
  return changeFriend(chat, 'unblock', pair)
}

/** The id of the direct chat, which the server gives. */
export function resolveDirectChatWithFriend(
  { api, signal }: ChatContext,
  myVirtualAccountId: string,
  peerVirtualAccountId: string,
): Promise<string> {
  return api.fetchDmConversationId(signal.userId, myVirtualAccountId, peerVirtualAccountId)
}

/** The same with everything loaded that the chat room shows. */
export async function openDirectChatWithFriend(
  chat: ChatContext,
  myVirtualAccountId: string,
  peerVirtualAccountId: string,
): Promise<string> {
  const conversation = await resolveDirectChatWithFriend(chat, myVirtualAccountId, peerVirtualAccountId)
  // Unlike the reloads after a change, a failure here reaches the caller, who then gets no
  // conversation id. The messages come first, so the list isn't loaded when they fail.
  await loadMessages(chat, conversation)
  await loadConversations(chat)
  return conversation
}

/**
 * The common path of the changes to an existing or former friend: the user is the initiator, and
 * afterwards both the graph and the conversations are read again.
 */
async function changeFriend(
  chat: ChatContext,
  action: FriendAction,
  pair: DmParticipants,
  fields: object = {},
): Promise<SignalAck> {
  const ack = await submit(chat, action, { ...fromMe(pair), ...fields })
  await reloadAll(chat, pair.myVirtualAccountId)
  return ack
}

/**
 * The friend actions share one signal type and differ by `wechatFriendAction`. Only 'request' is
 * submitted with `once` set to true.
 */
function submit({ signal }: ChatContext, action: FriendAction, fields: object): Promise<SignalAck> {
  const payload = { wechatFriendAction: action, ...fields }
  const once = action === 'request'
  return signal.submit(CHAT_APP_ID, `${CHAT_APP_ID}.friend`, payload, undefined, { once })
}

/** The change stands, whether or not the lists can be read now. */
async function reloadAll(chat: ChatContext, virtualAccountId: string): Promise<void> {
  // Settled one after the other, so that a failed graph doesn't keep the conversations from being
  // loaded.
  await Promise.allSettled([loadFriendGraph(chat, virtualAccountId)])
  await Promise.allSettled([loadConversations(chat)])
}

function fromMe(pair: DmParticipants): object {
  return {
    initiatorVirtualAccountId: pair.myVirtualAccountId,
    initiatorCharacterId: pair.myCharacterId,
    peerVirtualAccountId: pair.peerVirtualAccountId,
    peerCharacterId: pair.peerCharacterId,
    activeMaskCharacterId: pair.myCharacterId,
    initiatorIsUserControlled: true,
  }
}

/** An answer names the one who asked as its initiator. */
function answerTo(request: FriendRequest, myCharacterId: string): object {
  // The sides are swapped compared with `fromMe`. When 'ann-va' has asked 'va', 'ann-va' stays the
  // initiator and 'va' is the peer, though it is the user of 'va' who answers; hence the mask is
  // the user's character and the initiator isn't user-controlled.
  return {
    requestId: request.id,
    initiatorVirtualAccountId: request.fromVirtualAccountId,
    initiatorCharacterId: request.peerCharacterId,
    peerVirtualAccountId: request.toVirtualAccountId,
    peerCharacterId: myCharacterId,
    activeMaskCharacterId: myCharacterId,
    initiatorIsUserControlled: false,
  }
}

function isOpen({ direction, status }: FriendRequest): boolean {
  return direction === 'incoming' && status === 'pending'
}

function noteField(note: string | null | undefined): { note?: string } {
  // Trimmed before the cut, so spaces at the ends don't use up the length. A missing or blank note
  // leaves the field out altogether instead of sending an empty text.
  const text = cutText(note?.trim() ?? '', NOTE_LENGTH)
  return text ? { note: text } : {}
}
