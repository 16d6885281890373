import { pauseArchiveWrites, resumeArchiveWrites } from '../archive/archive-writer'
import type { ChatContext } from './context'
import { loadConversations } from './conversation-list'
import { loadFriendGraph } from './friend-graph'
import { cancelQueuedMessagePrewarms } from './initial-page-jobs'

/** Makes this account the owner of the chats; false when it already is. Nothing of the last one stays. */
export function activateVirtualAccount(chat: ChatContext, virtualAccountId: string | null): boolean {
  const { store } = chat
  const owner = virtualAccountId?.trim() || null
  if (owner === (store.getState().conversationsVirtualAccountId?.trim() || null)) return false
  chat.contextRevision += 1
  chat.pendingSentenceRewinds.clear()
  chat.looseEnds.clear()
  cancelQueuedMessagePrewarms(chat)
  // An emptied store is no reason to empty the archive.
  pauseArchiveWrites()
  try {
    store.update({
      conversations: [],
      loading: false,
      messages: {},
      messagePages: {},
      oldPlaces: {},
      suppressedMessageIds: {},
      activeConversationId: null,
      groupRosterByGroupId: {},
      typing: {},
      friendRequests: [],
      friendships: [],
      deletedFriendships: [],
      wechatBlocks: [],
      friendsContextVirtualAccountId: owner,
      friendsLoading: false,
      conversationsVirtualAccountId: owner,
    })
  } finally {
    resumeArchiveWrites()
  }
  return true
}

/** Everything that a persona sees first. */
export async function loadMaskScopedDataAfterSwitch(
  chat: ChatContext,
  virtualAccountId: string | null,
): Promise<void> {
  const owner = virtualAccountId?.trim()
  if (!owner) return
  activateVirtualAccount(chat, owner)
  await loadFriendGraph(chat, owner)
  await loadConversations(chat)
}
