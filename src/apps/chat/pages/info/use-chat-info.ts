/*
 * Gathers what the info page needs to know about one conversation and refreshes it when the page
 * opens. The values are computed from the acting persona, the conversation id and the chat store,
 * so they follow the store. One watcher does the reading in order: the conversation list, the
 * roster if it's a group, then the friend graph. It starts over for another persona, another
 * conversation or a `reload`.
 */
import { computed, ref, watch } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { directConversationPeer, isGroupConversationId } from '../../data/rules/conversation-ids'
import { wechatErrorText } from '../../data/rules/error-text'

export type ChatInfo = ReturnType<typeof useChatInfo>

/** The conversation that the info page is about, as the chat store has it. */
export function useChatInfo(id: () => string) {
  const wechat = useWechat()
  const mask = useEffectiveMask()
  const { currentRoute } = useShellNavigation()
  const routeKey = useRouteFrameKey()
  const myAccount = computed(() => mask.virtualAccountId.value ?? '')
  const myCharacterId = computed(() => mask.characterId.value ?? '')
  const conversationId = computed(id)
  const isGroup = computed(() => isGroupConversationId(conversationId.value))
  // Null for a group, and also while there is no persona, because the peer is worked out from the
  // id and the user's own account.
  const peerAccount = computed(() =>
    isGroup.value || !myAccount.value ? null : directConversationPeer(conversationId.value, myAccount.value),
  )
  /** The list has been read since the page opened. */
  const isListFresh = ref(false)
  const rosterError = ref('')
  // Its number means nothing by itself: `reload` raises it so that the watcher runs again.
  const tries = ref(0)

  watch(
    [myAccount, conversationId, tries],
    async ([account, conversation], _before, onCleanup) => {
      // The next run, or the end of the page, clears this flag. It is checked after a wait and
      // before state is written, so a late answer for an earlier conversation can't overwrite that
      // of the current one.
      let isCurrent = true
      onCleanup(() => (isCurrent = false))
      isListFresh.value = false
      rosterError.value = ''
      if (!account) return
      // Whatever can't be read now, the page shows as the store has it.
      await wechat.refreshConversations(account).catch(() => undefined)
      if (!isCurrent) return
      // Set after a failed refresh as well, since the error is swallowed above: the attempt is
      // over, and the stored row is the best there is.
      isListFresh.value = true
      if (isGroup.value) {
        // Success gives an empty text and a rejection gives the message. Only the roster reports
        // its failure; the other two reads fail silently.
        const failure = await wechat.loadGroupRoster(conversation, account).then(
          () => '',
          (error: unknown) => wechatErrorText(error, '加载失败'),
        )
        if (!isCurrent) return
        rosterError.value = failure
      }
      await wechat.loadFriendGraph(account).catch(() => undefined)
    },
    { immediate: true },
  )

  return {
    conversationId,
    myAccount,
    myCharacterId,
    isGroup,
    peerAccount,
    isListFresh,
    rosterError,
    reload: () => void (tries.value += 1),
    isPinned: computed(() =>
      wechat
        .conversations()
        .some((row) => row.conversationLocalId === conversationId.value && Boolean(row.pinnedAt)),
    ),
    friendship: computed(() =>
      wechat.friendships().find(({ peerVirtualAccountId }) => peerVirtualAccountId === peerAccount.value),
    ),
    roster: computed(() => wechat.groupRosterFor(conversationId.value)),
    /** False once the user has gone on, or back: whatever ends then leads nowhere. */
    isOnTop: () =>
      currentRoute.value.routeKey === routeKey && chatPageStack.value.at(-1)?.pageName === 'ChatInfo',
  }
}
