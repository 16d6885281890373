/*
 * Opens a chat room in memory for tests of sending: the real send controller over plain refs, with
 * a fake store beside it. A test writes through the controller and reads the bubbles back from the
 * room. The fake is reached only when the test mocks useWechat to return it. It is one object for
 * all rooms, so recorded calls pile up until a test clears them.
 */
import { computed, effectScope, ref, shallowRef } from 'vue'
import { vi } from 'vitest'
import type { SignalAck } from '@/core/gateway/signal-types'
import type { ChatMessage } from '../../data/rules/chat-message'
import type { TempBubble } from '../../data/rules/temp-bubble'
import type { QuoteTarget, RoomConversation } from '../contracts'
import { useChatSendController } from '../use-chat-send-controller'

/**
 * The prefix decides the kind of room: openTestRoom takes an id that starts with "dm:" as a direct
 * chat and any other, such as GROUP, as a group.
 */
export const DIRECT = 'dm:me:ann'
export const GROUP = '11111111-1111-4111-8111-111111111111'

/**
 * Answers at once with ok and no messageId. A test that needs a late or failing answer replaces it
 * for one call.
 */
const send = () => vi.fn((..._given: unknown[]): Promise<SignalAck> => Promise.resolve({ ok: true }))

/** The chat store as far as a room sends through it; for tests only. */
export const fakeWechat = {
  sendTextMessage: send(),
  sendQuoteMessage: send(),
  sendStickerMessage: send(),
  sendImageMessage: send(),
  sendPat: send(),
  confirmSentMessage: vi.fn(async (): Promise<ChatMessage | null> => null),
  resendHeldOutgoing: vi.fn(() => false),
  blockListForVirtualAccount: vi.fn(async (): Promise<object[]> => []),
  loadFriendGraph: vi.fn(async () => undefined),
  wechatBlocks: () => [],
  state: ref({ friendsContextVirtualAccountId: null }),
}

/** A room whose page is a few refs; for tests only. */
export function openTestRoom(conversation = DIRECT) {
  const conversationId = ref(conversation)
  // Computed from the id, so a test that changes conversationId also switches between the direct
  // and the group context, of which one is null at any time.
  const isDirect = computed(() => conversationId.value.startsWith('dm:'))
  const messages = shallowRef<ChatMessage[]>([])
  const me = {
    initiatorCharacterId: 'c-me',
    initiatorVirtualAccountId: 'me',
    activeMaskCharacterId: 'c-me',
    initiatorIsUserControlled: true,
  }
  // With satisfies the shape is checked while the refs keep their own types, so tests can write to
  // messages and temps directly.
  const room = {
    conversationId,
    isDirect,
    messages,
    isGroup: computed(() => !isDirect.value),
    isReadOnly: ref(false),
    oldPlaceId: ref(''),
    isAtOldMessage: ref(false),
    messagePage: ref(undefined),
    temps: ref<TempBubble[]>([]),
    characters: shallowRef(new Map([['c-ann', { displayName: '安', avatarUrl: null }]])),
    directContext: computed(() =>
      isDirect.value ? { ...me, peerCharacterId: 'c-ann', peerVirtualAccountId: 'ann' } : null,
    ),
    groupContext: computed(() =>
      isDirect.value ? null : { ...me, isGroup: true as const, participantCharacterIds: ['c-me', 'c-ann'] },
    ),
    quoteTarget: ref<QuoteTarget | null>(null),
  } satisfies RoomConversation

  // There is no component here to own the controller's watchers and dispose callbacks, so this
  // scope does.
  const scope = effectScope()
  const field = document.createElement('textarea')
  const waitAccessoryClosed = vi.fn(async () => undefined)
  const armReplyCatchUp = vi.fn()
  const controller = scope.run(() =>
    useChatSendController(room, {
      fieldRef: shallowRef(field),
      captionRef: shallowRef(null),
      slot: { waitAccessoryClosed },
      armReplyCatchUp,
      onAvatarTap: () => undefined,
    }),
  )!
  return {
    ...controller,
    room,
    field,
    armReplyCatchUp,
    waitAccessoryClosed,
    // Ends the controller's effects as leaving the chat would. The refs of the room can still be
    // read afterwards.
    leave: () => scope.stop(),
    // Goes through the input and onSend rather than a send function, so the text takes the same
    // steps as a typed one.
    write(text: string): void {
      controller.inputText.value = text
      controller.onSend()
    },
    /** The bubbles in a few words. */
    shown: () => room.temps.value.map(({ body, status, errorText }) => [body, errorText || status]),
  }
}
