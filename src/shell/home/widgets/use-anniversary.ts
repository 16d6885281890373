/*
 * Works out what the anniversary widget says: a friend's name, picture and count of days, or a
 * hint in their place. The friendships come from the chat's state, which `read` fills if need be
 * once it belongs to the acting persona; until then the friend remembered from last time is used.
 * With no peer set, `choosePeer` stores one in the settings, and from there it flows through
 * `friendship` and `hint` into `anniversary`.
 */
import { computed, watch } from 'vue'
import { friendDisplayName } from '@/apps/chat/data/rules/friend-names'
import type { Friendship } from '@/apps/chat/data/rules/friend-records'
import { SYSTEM_ANNIVERSARY_WIDGET_ID } from '@/characters/life/data/anniversary-card'
import {
  anniversaryDaysSince,
  formatAnniversaryDateShort,
  resolveAnniversaryStartDate,
  type AnniversaryFriendship,
} from '@/characters/life/data/anniversary-dates'
import type { AnniversaryHomeWidgetSettings } from '@/characters/life/widgets/use-anniversary-home-widget-settings'
import { useShell } from '@/core/root/shell-profile'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { useLoad } from '@/ui/loading/use-load'
import { lastShown } from './last-shown'

const START_MISSING = '起始日异常'
const START_TO_COME = '起始日晚于今天'

/** With whom and for how long: what the anniversary widget says. */
export function useAnniversary({ saving, ...settings }: AnniversaryHomeWidgetSettings) {
  const { state, friendships, friendsLoading, loadFriendGraph } = useWechat()
  const { virtualAccountId, characterId } = useEffectiveMask()
  const { isRenderableFor } = useShell()

  const startOf = (friendship: AnniversaryFriendship) =>
    resolveAnniversaryStartDate(friendship, settings.startDateOverrides.value)
  const startText = (friendship: AnniversaryFriendship) => {
    const start = startOf(friendship)
    return start ? formatAnniversaryDateShort(start) : START_MISSING
  }

  /** The account whose friends the chat holds, once that is the persona's own. */
  const account = computed(() => {
    // Both ids must match. As long as either differs, the friends at hand may be another
    // persona's, and `account` stays null.
    const { conversationsVirtualAccountId, friendsContextVirtualAccountId } = state.value
    const own = virtualAccountId.value
    return own && [conversationsVirtualAccountId, friendsContextVirtualAccountId].every((id) => id === own)
      ? own
      : null
  })
  const read = useLoad(
    async () => {
      // Not a failure: false keeps `areFriendsHere` from taking an empty list for the answer.
      if (!account.value) return false
      // The page above the home screen may have asked for them already.
      if (friendsLoading()) await until(() => !friendsLoading())
      // Looked at after the wait, so a list that the other request has just filled isn't fetched
      // again.
      if (!friendships().length) await loadFriendGraph(account.value)
      return true
    },
    { of: () => account.value },
  )
  // Having no friends is an answer too: once `read` has returned true, even an empty list counts
  // as here.
  const areFriendsHere = computed(
    () => Boolean(account.value) && (friendships().length > 0 || read.data.value),
  )

  const remembered = lastShown<Friendship>('anniversary')
  // Once the friends are here only the live list counts, so a peer who is no longer in it isn't
  // brought back from storage. Before that, the remembered friend is used only if it is still the
  // chosen peer.
  const friendship = computed(() => {
    const isPeer = ({ peerCharacterId }: Friendship) => peerCharacterId === settings.peerCharacterId.value
    if (areFriendsHere.value) return friendships().find(isPeer)
    const last = remembered.read()
    return last && isPeer(last) ? last : undefined
  })
  // Only a friend from the live list is stored, never the remembered one again. It runs at once
  // because the friends may be here before the widget is.
  watch(friendship, (friend) => friend && areFriendsHere.value && remembered.write(friend), {
    immediate: true,
  })
  const hasCard = computed(() =>
    settings.cards.value.some(
      ({ enabled, id, type }) =>
        enabled && (id === SYSTEM_ANNIVERSARY_WIDGET_ID || type === 'manual_anniversary'),
    ),
  )
  // The order matters: while there is neither a friendship nor a list, nothing can be said about
  // the peer yet. An empty hint means that there is something to show, and `anniversary` relies on
  // that.
  const hint = computed(() => {
    if (!friendship.value && !areFriendsHere.value) return '加载纪念日…'
    if (!settings.peerCharacterId.value) return '选择纪念日角色'
    if (!friendship.value) return '纪念日角色不可用，点击重新选择'
    return hasCard.value ? '' : '暂无纪念日'
  })
  const anniversary = computed(() => {
    const friend = friendship.value
    if (hint.value || !friend) return null
    const start = startOf(friend)
    // A count of null has two causes, which `problem` tells apart by `start`: with a date it is
    // still to come, without one it is missing.
    const days = anniversaryDaysSince(start)
    return {
      name: friendDisplayName(friend),
      avatarUrl: friend.peerAvatarUrl,
      characterId: friend.peerCharacterId,
      days,
      problem: days === null ? (start ? START_TO_COME : START_MISSING) : '',
      startText: startText(friend),
    }
  })

  /** The oldest friend, as long as the user hasn't said otherwise. */
  async function choosePeer(): Promise<void> {
    if (!areFriendsHere.value || !isRenderableFor(characterId.value)) return
    // A peer already set is left alone, and so is a user who has switched the choice off.
    if (saving.value || settings.peerCharacterId.value || settings.peerSelectionDisabled.value) return
    // Leaves out deleted characters and the persona itself, who can't be their own peer.
    const friends = friendships().filter(
      ({ peerCharacterId, peerCharacterDeleted }) =>
        peerCharacterId && !peerCharacterDeleted && peerCharacterId !== characterId.value,
    )
    // The earliest date comes first: of friends made in 2021 and 2023, the one from 2021 is taken.
    // With nobody left, `oldest` is undefined and nothing is saved.
    const [oldest] = friends.toSorted((a, b) => Date.parse(a.establishedAt) - Date.parse(b.establishedAt))
    if (oldest) await settings.setPeerCharacterId(oldest.peerCharacterId)
  }
  // A successful choice changes `peerCharacterId`, which is in this list itself; a further run
  // then ends at the check for a peer already set.
  const choosing = useLoad(choosePeer, {
    of: () => [
      areFriendsHere.value,
      settings.peerCharacterId.value,
      settings.peerSelectionDisabled.value,
      isRenderableFor(characterId.value),
      friendships(),
    ],
  })

  /** Which of the two went wrong; what is shown already needs neither. */
  const failed = computed(() =>
    friendship.value ? undefined : [read, choosing].find(({ errorText }) => errorText.value),
  )

  return {
    hint,
    anniversary,
    error: computed(() => failed.value?.errorText.value ?? ''),
    // Repeats just the load whose error is shown, and does nothing when there is none.
    tryAgain: () => void failed.value?.load(),
    startText,
  }
}

/** Resolves when it is so. */
function until(isSo: () => boolean): Promise<void> {
  return new Promise((resolve) => {
    // The watcher isn't immediate: a condition that holds already at the call wouldn't resolve the
    // promise, so the caller has to check first, as `read` does. `isSo` must read reactive state,
    // or no change is noticed.
    const stop = watch(isSo, (so) => {
      if (!so) return
      stop()
      resolve()
    })
  })
}
