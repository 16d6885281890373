import type { ComputedRef, Ref } from 'vue'
import type { BubbleCharacter, ChatBubbleMessage } from '../data/rules/bubble-blocks'
import type { ChatMessage } from '../data/rules/chat-message'
import type { MessagePageState } from '../data/rules/message-page-state'
import type { ChatSendContext, DirectSendContext, GroupSendContext } from '../data/rules/send-context'
import type { TempBubble } from '../data/rules/temp-bubble'

/** What every part of the chat room knows of the conversation that it shows. Made once by the page. */
export interface RoomConversation {
  /** '' while there is none. */
  conversationId: Readonly<Ref<string>>
  /** Another character's phone, or a chat whose character is gone. */
  isReadOnly: Readonly<Ref<boolean>>
  isDirect: Readonly<Ref<boolean>>
  isGroup: Readonly<Ref<boolean>>
  /** The old message around which the chat shows others; '' at the newest ones. */
  oldPlaceId: Ref<string>
  isAtOldMessage: Readonly<Ref<boolean>>
  /** As stored, in order; what is shown comes from `RoomReveal`. */
  messages: Readonly<Ref<readonly ChatMessage[]>>
  /** How far these messages have been loaded. */
  messagePage: Readonly<Ref<MessagePageState | undefined>>
  /** Sent and not yet confirmed. */
  temps: Ref<TempBubble[]>
  characters: Readonly<Ref<ReadonlyMap<string, BubbleCharacter>>>
  directContext: Readonly<Ref<DirectSendContext | null>>
  groupContext: Readonly<Ref<GroupSendContext | null>>
  quoteTarget: Ref<QuoteTarget | null>
}

export interface QuoteTarget {
  id: string
  preview: string
}

export const sendContextOf = ({
  isGroup,
  groupContext,
  directContext,
}: RoomConversation): ChatSendContext | null => (isGroup.value ? groupContext.value : directContext.value)

/** The scrolling of the message list. Reasons are labels for the log. */
export interface TailScroll {
  /** The reader is at the newest message and stays there; never while the chat shows an old place. */
  followingTail: Ref<boolean>
  scrollToTail(reason: string): void
  scrollToTailNextFrame(reason: string): void
  scrollToTailIfFollowing(reason: string): void
  requestTailScroll(reason: string, force?: boolean): void
  requestTailScrollSettled(reason: string): void
  isNearBottom(): boolean
  findMessageElement(messageId: string): HTMLElement | null
  scrollChatBy(delta: number): void
}

/** The place below the composer where panels open, one after the other. */
export interface AccessorySlot {
  /** Resolves when a panel that closes is fully gone. */
  waitAccessoryClosed(): Promise<void>
}

/** Which messages are shown already, and who seems to type. */
export interface RoomReveal {
  visibleMessages: ComputedRef<readonly ChatMessage[]>
  /** Bubbles that play their entrance. */
  popInIds: Readonly<Ref<ReadonlySet<string>>>
  /** Stored but not shown yet. */
  unshownIds: ComputedRef<ReadonlySet<string>>
  hasLocalActivity: ComputedRef<boolean>
  isTypingShown: ComputedRef<boolean>
  /** Somebody is writing; `isTypingShown` pauses now and then, this doesn't. */
  isAnswering: ComputedRef<boolean>
  /** The first load of this conversation is still under way. */
  isEntering: ComputedRef<boolean>
  /** The user looks at this chat: nothing lies over it, and the app is in front. */
  isInFront: Readonly<Ref<boolean>>
  armReplyCatchUp(conversationId: string): void
}

/** What the bubbles ask of the room. */
export interface BubbleEvents {
  imagePreview: [{ src: string; messageId: string }]
  imageCaption: [{ body: string; blockReason: string; senderCharacterId: string | null; messageId: string }]
  imageRetry: [{ messageId: string }]
  imageCast: [{ messageId: string; characterIds: string[] }]
  npcImageLoaded: [{ messageId: string }]
  walletOpen: [{ messageId: string; kind: 'red_packet' | 'transfer' }]
  letterOpen: [{ messageId: string }]
  progressOpen: [{ orderId: string }]
}

export type { ChatBubbleMessage }
