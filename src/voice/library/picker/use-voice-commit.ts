/*
 * Writes the chosen voice or language into the route props of the page that asked for it. A voice
 * commit then waits for that page's answer, matched by token, before it reports the result and
 * goes back. Only one such wait runs at a time, and disposal ends it through the shared pending
 * token.
 */
import { onScopeDispose, ref } from 'vue'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import {
  buildLanguageOnlyCommitProps,
  buildVoiceCommitProps,
  resolveVoiceSelectionCommit,
  waitForVoiceSelectionCommit,
} from '@/ui/chat/voice-selection-commits'
import { rememberPlace } from '@/ui/friends/friend-navigation'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

/** Hands the choice to the page that asked for it, which then saves it. */
export function useVoiceCommit(opener: () => { routeKey: string; ownerId?: string | null }) {
  const { goBack, patchRouteProps } = useShellNavigation()
  const isCommitting = ref(false)
  let pendingToken = 0
  let isLeft = false

  onScopeDispose(() => {
    isLeft = true
    // Without this the commit would go on waiting for an answer after its screen has gone.
    resolveVoiceSelectionCommit(pendingToken, false)
  })

  async function commitVoice(voiceId: string | null): Promise<void> {
    const { routeKey, ownerId } = opener()
    if (!routeKey || isCommitting.value || isLeft) return
    const isStillHere = rememberPlace()
    const props = buildVoiceCommitProps(voiceId, { ownerId })
    const token = props.voiceSelectionCommitToken
    isCommitting.value = true
    pendingToken = token
    try {
      // The wait is set up before the props are patched, so an answer that comes during the patch
      // finds it.
      const answer = waitForVoiceSelectionCommit(token)
      if (!patchRouteProps(routeKey, props)) {
        // No page took the props, so the wait is settled here; `finally` still frees the next
        // commit.
        resolveVoiceSelectionCommit(token, false)
        showCwGlobalToast('保存选择失败，请重试')
        return
      }
      const isSaved = await answer
      if (isLeft) return
      showCwGlobalToast(isSaved ? '保存成功' : '保存失败，请重试')
      if (isSaved && isStillHere()) goBack()
    } finally {
      pendingToken = 0
      isCommitting.value = false
    }
  }

  /** Changes what the character speaks; nobody answers. */
  function commitLanguage(label: string): boolean {
    const { routeKey, ownerId } = opener()
    const isHandedOver = patchRouteProps(routeKey, buildLanguageOnlyCommitProps(label, ownerId))
    if (!isHandedOver) showCwGlobalToast('修改失败，请重试')
    return isHandedOver
  }

  return { isCommitting, commitVoice, commitLanguage }
}
