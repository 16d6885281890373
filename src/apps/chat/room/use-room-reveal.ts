/*
 * Sorts a room's messages into those drawn at once and those held back. A change of conversation
 * or list runs followList, which picks the messages it has not met before and passes the live ones
 * to takeIn; ids in `held` then stay out of visibleMessages. showAll is the way out: it empties
 * the holds when the conversation changes or the room stops being the front chat. `known` and
 * `held` belong to one conversation, so both are emptied before another list is followed.
 */
import { computed, watch } from 'vue'
import { isPageLoadedId, unmarkPageLoadedIds } from '../data/page-loaded-ids'
import type { ChatMessage } from '../data/rules/chat-message'
import { isLanguageGatePending } from '../data/rules/language-gate'
import { messageCreatedAtMs } from '../data/rules/message-order'
import { isRevealableNpcReply, isRevealEligible, splitAtScreenAnchor } from '../data/rules/reveal-rules'
import { useVoiceEnd } from './bubbles/use-voice-end'
import type { RoomConversation, RoomReveal, TailScroll } from './contracts'
import { logMessages, logTypingTitle } from './reveal/log-reveal'
import { isAwaitingDisplayText } from './reveal/message-tests'
import { useArrivals } from './reveal/use-arrivals'
import { useFirstLoad } from './reveal/use-first-load'
import { useHeldMessages } from './reveal/use-held-messages'
import { useRevealWaves } from './reveal/use-reveal-waves'
import { useRoomFront } from './reveal/use-room-front'
import { useRoomRefreshes } from './reveal/use-room-refreshes'
import { useThinking } from './reveal/use-thinking'
import type { RoomTranslation } from './use-room-translation'

export interface RoomRevealOptions {
  /** The key of the room's page in the chat app's stack. */
  stackEntryKey?: string
  tail: Pick<TailScroll, 'scrollToTailIfFollowing'>
  translation: Pick<RoomTranslation, 'holdTranslations' | 'enqueueAutoTranslation'>
}

/**
 * Lets a character's answers appear like those of a person who types. Only what the server sends while the
 * user looks on is held back; everything else shows at once.
 */
export function useRoomReveal(room: RoomConversation, options: RoomRevealOptions): RoomReveal {
  const { conversationId, messages } = room
  const { tail, translation } = options
  useVoiceEnd(room)
  const held = useHeldMessages()
  const { isEntering, hasEntered, olderAnchor } = useFirstLoad(room)
  const { isFrontChat, isInFront, frontState } = useRoomFront(
    conversationId,
    hasEntered,
    options.stackEntryKey,
  )
  const { isThinking, isTitleOn } = useThinking(conversationId)

  // Two separate reasons hide a message: its id is held, or its display text is still awaited. An
  // empty set of holds alone does not make everything visible.
  const visibleMessages = computed(() =>
    messages.value.filter((message) => !held.holds.value.has(message.id) && !isAwaitingDisplayText(message)),
  )
  const { popInIds, plan, cancel } = useRevealWaves(held, {
    visibleMessages,
    onShown: () => tail.scrollToTailIfFollowing('reveal'),
    onPreparedShown: translation.enqueueAutoTranslation,
  })
  const { awaited, takeIn, stopGathering } = useArrivals({ messages, held, isThinking, translation, plan })

  /** Everything that the room has taken into account. */
  let known = new Set<string>()

  // The front state is read at the moment of the call, so the verdict holds for the arrival only
  // and is not worked out again later.
  function isLive(message: ChatMessage): boolean {
    const { inFront, shownAtMs } = frontState()
    const isFetched = isPageLoadedId(conversationId.value, message.id)
    const times = { createdAtMs: messageCreatedAtMs(message), screenShownAtMs: shownAtMs }
    return isRevealableNpcReply(message) && isRevealEligible(isFetched, inFront, times)
  }

  function showAll(): void {
    // The ids are copied first because keepWhere empties the map, and the translations of these
    // messages must still be queued afterwards.
    const ids = [...held.holds.value.keys()]
    cancel()
    stopGathering()
    held.keepWhere(() => false)
    if (ids.length) translation.enqueueAutoTranslation(ids)
  }

  function followList(list: readonly ChatMessage[]): void {
    const present = new Set(list.map(({ id }) => id))
    // A message that has left the list takes its hold with it; otherwise a typing or thinking hold
    // could keep hasLocalActivity true for nothing.
    held.keepWhere((id) => present.has(id))
    const fresh = list.filter(({ id }) => !known.has(id))
    // Every new id is noted, live or not, so each is judged once: after [a, b], the list [a, b, c]
    // gives only c as fresh.
    for (const { id } of fresh) known.add(id)
    const { prepend, live } = splitAtScreenAnchor(fresh, olderAnchor())
    const arrived = live.filter(isLive)
    logMessages('older-prepend', prepend)
    logMessages('arrive', arrived)
    takeIn(arrived)
    // This comes after isLive has read the marks. Unmarked earlier, messages loaded with a page
    // would be judged as not fetched.
    unmarkPageLoadedIds(conversationId.value, [...present])
  }

  // Before the list is drawn: what is held back never shows for a moment.
  watch(
    [conversationId, messages],
    ([id], [before]) => {
      // On the immediate first run there is no earlier id, so this branch runs then too, on empty
      // state.
      if (id !== before) {
        known = new Set()
        showAll()
      }
      followList(messages.value)
    },
    { immediate: true },
  )
  // Only losing the front matters here; coming back to it holds nothing again.
  watch(isFrontChat, (isFront) => !isFront && showAll())

  /** Letters too: their envelopes show already. */
  const unfinished = computed(() => messages.value.filter(isLanguageGatePending))
  const hasLocalActivity = computed(() =>
    held.isAny('typing', 'composing', 'preparing', 'accompanying', 'thinking'),
  )
  // The title can be on without any hold in this room, so it is added here but kept out of
  // hasLocalActivity.
  const isTypingShown = computed(() => hasLocalActivity.value || isTitleOn.value)
  logTypingTitle({ isShown: isTypingShown, isThinking, held, awaited })

  return {
    visibleMessages,
    popInIds,
    unshownIds: computed(() => new Set([...held.holds.value.keys(), ...awaited.value.map(({ id }) => id)])),
    hasLocalActivity,
    isTypingShown,
    isAnswering: computed(() => hasLocalActivity.value || isThinking.value),
    isEntering,
    isInFront,
    armReplyCatchUp: useRoomRefreshes(room, { isInFront, isThinking, awaited: unfinished }),
  }
}
