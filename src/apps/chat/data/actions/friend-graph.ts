/*
 * Loads friend requests, friendships and blocks into the store for the account that owns the
 * conversation list, and tells from there whether a direct chat can be opened. The loaders share
 * `load`, which checks the owner, marks the account as the friends context, fetches, and stores
 * the answer only while that context still holds. Waiting for a friend is polling: reload the
 * graph, read the friendships from the store, pause, repeat until the deadline.
 */
import type { ChatState } from '../chat-state'
import type { ChatBlock } from '../rules/friend-records'
import type { ChatContext } from './context'

/**
 * Values below `least` are raised to it, so a timeout of 1000 becomes 5000. Only the pause between
 * polls has an upper limit.
 */
const WAIT_MS = { default: 90_000, least: 5000 }
const POLL_MS = { default: 1000, least: 200, most: 10_000 }

/** The loaders do nothing for an account that isn't the owner. */
export function loadFriendRequests(chat: ChatContext, virtualAccountId: string): Promise<void> {
  return load(chat, virtualAccountId, async (account) => ({
    friendRequests: await chat.api.fetchFriendRequests(chat.signal.userId, account),
  }))
}

export function loadFriendships(chat: ChatContext, virtualAccountId: string): Promise<void> {
  return load(chat, virtualAccountId, async (account) => ({
    friendships: await chat.api.fetchFriendships(chat.signal.userId, account),
  }))
}

export function loadFriendGraph(chat: ChatContext, virtualAccountId: string): Promise<void> {
  const { api, signal } = chat
  return load(chat, virtualAccountId, async (account) => {
    // One failed request fails the whole load: none of the four lists is replaced, and the store
    // keeps what it had.
    const [friendRequests, friendships, deletedFriendships, wechatBlocks] = await Promise.all([
      api.fetchFriendRequests(signal.userId, account),
      api.fetchFriendships(signal.userId, account),
      api.fetchDeletedFriendships(signal.userId, account),
      api.fetchBlocks(signal.userId, account),
    ])
    return { friendRequests, friendships, deletedFriendships, wechatBlocks }
  })
}

/** The accounts that this one has blocked; only the owner's go into the store. */
export async function blockListForVirtualAccount(
  chat: ChatContext,
  virtualAccountId: string,
): Promise<readonly ChatBlock[]> {
  const account = virtualAccountId.trim()
  if (!account) return []
  // `load` would return without fetching for such an account, and the store's blocks would then be
  // those of the owner.
  if (!isOwner(chat, account)) return chat.api.fetchBlocks(chat.signal.userId, account)
  await loadFriendGraph(chat, account)
  return chat.store.getState().wechatBlocks
}

/** Whether a direct chat with this account can be opened. */
export function friendshipReadyForDm({ store }: ChatContext, peerVirtualAccountId: string): boolean {
  const account = peerVirtualAccountId.trim()
  return store
    .getState()
    .friendships.some(
      (friend) =>
        friend.peerVirtualAccountId === account &&
        Boolean(friend.peerCharacterId?.trim()) &&
        !friend.peerCharacterDeleted,
    )
}

/** Resolves once the other side has accepted. */
export async function waitForActiveFriendship(
  chat: ChatContext,
  {
    myVirtualAccountId,
    peerVirtualAccountId,
    timeoutMs = WAIT_MS.default,
    pollIntervalMs = POLL_MS.default,
  }: {
    myVirtualAccountId: string
    peerVirtualAccountId: string
    timeoutMs?: number
    pollIntervalMs?: number
  },
): Promise<void> {
  const [mine, peer] = [myVirtualAccountId.trim(), peerVirtualAccountId.trim()]
  if (!mine || !peer) throw new Error('waitForActiveFriendship: invalid virtual account id')
  const deadline = Date.now() + Math.max(WAIT_MS.least, timeoutMs)
  const pause = Math.min(POLL_MS.most, Math.max(POLL_MS.least, pollIntervalMs))
  for (;;) {
    // The graph is read before the clock, so even the last round gets a fresh look before the
    // timeout is thrown. A load that fails ends the wait with its own error.
    await loadFriendGraph(chat, mine)
    if (friendshipReadyForDm(chat, peer)) return
    if (Date.now() >= deadline) {
      throw Object.assign(new Error('等待超时：对方尚未通过好友申请，请到「好友请求」中查看。'), {
        code: 'friend_request_accept_timeout',
      })
    }
    await new Promise((resolve) => setTimeout(resolve, pause))
  }
}

/**
 * A blank account is never the owner, not even while the store has a blank owner itself.
 */
function isOwner({ store }: ChatContext, account: string): boolean {
  return account !== '' && account === store.getState().conversationsVirtualAccountId?.trim()
}

async function load(
  chat: ChatContext,
  virtualAccountId: string,
  fetchLists: (account: string) => Promise<Partial<ChatState>>,
): Promise<void> {
  const { store, contextRevision } = chat
  const account = virtualAccountId.trim()
  if (!isOwner(chat, account)) return
  // Asked again after the fetch: the revision catches a change of the chat's context, the account
  // a later load for somebody else.
  const isCurrent = () =>
    chat.contextRevision === contextRevision && store.getState().friendsContextVirtualAccountId === account
  // The account has to be set before the fetch, because `isCurrent` compares with it afterwards.
  store.update({ friendsLoading: true, friendsContextVirtualAccountId: account })
  try {
    const lists = await fetchLists(account)
    if (isCurrent()) store.update({ ...lists, friendsLoading: false })
  } catch (error) {
    // An outdated failure leaves the loading flag to the newer load, but its caller still gets the
    // error.
    if (isCurrent()) store.update({ friendsLoading: false })
    throw error
  }
}
