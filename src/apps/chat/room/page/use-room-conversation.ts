/*
 * Gathers what the chat page knows of one conversation as separate computed refs over the wechat
 * store and the user's mask. The conversation id comes first; summary, roster, peer, send
 * contexts, characters and messages are all derived from it. `oldPlaceId` decides whether messages
 * and paging come from the place on which the chat was opened or from the newest ones. The
 * writable refs `oldPlaceId`, `temps` and `quoteTarget` are shared through the returned object, so
 * whoever holds the room can change them for all its users.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { resolveFxAssetUrl } from '@/core/fx/fx-assets'
import { useChagang } from '@/core/root/use-chagang'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { isDmConversationHistoryOnly } from '../../data/history-only-conversations'
import type { ChatMessage } from '../../data/rules/chat-message'
import { isDirectConversationId, isGroupConversationId } from '../../data/rules/conversation-ids'
import { conversationTitle } from '../../data/rules/conversation-texts'
import { directPeerOf } from '../../data/rules/direct-peer'
import type { GroupSendContext } from '../../data/rules/send-context'
import type { TempBubble } from '../../data/rules/temp-bubble'
import { roomCharacterDirectory } from '../blocks/room-characters'
import type { QuoteTarget, RoomConversation } from '../contracts'

export interface ChatRoomProps {
  /** The open conversation when there is none. */
  conversationLocalId?: string
  /** To open the chat on one of its messages. */
  anchorMessageId?: string
  /** Where the chat was opened from; only for diagnostics. */
  entrySource?: string | object
  /**
   * Handed to the entry watchdog as its entry id when the room's health checks start.
   */
  entryHealthId?: string
  /** The key of this page among the chat app's open pages. */
  stackEntryKey?: string
}

/**
 * One shared array: a computed that falls back to it yields the same reference each time, whereas
 * a fresh `[]` would count as a change and wake its dependents.
 */
const NO_MESSAGES: readonly ChatMessage[] = []

export type RoomFacts = ReturnType<typeof useRoomConversation>

/** What the room knows of its conversation. Each fact changes on its own, so that little is drawn anew. */
export function useRoomConversation(props: Readonly<ChatRoomProps>) {
  const wechat = useWechat()
  const mask = useEffectiveMask()
  const { acting } = useChagang()

  // A blank prop counts as no prop, hence `||` and not `??`. '' is the value for "no conversation"
  // that the other room code tests for.
  const conversationId = computed(
    () => props.conversationLocalId?.trim() || wechat.activeConversationId()?.trim() || '',
  )
  const isDirect = computed(() => isDirectConversationId(conversationId.value))
  const isGroup = computed(() => isGroupConversationId(conversationId.value))
  const summary = computed(() =>
    wechat.conversations().find(({ conversationLocalId }) => conversationLocalId === conversationId.value),
  )
  const isHistoryOnly = computed(
    () => isDmConversationHistoryOnly(conversationId.value) || summary.value?.historyOnly === true,
  )

  const friendships = computed(() => wechat.friendships())
  const roster = computed(() => (isGroup.value ? wechat.groupRosterFor(conversationId.value) : undefined))
  // Stays null outside direct chats, so everything read from it needs a fallback.
  const directPeer = computed(() => {
    if (!isDirect.value) return null
    const me = { characterId: mask.characterId.value, virtualAccountId: mask.virtualAccountId.value }
    return directPeerOf(conversationId.value, me, friendships.value)
  })
  const directContext = computed(() => directPeer.value?.context ?? null)
  // Null until the roster is there and the mask has both ids. A direct chat has no roster here, so
  // it gets null as well.
  const groupContext = computed<GroupSendContext | null>(() => {
    const [characterId, virtualAccountId] = [mask.characterId.value, mask.virtualAccountId.value]
    if (!roster.value || !characterId || !virtualAccountId) return null
    return {
      isGroup: true,
      initiatorCharacterId: characterId,
      initiatorVirtualAccountId: virtualAccountId,
      activeMaskCharacterId: characterId,
      participantCharacterIds: roster.value.items.map((member) => member.characterId),
      initiatorIsUserControlled: true,
    }
  })

  /** An effect may have dressed the user up in this chat. */
  const ownAvatar = computed(
    () =>
      resolveFxAssetUrl(wechat.state.value.selfAvatarOverrideByConv[conversationId.value]) ||
      mask.avatarUrl.value,
  )
  const characters = computed(() =>
    roomCharacterDirectory({
      roster: roster.value,
      friendships: friendships.value,
      me: {
        characterId: mask.characterId.value,
        displayName: mask.displayName.value,
        avatarUrl: ownAvatar.value,
      },
    }),
  )

  /** The page is sliding away and keeps what it shows. */
  const isLeft = computed(
    () =>
      props.stackEntryKey !== undefined &&
      !chatPageStack.value.some(({ innerKey }) => innerKey === props.stackEntryKey),
  )

  const newestMessages = computed(() => wechat.state.value.messages[conversationId.value] ?? NO_MESSAGES)
  /** The message on which the chat was opened; '' as soon as the newest ones are shown with it. */
  const oldPlaceId = ref(props.anchorMessageId?.trim() ?? '')
  // Undefined until the place around that message is held by the store.
  const oldPlace = computed(() => wechat.state.value.oldPlaces[oldPlaceId.value])
  // Clears the id once the message turns up among the newest, which switches messages and paging
  // over together. `immediate` covers a message that is already there at setup; the sync flush
  // makes the switch at once, before a render could show the old place again.
  watch(
    () => newestMessages.value.some(({ id }) => id === oldPlaceId.value),
    (isAmongNewest) => isAmongNewest && (oldPlaceId.value = ''),
    { immediate: true, flush: 'sync' },
  )
  // An old place that isn't held yet gives an empty list, not the newest messages.
  // `useRoomLoading` takes that emptiness as the sign to fetch the place.
  const shownMessages = computed(() =>
    oldPlaceId.value ? (oldPlace.value?.messages ?? NO_MESSAGES) : newestMessages.value,
  )

  // In `messages`, `shown` is the computed's own previous value. Once the page has left the stack
  // that value is returned again, so new messages don't alter a page that is sliding away. On the
  // first run it is undefined and the current list is taken.
  const room = {
    conversationId,
    isDirect,
    isGroup,
    isReadOnly: computed(() => acting.value || isHistoryOnly.value),
    oldPlaceId,
    isAtOldMessage: computed(() => oldPlaceId.value !== ''),
    messages: computed<readonly ChatMessage[]>((shown) =>
      isLeft.value && shown ? shown : shownMessages.value,
    ),
    messagePage: computed(() =>
      oldPlaceId.value ? oldPlace.value?.page : wechat.messagePageFor(conversationId.value),
    ),
    temps: shallowRef<TempBubble[]>([]),
    characters,
    directContext,
    groupContext,
    quoteTarget: shallowRef<QuoteTarget | null>(null),
  } satisfies RoomConversation

  return {
    ...room,
    isLeft,
    newestMessages,
    isActing: acting,
    isHistoryOnly,
    roster,
    /** The friend at the other end. */
    directFriend: computed(() => directPeer.value?.friend ?? null),
    peerCharacterId: computed(() =>
      isDirect.value
        ? directContext.value?.peerCharacterId || summary.value?.directPeerCharacterId || ''
        : '',
    ),
    title: computed(() => {
      // Without a summary there is no name, only a placeholder; `useUnblock` lists both
      // placeholders as nameless, so they have to be changed together.
      if (summary.value) return conversationTitle(summary.value)
      return conversationId.value ? '聊天' : 'Chat'
    }),
  }
}
