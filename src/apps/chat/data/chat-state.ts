import type { MiniAppStore } from '@/core/app-store'
import type { ChatMessage } from './rules/chat-message'
import type { ConversationSummary } from './rules/conversation-summary'
import type {
  ChatBlock,
  DeletedFriendship,
  FriendRequest,
  Friendship,
  GroupRoster,
} from './rules/friend-records'
import type { MessagePageState } from './rules/message-page-state'
import type { OldPlace } from './rules/old-place'

export const CHAT_APP_ID = 'rerazozivuriv'

/** Characters that one generation ticket shows as typing. */
export interface ChatTypingEntry {
  npcCharacterIds: string[]
  /** Epoch milliseconds. */
  expiresAt: number
}

export type ChatTyping = Readonly<Record<string, Readonly<Record<string, ChatTypingEntry>>>>

/** A picture that hangs in the chat room for a moment. */
export interface ChatHangFx {
  playId: string
  conversationLocalId: string
  assetUrl: string
  hangMs: number
}

/**
 * Everything the chat app holds. Writers replace a field by a new value; a list or map that is changed in
 * place is neither shown nor archived.
 */
export interface ChatState {
  /** Rows of the owner account, in list order. */
  conversations: readonly ConversationSummary[]
  /** The conversation open in the chat room. */
  activeConversationId: string | null
  messages: Readonly<Record<string, readonly ChatMessage[]>>
  messagePages: Readonly<Record<string, MessagePageState>>
  /** What chats show that were opened on an old message, by that message's id. */
  oldPlaces: Readonly<Record<string, OldPlace>>
  loading: boolean
  friendRequests: readonly FriendRequest[]
  friendships: readonly Friendship[]
  deletedFriendships: readonly DeletedFriendship[]
  wechatBlocks: readonly ChatBlock[]
  /** The account whose friend graph is loaded. */
  friendsContextVirtualAccountId: string | null
  friendsLoading: boolean
  /** The account that owns every conversation in this state: the persona the user acts as. */
  conversationsVirtualAccountId: string | null
  groupRosterByGroupId: Readonly<Record<string, GroupRoster>>
  /** By conversation, then by ticket; a conversation is listed only while it holds a ticket. */
  typing: ChatTyping
  hangFx: ChatHangFx | null
  /** An avatar that an effect gave the user in one conversation. */
  selfAvatarOverrideByConv: Readonly<Record<string, string>>
  /** Messages hidden on this device; every merge leaves them out. */
  suppressedMessageIds: Readonly<Record<string, true>>
}

export type ChatStore = MiniAppStore<ChatState>

export function initialChatState(): ChatState {
  return {
    conversations: [],
    activeConversationId: null,
    messages: {},
    messagePages: {},
    oldPlaces: {},
    loading: false,
    friendRequests: [],
    friendships: [],
    deletedFriendships: [],
    wechatBlocks: [],
    friendsContextVirtualAccountId: null,
    friendsLoading: false,
    conversationsVirtualAccountId: null,
    groupRosterByGroupId: {},
    typing: {},
    hangFx: null,
    selfAvatarOverrideByConv: {},
    suppressedMessageIds: {},
  }
}
