/*
 * Loads the friendships of the acting account, offers those that a post can be shown to, and keeps
 * a set of chosen ids beside them. `friends` and `picked` are computed, while `load` only moves
 * `state` and runs again whenever the account changes. `toggle` changes the set, and `take` hands
 * over the result.
 */
import { computed, ref, watch } from 'vue'
import type { Friendship } from '@/apps/chat/data/rules/friend-records'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { meUser } from '@/platform/me-record'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { MOST_VISIBLE_FRIENDS, type FriendCircleVisibleFriend } from '../data/friendcircle-records'
import { visibleFriendsOf } from './visible-friends'

/** Choosing the friends who may see posts. `except` isn't offered. */
export function useFriendChoice(chosenIds: readonly string[] = [], except = '') {
  const chat = useWechat()
  const { virtualAccountId } = useEffectiveMask()
  // The mask named in the user's record wins unless it is blank; the session's account is the
  // fallback.
  const accountId = computed(
    () => meUser.value?.activeMaskVirtualAccountId?.trim() || virtualAccountId.value || '',
  )
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  const chosen = ref(new Set(chosenIds))
  const isOwn = ({ aVirtualAccountId, bVirtualAccountId }: Friendship): boolean =>
    [aVirtualAccountId, bVirtualAccountId].includes(accountId.value)
  const friends = computed(() =>
    visibleFriendsOf(chat.friendships().filter(isOwn)).filter(({ characterId }) => characterId !== except),
  )
  // A chosen id that isn't among `friends` stays in `chosen` but isn't picked, so the two can
  // differ in size.
  const picked = computed(() => friends.value.filter(({ characterId }) => chosen.value.has(characterId)))

  async function load(): Promise<void> {
    const asked = accountId.value
    state.value = 'loading'
    const loaded = await chat.loadFriendships(asked).then(
      () => true,
      () => false,
    )
    // An answer for an account that was left meanwhile is dropped, since the watcher has already
    // begun another load.
    if (asked === accountId.value) state.value = loaded ? 'ready' : 'failed'
  }
  watch(accountId, load, { immediate: true })

  const tellLimit = () => showCwGlobalToast(`最多选择 ${MOST_VISIBLE_FRIENDS} 个朋友`)
  function toggle(id: string): void {
    // `delete` returns true only if the id was there, so a friend can be unselected even at the
    // limit.
    if (chosen.value.delete(id)) return
    if (chosen.value.size >= MOST_VISIBLE_FRIENDS) tellLimit()
    else chosen.value.add(id)
  }

  /** Null when there is nobody to take, or too many. */
  function take(): FriendCircleVisibleFriend[] | null {
    // The starting ids aren't cut to the limit, so it is checked again here.
    if (picked.value.length <= MOST_VISIBLE_FRIENDS) return picked.value.length ? picked.value : null
    tellLimit()
    return null
  }
  return { state, friends, chosen, picked, load, toggle, take }
}
