/*
 * Reads friend requests, friendships, deleted friendships and blocks for one virtual account, and
 * asks for the id of a direct conversation. The four lists run through fetchList and differ only
 * in the last path segment and the normalizer. A list row that can't be used is dropped without an
 * error, while a missing conversation id fails the call.
 */
import {
  normalizeChatBlock,
  normalizeDeletedFriendship,
  normalizeFriendRequest,
  normalizeFriendship,
  type ChatBlock,
  type DeletedFriendship,
  type FriendRequest,
  type Friendship,
} from '../rules/friend-records'
import { CHAT_PATH, ChatApiError, callChat, listFrom, type ChatHttp } from './chat-http'

export function fetchFriendRequests(
  http: ChatHttp,
  userId: string,
  forVirtualAccountId: string,
): Promise<FriendRequest[]> {
  return fetchList(http, 'friend-requests', { userId, forVirtualAccountId }, normalizeFriendRequest)
}

export function fetchFriendships(
  http: ChatHttp,
  userId: string,
  forVirtualAccountId: string,
): Promise<Friendship[]> {
  return fetchList(http, 'friendships', { userId, forVirtualAccountId }, normalizeFriendship)
}

export function fetchDeletedFriendships(
  http: ChatHttp,
  userId: string,
  forVirtualAccountId: string,
): Promise<DeletedFriendship[]> {
  return fetchList(http, 'deleted-friendships', { userId, forVirtualAccountId }, normalizeDeletedFriendship)
}

export function fetchBlocks(
  http: ChatHttp,
  userId: string,
  forVirtualAccountId: string,
): Promise<ChatBlock[]> {
  return fetchList(http, 'blocks', { userId, forVirtualAccountId }, normalizeChatBlock)
}

async function fetchList<T>(
  http: ChatHttp,
  name: string,
  query: Record<string, string>,
  normalize: (raw: unknown) => T | null,
): Promise<T[]> {
  const { items } = await callChat(http, { path: `${CHAT_PATH}/${name}`, query }, ['message', 'error'])
  // A null from the normalizer becomes an empty array, which flatMap flattens away: three rows
  // with one unusable give a list of two.
  return listFrom(items).flatMap((item) => normalize(item) ?? [])
}

/** The server owns the id of a direct conversation. */
export async function fetchDmConversationId(
  http: ChatHttp,
  userId: string,
  myVirtualAccountId: string,
  peerVirtualAccountId: string,
): Promise<string> {
  const query = { userId, myVirtualAccountId, peerVirtualAccountId }
  const request = { path: `${CHAT_PATH}/dm-conversation-id`, query }
  const { conversationLocalId } = await callChat(http, request, ['message', 'error'])
  // An empty string counts as missing too, so a caller that gets a value can use it as an id
  // without checking again.
  if (typeof conversationLocalId === 'string' && conversationLocalId) return conversationLocalId
  throw new ChatApiError('dm_conversation_id_missing')
}
