/*
 * Joins the chat service's actions with readers of its mirrored state. The readers look into the
 * state when they are called, so they give the present value and not the one from when useWechat
 * ran. Three actions are replaced by versions that check the written text first.
 */
import type { ChatActions } from '@/apps/chat/data/chat-actions'
import { CHAT_APP_ID, type ChatTypingEntry } from '@/apps/chat/data/chat-state'
import { assertPrefValuesSavable, assertTextsSavable } from '@/core/guard/save-guards'
import { chatService } from './chat-service'
import { core } from './instances'
import { mirrors } from './mirrors'

/** The chat app for screens: its state as it is now, and everything that can be done in it. */
export function useWechat() {
  const { actions } = chatService()
  const state = mirrors.chat
  // The actions are spread first so that the checked versions below win over those of the same
  // name.
  return {
    ...actions,
    state,
    conversations: () => state.value.conversations,
    activeConversationId: () => state.value.activeConversationId,
    // An unknown conversation gives an empty list here, while its page below is undefined.
    messagesFor: (conversationId: string) => state.value.messages[conversationId] ?? [],
    messagePageFor: (conversationId: string) => state.value.messagePages[conversationId],
    loading: () => state.value.loading,
    friendRequests: () => state.value.friendRequests,
    friendships: () => state.value.friendships,
    deletedFriendships: () => state.value.deletedFriendships,
    friendsLoading: () => state.value.friendsLoading,
    wechatBlocks: () => state.value.wechatBlocks,
    groupRosterFor: (groupId: string) => state.value.groupRosterByGroupId[groupId],
    // Requests the user sent, and incoming ones already settled, are not counted.
    pendingIncomingFriendCount: () =>
      state.value.friendRequests.filter(
        ({ direction, status }) => direction === 'incoming' && status === 'pending',
      ).length,
    typingFor: (conversationId: string) =>
      mergeTyping(Object.values(state.value.typing[conversationId] ?? {})),
    voiceCallEnvelopeBase,

    replaceMessagesForConv: actions.replaceMessagesForConversation,
    renameGroup(...args: Parameters<ChatActions['renameGroup']>) {
      // The text to check is the second argument; for the scoped prefs it is the fourth.
      assertTextsSavable(args[1])
      return actions.renameGroup(...args)
    },
    createGroup(...args: Parameters<ChatActions['createGroup']>) {
      assertTextsSavable(args[1])
      return actions.createGroup(...args)
    },
    patchScopedPrefs(...args: Parameters<ChatActions['patchScopedPrefs']>) {
      assertPrefValuesSavable(args[3])
      return actions.patchScopedPrefs(...args)
    },
  }
}

/** Who types in a conversation, however many answers are on their way. */
export function mergeTyping(entries: ChatTypingEntry[]): ChatTypingEntry | undefined {
  // Blank ids are dropped and each character is named once. Entries for a and b until 100, and for
  // b until 250, give a and b until 250.
  const npcCharacterIds = [...new Set(entries.flatMap((entry) => entry.npcCharacterIds).filter(Boolean))]
  // Without a named character nobody types, whatever the expiry says. This also keeps Math.max
  // from running on an empty list, which would give -Infinity.
  if (!npcCharacterIds.length) return undefined
  return { npcCharacterIds, expiresAt: Math.max(...entries.map((entry) => entry.expiresAt)) }
}

/** The identity fields that the native voice bridge copies into its own frames. */
function voiceCallEnvelopeBase() {
  // An envelope is built only to be taken apart: the fields that belong to a single event are
  // dropped and all others are passed on, so a field added to envelopes later goes along too.
  const {
    clientEventId: _id,
    kind: _kind,
    payload: _payload,
    emittedAt: _at,
    ...base
  } = core().signal.buildEnvelope(CHAT_APP_ID, '', {})
  return base
}
