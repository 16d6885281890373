/*
 * Offers deleting, blocking and unblocking the peer of a direct chat. `pair` builds the two
 * participants that all three actions hand to the chat store, and each action does nothing without
 * them. The actions share one task, so `isRunning` covers them together. Whether there is a block
 * is read from the store's list, not remembered here.
 */
import { computed } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import { buildDmParticipants } from '../../data/rules/dm-participants'
import { friendDeleteConfirmMessage, friendDisplayName } from '../../data/rules/friend-names'
import { hasBlockedPeer, isBlockedByPeer } from '../../room/dm-blocks'
import { returnToConversationList } from '@/ui/friends/friend-navigation'
import type { ChatInfo } from './use-chat-info'
import { useTask } from '@/ui/friends/use-task'

type Friend = Pick<ChatInfo, 'friendship' | 'peerAccount' | 'myAccount' | 'myCharacterId' | 'isOnTop'>

/** What ends or mends a friendship. */
export function useFriendActions(info: Friend) {
  const { friendship, peerAccount, myAccount, myCharacterId, isOnTop } = info
  const wechat = useWechat()
  const navigation = useShellNavigation()
  const { confirmDanger } = useDialog()
  const { isRunning, run } = useTask()
  const peerName = computed(() => (friendship.value ? friendDisplayName(friendship.value) : '未命名'))

  // Null without a friendship, its character or a peer account, and so for a group as well.
  function pair() {
    const peerCharacterId = friendship.value?.peerCharacterId
    if (!peerCharacterId || !peerAccount.value) return null
    return buildDmParticipants(myAccount.value, myCharacterId.value, peerAccount.value, peerCharacterId)
  }

  async function deleteFriend(): Promise<void> {
    // Participants and friendship are taken before the dialog opens, so the deletion concerns the
    // friend whom the dialog names, even if the store or the persona changes while it is open.
    const both = pair()
    const friendshipId = friendship.value?.id
    if (!both || !friendshipId) return
    const isAgreed = await confirmDanger({
      title: '删除好友？',
      message: friendDeleteConfirmMessage(peerName.value),
      confirmText: '删除',
    })
    if (!isAgreed) return
    const isDone = await run(() => wechat.deleteFriendship({ friendshipId, ...both }), '删除失败')
    // The user may have left the info page during the request; then the navigation stays
    // untouched.
    if (isDone && isOnTop()) returnToConversationList(navigation)
  }

  async function block(): Promise<void> {
    const both = pair()
    if (!both) return
    const message = `将「${peerName.value}」拉黑？`
    if (!(await confirmDanger({ title: '拉黑联系人？', message, confirmText: '拉黑' }))) return
    // Unlike a deletion, a block leaves the user on the page.
    await run(() => wechat.blockUser(both), '操作失败')
  }

  async function unblock(): Promise<void> {
    const both = pair()
    if (both) await run(() => wechat.unblockUser(both), '操作失败')
  }

  const blockState = computed(() => {
    // `as const` makes this a tuple, which can be spread into the parameters of both checks.
    const sides = [wechat.wechatBlocks(), myAccount.value, peerAccount.value ?? ''] as const
    // The user's own block comes first: if both sides have blocked each other, the state is
    // 'by-me'.
    if (hasBlockedPeer(...sides)) return 'by-me'
    return isBlockedByPeer(...sides) ? 'by-peer' : 'none'
  })

  return { peerName, blockState, isRunning, deleteFriend, block, unblock }
}
