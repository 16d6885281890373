import { readonly, ref, watch } from 'vue'
import { CHAT_APP_ID } from '@/apps/chat/data/chat-state'
import { errorSentence } from '@/core/error-sentence'
import { enterChatAtSavedTail } from '@/core/root/enter-chat-at-saved-tail'
import { forgetWith } from '@/core/session/forgetting'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { addTemplateFriend } from '../data/tuijian-api'
import { isFriend, templateIdOf, type TuijianItem } from '../data/tuijian-item'

const LOCK_MS = 10_000
/** Going back had no effect when the page is still there by then. */
const LEAVING_MS = 120
const CHAT_MISSING = '创建成功，但未返回聊天会话'

/** Whose invitation is on its way. One at a time in the whole phone. */
const addingTemplateId = ref('')
const friendActionError = ref('')
let lockTimer: ReturnType<typeof setTimeout> | undefined
let watchesRoute = false

function lock(templateId: string): void {
  clearTimeout(lockTimer)
  addingTemplateId.value = templateId
  lockTimer = templateId ? setTimeout(() => lock(''), LOCK_MS) : undefined
}

forgetWith('persona', () => {
  lock('')
  friendActionError.value = ''
})

export interface ChatEntrySource {
  appId: 'tuijian'
  action: 'open_chat' | 'add_friend'
  templateId?: string | null
  characterId?: string | null
}

/** Adds somebody as a friend, or opens the chat with a friend. */
export function useTuijianFriendAction() {
  const { navigate, goBack, currentRoute, routeStack } = useShellNavigation()
  if (!watchesRoute) {
    watchesRoute = true
    watch(
      () => currentRoute.value.appId,
      (appId) => appId !== 'tuijian' && lock(''),
    )
  }

  function openWechatConversation(
    conversationLocalId: string,
    entrySource: ChatEntrySource = { appId: 'tuijian', action: 'open_chat' },
  ): void {
    if (!conversationLocalId) throw new Error(CHAT_MISSING)
    const open = () => navigate(CHAT_APP_ID, 'ChatRoom', { conversationLocalId, entrySource })
    if (entrySource.action === 'add_friend') return open()
    const page = currentRoute.value.routeKey
    void enterChatAtSavedTail(conversationLocalId)
      .catch(() => undefined)
      .then(() => currentRoute.value.routeKey === page && open())
  }

  /** From a page that has done its work: Back from the chat doesn't lead there again. */
  function openWechatConversationAfterLeaving(conversationLocalId: string): void {
    if (!conversationLocalId) throw new Error(CHAT_MISSING)
    const left = currentRoute.value.routeKey
    let hasOpened = false
    const open = () => {
      if (hasOpened) return
      hasOpened = true
      window.removeEventListener('popstate', openSoon)
      openWechatConversation(conversationLocalId)
    }
    // The navigator takes the step back first.
    const openSoon = () => queueMicrotask(open)
    if (routeStack.value.length <= 1) return open()
    window.addEventListener('popstate', openSoon)
    goBack()
    setTimeout(() => currentRoute.value.routeKey === left && open(), LEAVING_MS)
  }

  /** True when a chat opens. The row itself learns that the two are friends now. */
  async function addOrOpenTuijianFriend(item: TuijianItem): Promise<boolean> {
    if (addingTemplateId.value) return false
    const templateId = templateIdOf(item)
    if (isFriend(item) && item.conversationLocalId) {
      const { conversationLocalId, friendCharacterId = null } = item
      const source = {
        appId: 'tuijian',
        action: 'open_chat',
        templateId,
        characterId: friendCharacterId,
      } as const
      openWechatConversation(conversationLocalId, source)
      return true
    }
    friendActionError.value = templateId ? '' : '角色模板缺失，请刷新后重试'
    if (!templateId) return false
    lock(templateId)
    const page = currentRoute.value.routeKey
    try {
      const { conversationLocalId, characterId } = await addTemplateFriend(templateId)
      Object.assign(item, { friendshipState: 'friends', conversationLocalId, friendCharacterId: characterId })
      if (!conversationLocalId) throw new Error(CHAT_MISSING)
      // Whoever has gone on meanwhile isn't called back.
      if (currentRoute.value.routeKey !== page) lock('')
      else
        openWechatConversation(conversationLocalId, {
          appId: 'tuijian',
          action: 'add_friend',
          templateId,
          characterId,
        })
      return true
    } catch (error) {
      friendActionError.value = errorSentence(error)
      lock('')
      return false
    }
  }

  return {
    addingTemplateId: readonly(addingTemplateId),
    friendActionError: readonly(friendActionError),
    addOrOpenTuijianFriend,
    openWechatConversation,
    openWechatConversationAfterLeaving,
  }
}
