import { computed, ref, watch } from 'vue'
import { friendDisplayName } from '@/apps/chat/data/rules/friend-names'
import { SYSTEM_ANNIVERSARY_WIDGET_ID } from '@/characters/life/data/anniversary-card'
import {
  anniversaryDaysSince,
  formatAnniversaryDateShort,
  resolveAnniversaryStartDate,
  type AnniversaryFriendship,
} from '@/characters/life/data/anniversary-dates'
import type { AnniversaryHomeWidgetSettings } from '@/characters/life/widgets/use-anniversary-home-widget-settings'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'

const START_MISSING = '起始日异常'
const START_TO_COME = '起始日晚于今天'

/** With whom and for how long: what the anniversary widget says. */
export function useAnniversary({ saving, ...settings }: AnniversaryHomeWidgetSettings) {
  const { state, friendships, friendsLoading, loadFriendGraph } = useWechat()
  const { virtualAccountId, characterId } = useEffectiveMask()
  const error = ref('')

  const startOf = (friendship: AnniversaryFriendship) =>
    resolveAnniversaryStartDate(friendship, settings.startDateOverrides.value)
  const startText = (friendship: AnniversaryFriendship) => {
    const start = startOf(friendship)
    return start ? formatAnniversaryDateShort(start) : START_MISSING
  }

  const friendship = computed(() =>
    friendships().find(({ peerCharacterId }) => peerCharacterId === settings.peerCharacterId.value),
  )
  const hasCard = computed(() =>
    settings.cards.value.some(
      ({ enabled, id, type }) =>
        enabled && (id === SYSTEM_ANNIVERSARY_WIDGET_ID || type === 'manual_anniversary'),
    ),
  )
  const hint = computed(() => {
    if (friendsLoading()) return '加载纪念日…'
    if (!settings.peerCharacterId.value) return '选择纪念日角色'
    if (!friendship.value) return '纪念日角色不可用，点击重新选择'
    return hasCard.value ? '' : '暂无纪念日'
  })
  const anniversary = computed(() => {
    const friend = friendship.value
    if (hint.value || !friend) return null
    const start = startOf(friend)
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
    if (saving.value || settings.peerCharacterId.value || settings.peerSelectionDisabled.value) return
    const friends = friendships().filter(
      ({ peerCharacterId, peerCharacterDeleted }) =>
        peerCharacterId && !peerCharacterDeleted && peerCharacterId !== characterId.value,
    )
    const [oldest] = friends.toSorted((a, b) => Date.parse(a.establishedAt) - Date.parse(b.establishedAt))
    if (oldest) await settings.setPeerCharacterId(oldest.peerCharacterId)
  }

  const remember = (reason: unknown) => {
    error.value = reason instanceof Error ? reason.message : String(reason)
  }

  watch(
    virtualAccountId,
    async (account) => {
      error.value = ''
      if (!account) return
      // The page above the home screen has asked for the friends, who are then followed below.
      const isAsked = state.value.friendsContextVirtualAccountId === account
      const areComing = isAsked && (friendsLoading() || friendships().length > 0)
      await (areComing ? choosePeer() : loadFriendGraph(account).then(choosePeer)).catch(remember)
    },
    { immediate: true },
  )
  watch(
    () => [
      settings.peerCharacterId.value,
      settings.peerSelectionDisabled.value,
      characterId.value,
      ...friendships().flatMap((each) => [
        each.id,
        each.peerCharacterId,
        each.establishedAt,
        each.peerCharacterDeleted,
      ]),
    ],
    () => choosePeer().catch(remember),
  )

  return { hint, anniversary, error, startText }
}
