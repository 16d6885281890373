/*
 * Sends a deletion, settles whether it took effect, then tells the user, signals the character
 * list and leaves the page. A rejected request isn't final: the character is looked up, and a 404
 * counts as deleted.
 */
import { markDmConversationHistoryOnly } from '@/apps/chat/data/history-only-conversations'
import { errorSentence } from '@/core/error-sentence'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { bumpCharacterListRefresh } from '@/creator/data/character-list-refresh'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

/** Deletes the character that a page shows, and leaves the page. */
export function useCharacterDeletion() {
  const rest = useCharactersRest()
  const { canGoBack, goBack, navigate } = useShellNavigation()
  const isTopPage = useIsTopPage()
  // Shared by all calls of the returned function, so a second tap during a request is dropped.
  let isDeleting = false

  /** Only the answer to the deletion may be lost. */
  async function isGone(id: string): Promise<boolean> {
    // Any other lookup error gives false, so an unclear outcome is reported as a failure with the
    // deletion's own error.
    return rest.getCharacter(id).then(
      () => false,
      (error: { status?: number }) => error.status === 404,
    )
  }

  async function remove(id: string, keepHistory: boolean, conversationLocalId = ''): Promise<void> {
    if (isDeleting) return
    isDeleting = true
    try {
      await rest.deleteCharacter(id, { keepHistory }).catch(async (error: unknown) => {
        if (!(await isGone(id))) throw error
      })
      showCwGlobalToast('角色已删除')
      if (!keepHistory && conversationLocalId) markDmConversationHistoryOnly(conversationLocalId)
      bumpCharacterListRefresh()
      // The user may have moved on during the request; going back would then close another page.
      if (!isTopPage.value) return
      if (canGoBack()) goBack()
      else navigate('tuijian', 'Layout', { initialTab: 'mine' })
    } catch (error) {
      showCwGlobalToast(errorSentence(error, '删除失败'))
    } finally {
      isDeleting = false
    }
  }

  return remove
}
