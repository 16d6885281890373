/*
 * Lets the user pick friends and turns them into a group chat. The candidates are copied out of
 * the chat store each time the friend graph has settled, the taps collect in `chosen`, and
 * `create` makes a name, a group and a new page stack out of them. Candidates and choice belong
 * together: both are reset whenever loading starts or ends.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { useMultiInteractionMemoryTip } from '@/characters/life/memory/use-multi-interaction-memory-tip'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import type { Friendship } from '../../data/rules/friend-records'
import { rememberPlace } from '@/ui/friends/friend-navigation'
import { useFriendGraph } from '../friends/use-friend-graph'
import { useTask } from '@/ui/friends/use-task'

export type GroupCandidate = Friendship & { peerCharacterId: string }

/** Deleted characters can't join. */
export function groupCandidates(friendships: readonly Friendship[]): GroupCandidate[] {
  return friendships.filter(
    (friend): friend is GroupCandidate => Boolean(friend.peerCharacterId) && !friend.peerCharacterDeleted,
  )
}

/** `chosenIds` are in the order of the taps, and so are the names. */
export function defaultGroupName(friends: readonly GroupCandidate[], chosenIds: readonly string[]): string {
  const names = chosenIds.map(
    (id) => friends.find(({ peerCharacterId }) => peerCharacterId === id)?.peerDisplayName,
  )
  // An id without a friend or a name is left out, so two names give "A、B的群", and a choice that
  // matches nobody gives just "的群".
  return `${names.filter(Boolean).join('、')}的群`
}

export function useGroupCreation() {
  const wechat = useWechat()
  const { virtualAccountId } = useEffectiveMask()
  const { replaceWechatInnerStack } = useShellNavigation()
  const { showBeforeFirstMultiInteraction } = useMultiInteractionMemoryTip()
  const { isLoading, isUnreadable, load } = useFriendGraph()
  const { isRunning: isCreating, run } = useTask()
  const friends = shallowRef<GroupCandidate[]>([])
  const chosen = ref<string[]>([])

  // The rows stay where they are while the user chooses.
  watch(
    isLoading,
    (loading) => {
      // This is a copy, not a computed value, so a change in the store alone moves no row. A
      // reload or another persona turns `isLoading` on and off again, and that brings a new copy.
      friends.value = loading ? [] : groupCandidates(wechat.friendships())
      chosen.value = []
    },
    { immediate: true },
  )

  async function create(): Promise<void> {
    const account = virtualAccountId.value
    // Copied before the first wait, because the watcher above can empty `chosen` while the tip or
    // the request is open.
    const characterIds = [...chosen.value]
    if (!account || !characterIds.length) return
    const isStillHere = rememberPlace()
    await run(async () => {
      await showBeforeFirstMultiInteraction()
      const name = defaultGroupName(friends.value, characterIds)
      const conversationLocalId = await wechat.createGroup(account, name, characterIds)
      // The group is there now: its page says what can't be loaded.
      await wechat.loadMessages(conversationLocalId).catch(() => undefined)
      // The check comes from before the task, so a user who has gone elsewhere meanwhile isn't
      // pulled into the room.
      if (isStillHere()) replaceWechatInnerStack([{ pageName: 'ChatRoom', props: { conversationLocalId } }])
    }, '操作失败')
  }

  return {
    friends,
    chosen,
    isLoading,
    isUnreadable,
    isCreating,
    canCreate: computed(() => !isCreating.value && chosen.value.length > 0),
    load,
    create,
  }
}
