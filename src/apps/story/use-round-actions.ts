/*
 * Offers the actions for the round on show: choosing a line, sending one's own, rewriting,
 * deleting or retrying. Each action goes to the story store and reports failure in a dialog. The
 * flags set here are released either by a failed call or by the store's loading flag turning
 * false, which the watcher follows.
 */
import { computed, ref, watch } from 'vue'
import { useDraft } from '@/core/drafts'
import { useStory } from '@/core/root/use-story'
import { newClientId } from '@/platform/client-ids'
import { useDialog } from '@/ui/dialog/use-dialog'
import { failureText } from './failure-text'

/** The key of a line that the user wrote instead of choosing one. */
const OWN_LINE = 'user_custom'

/** What the user can do with the round that is shown; all of it lasts until the next one is there. */
export function useRoundActions() {
  const { state, actions } = useStory()
  const { alert, confirmDanger } = useDialog()
  const chosenKey = ref<string | null>(null)
  const ownLine = ref('')
  const isBusy = ref(false)

  watch(
    () => state.value.loading,
    (loading) => {
      // The end of loading releases both locks, whether the round came or failed. The typed line
      // is left alone, so a failed send doesn't lose it.
      if (loading) return
      chosenKey.value = null
      isBusy.value = false
    },
  )
  useDraft(ownLine, () => (state.value.currentRoundId ? `story:${state.value.currentRoundId}` : ''))

  const canChange = computed(() => {
    const { storySessionId, currentRoundIndex, currentRoundId, loading, currentGeneration } = state.value
    return (
      Boolean(storySessionId && currentRoundId) &&
      currentRoundIndex >= 1 &&
      !loading &&
      currentGeneration.status !== 'failed'
    )
  })

  const tell = (error: unknown): void => void alert({ title: failureText(error, '操作失败') })

  async function choose(optionKey: string, optionText: string): Promise<void> {
    // The round id is taken before the call, to be compared with the live one once the answer is
    // there.
    const { storySessionId, currentRoundIndex, currentRoundId, loading } = state.value
    // A chosen key also serves as the lock: a second tap is ignored until the first has failed or
    // loading has ended.
    if (!storySessionId || loading || chosenKey.value) return
    chosenKey.value = optionKey
    try {
      const choice = { optionText, clientChoiceId: newClientId() }
      await actions.selectStoryOption(storySessionId, currentRoundIndex, optionKey, choice)
      // The next round may be faster than the answer, and hold a line of its own.
      if (state.value.currentRoundId === currentRoundId) ownLine.value = ''
    } catch (error) {
      chosenKey.value = null
      tell(error)
    }
  }

  async function run(work: () => Promise<unknown>, title?: string, confirmText?: string): Promise<void> {
    if (isBusy.value) return
    // Without a title nothing is asked. The busy flag is set only after consent, so a cancelled
    // dialog leaves nothing to undo.
    if (title && !(await confirmDanger({ title, confirmText, cancelText: '取消' }))) return
    isBusy.value = true
    try {
      await work()
    } catch (error) {
      // Only failure clears the flag here; after success it stays until the watcher sees loading
      // end.
      isBusy.value = false
      tell(error)
    }
  }

  return {
    chosenKey,
    ownLine,
    ownKey: OWN_LINE,
    isBusy,
    canChange,
    choose,
    sendOwnLine: () => ownLine.value.trim() && choose(OWN_LINE, ownLine.value.trim()),
    writeAgain: () => run(() => actions.regenerateCurrentRound(), '重新生成这一轮？', '重试'),
    remove: () => run(() => actions.deleteCurrentRound(), '删除这一轮？', '删除'),
    goOn: () => run(() => actions.regenerateCurrentRound()),
    retry: () => run(() => actions.retryGeneration()),
  }
}
