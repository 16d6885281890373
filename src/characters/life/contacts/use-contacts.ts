/*
 * Offers the friends of the persona the user acts as, with ways to open, message and delete one.
 * The list is computed from the chat app's friendships, so loading only fills that store and sets
 * the flags here. A load waits until the chat app has taken up the same account. Messaging and
 * deleting go through `run` with a text for failure, and both fix the account before they wait for
 * anything.
 */
import { computed, readonly, ref, watch } from 'vue'
import { CHAT_APP_ID } from '@/apps/chat/data/chat-state'
import { friendDeleteConfirmMessage } from '@/apps/chat/data/rules/friend-names'
import type { Friendship } from '@/apps/chat/data/rules/friend-records'
import { errorSentence } from '@/core/error-sentence'
import { enterChatAtSavedTail } from '@/core/root/enter-chat-at-saved-tail'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { characterListRefreshCounter } from '@/creator/data/character-list-refresh'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import { rememberPlace } from '@/ui/friends/friend-navigation'
import { useTask } from '@/ui/friends/use-task'

/** The friends of whom the user acts as, and what can be done with each. */
export function useContacts() {
  const wechat = useWechat()
  const { virtualAccountId, characterId } = useEffectiveMask()
  const { navigate } = useShellNavigation()
  const { confirmDanger } = useDialog()
  const { run } = useTask()
  const isLoading = ref(false)
  const errorText = ref('')

  // Keeps characters of type `npc` that still exist; a friendship without a character id has no
  // profile to open.
  const friends = computed(() =>
    wechat
      .friendships()
      .filter(
        ({ peerCharacterId, peerCharacterDeleted, peerCharacterType }) =>
          peerCharacterId && !peerCharacterDeleted && peerCharacterType === 'npc',
      ),
  )

  async function load(account: string | null): Promise<void> {
    errorText.value = account ? '' : '请先选择当前身份'
    isLoading.value = Boolean(account)
    if (!account) return
    // Both outcomes become a text, so `load` doesn't reject on a failed request and '' stands for
    // success.
    const failure = await wechat.loadFriendGraph(account).then(
      () => '',
      (error: unknown) => errorSentence(error),
    )
    // The account has changed during the request; the flags now belong to the newer one and stay
    // untouched.
    if (account !== virtualAccountId.value) return
    errorText.value = failure
    isLoading.value = false
  }
  // The chat app first takes up the persona, then it reads that one's friends.
  watch(
    [virtualAccountId, () => wechat.state.value.conversationsVirtualAccountId],
    ([account, owner]) => {
      // With account 'a' and owner 'b', the page shows that it is loading and asks for nothing.
      // When the owner becomes 'a', the watcher runs again and loads. Without an account, `load`
      // clears the flag and sets the hint.
      if (!account || account === owner) return void load(account)
      errorText.value = ''
      isLoading.value = true
    },
    { immediate: true },
  )
  // Somebody was made or deleted on a page above. The list stays meanwhile, and also when this fails.
  watch(characterListRefreshCounter, () => {
    const account = virtualAccountId.value
    // Goes past `load` on purpose of the flags: neither `isLoading` nor `errorText` changes during
    // this refresh.
    if (account) wechat.loadFriendGraph(account).catch(() => undefined)
  })

  const openProfile = ({ peerCharacterId }: Friendship, initialTab: 'profile' | 'bond' = 'profile') => {
    if (peerCharacterId) navigate('char_manager', 'Profile', { characterId: peerCharacterId, initialTab })
  }

  async function sendMessage({ peerVirtualAccountId }: Friendship): Promise<void> {
    const account = virtualAccountId.value
    if (!account || !peerVirtualAccountId) return
    // Taken before the chat is opened and asked after both waits, so a user who has gone elsewhere
    // meanwhile isn't pulled into the chat.
    const isStillHere = rememberPlace()
    await run(async () => {
      const conversationLocalId = await wechat.openDirectChatWithFriend(account, peerVirtualAccountId)
      await enterChatAtSavedTail(conversationLocalId)
      if (isStillHere()) navigate(CHAT_APP_ID, 'ChatRoom', { conversationLocalId })
    }, '无法打开聊天')
  }

  async function deleteFriend(friend: Friendship): Promise<void> {
    const { id: friendshipId, peerVirtualAccountId, peerCharacterId } = friend
    // Read before the dialog opens: if the persona changes while the question stands, the deletion
    // still concerns the pair it was asked about.
    const [myVirtualAccountId, myCharacterId] = [virtualAccountId.value, characterId.value]
    if (!myVirtualAccountId || !myCharacterId || !peerVirtualAccountId || !peerCharacterId) return
    // The user's own remark goes before the display name; one made of spaces is trimmed to nothing
    // and falls through to the next.
    const name = friend.wechatPeerRemark?.trim() || friend.peerDisplayName?.trim() || '该好友'
    const isAgreed = await confirmDanger({
      title: '删除好友？',
      message: friendDeleteConfirmMessage(name),
      cancelText: '取消',
      confirmText: '删除',
    })
    if (!isAgreed) return
    const pair = { myVirtualAccountId, myCharacterId, peerVirtualAccountId, peerCharacterId }
    await run(() => wechat.deleteFriendship({ friendshipId, ...pair }), '删除失败')
  }

  return {
    friends,
    isLoading: readonly(isLoading),
    errorText: readonly(errorText),
    // Reads the account at the time of the call, so a retry after a change of persona loads the
    // current one.
    reload: () => load(virtualAccountId.value),
    pendingCount: computed(wechat.pendingIncomingFriendCount),
    openProfile,
    sendMessage,
    deleteFriend,
  }
}
