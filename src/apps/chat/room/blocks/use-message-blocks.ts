/*
 * Turns the visible messages of a room into blocks for drawing, finds messages in them and
 * remembers which avatars failed to load. Grouping and ids are worked out in one computed value
 * and a second one adds the avatar state, so a failed picture doesn't group everything again. A
 * watcher asks for the moments of the characters that appear.
 */
import { computed, shallowRef, watch, type Ref } from 'vue'
import { useCharacterMomentUnread } from '@/core/root/engagement'
import { useEffectiveMask } from '@/core/session/acting-identity'
import type { ChatBubbleBlock, ChatBubbleMessage } from '../../data/rules/bubble-blocks'
import type { ChatMessage } from '../../data/rules/chat-message'
import { groupMessagesIntoBubbles } from '../../data/rules/group-messages'
import { stabiliseBubbleBlockIds } from '../../data/rules/stabilise-bubble-blocks'
import type { RoomConversation } from '../contracts'
import { formatMessageTimeLabel } from '../../data/rules/message-time-label'

/** The room's blocks, which keep their ids, and so their elements, while messages join them. */
export function useMessageBlocks(
  room: Pick<RoomConversation, 'temps' | 'characters'>,
  visibleMessages: Readonly<Ref<readonly ChatMessage[]>>,
  revokedIds: Readonly<Ref<ReadonlySet<string>>>,
) {
  const { characterId } = useEffectiveMask()
  const timeOf = rememberedTimeLabels()
  const failedAvatars = shallowRef<ReadonlySet<string>>(new Set())

  // Vue passes in the value computed last time, undefined at first; the new blocks are matched
  // against those earlier ones.
  const built = computed<ChatBubbleBlock[]>((before) =>
    stabiliseBubbleBlockIds(
      before ?? [],
      groupMessagesIntoBubbles(
        visibleMessages.value,
        room.temps.value,
        revokedIds.value,
        room.characters.value,
        characterId.value,
        timeOf,
      ),
    ),
  )

  // With the address in the key, a failure under '/a' no longer counts once the block's picture is
  // '/b'.
  const avatarKey = ({ id, avatarUrl }: ChatBubbleBlock) => `${id}:${avatarUrl}`
  const blocks = computed(() =>
    built.value.map((block) => ({ ...block, avatarError: failedAvatars.value.has(avatarKey(block)) })),
  )

  // Joined into one string because a watcher compares by identity: a new array would set off a
  // request at each regrouping, an equal string doesn't.
  const senders = computed(() => {
    const others = built.value.filter(({ side }) => side === 'npc')
    return [...new Set(others.map(({ senderCharacterId }) => senderCharacterId ?? ''))].filter(Boolean).join()
  })
  const moments = useCharacterMomentUnread()
  watch(
    senders,
    // Without an answer the avatars only lack their ring.
    (ids) => ids && moments.refresh(ids.split(',')).catch(() => undefined),
    { immediate: true },
  )

  return {
    blocks,
    // A shallowRef notices a new set, not an addition to the old one.
    noteAvatarError: (block: ChatBubbleBlock) =>
      void (failedAvatars.value = new Set([...failedAvatars.value, avatarKey(block)])),
    findBlockMessage(messageId: string): FoundMessage | null {
      // System blocks are passed over, so their messages give null just as unknown ids do.
      for (const { side, messages, displayName, avatarUrl } of blocks.value) {
        const message = side === 'system' ? undefined : messages.find(({ id }) => id === messageId)
        if (message) return { message, senderName: displayName || '对方', senderAvatarUrl: avatarUrl || '' }
      }
      return null
    },
  }
}

export interface FoundMessage {
  message: ChatBubbleMessage
  senderName: string
  senderAvatarUrl: string
}

/** Thousands of messages are labelled anew with each one that comes. */
function rememberedTimeLabels(): (createdAt: string | undefined) => string {
  let today = ''
  const labels = new Map<string, string>()
  return (createdAt = '') => {
    const now = new Date().toDateString()
    // Labels last for one local day; the first call after midnight empties the map, and they are
    // formatted anew.
    if (now !== today) labels.clear()
    today = now
    const label = labels.get(createdAt) ?? formatMessageTimeLabel(createdAt)
    labels.set(createdAt, label)
    return label
  }
}
