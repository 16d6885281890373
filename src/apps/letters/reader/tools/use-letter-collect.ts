/*
 * Puts the open letter into the notebook through the shared collect helper and adds the reader's
 * own conditions: the letter has to be fully opened, and one request runs at a time. The collect
 * bar and the folder sheet are put away on a reset and when the page is no longer on top.
 */
import { ref, watch } from 'vue'
import { useCollectToNotebook } from '@/ui/collect/use-collect-to-notebook'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { Reading } from '../use-reading'
import { letterCollectInput } from './letter-collect-input'

export function useLetterCollect(reading: Reading) {
  const { letter, isActive, isTopPage } = reading
  const isBusy = ref(false)
  /** Whoever has left the letter isn't told any more. */
  const say = (text: string): true => {
    if (isActive.value) showCwGlobalToast(text)
    return true
  }
  const notebook = useCollectToNotebook({
    resolveInput() {
      const input = letter.value && letterCollectInput(letter.value)
      return input ? { ok: true, input } : { ok: false, error: '请先展开信件' }
    },
    onCollectFailed: say,
    onAlreadyCollected: say,
  })

  function putAway(): void {
    notebook.hideCollectBar()
    notebook.collectFolderSheetOpen.value = false
  }
  reading.onReset(() => {
    putAway()
    isBusy.value = false
  })
  watch(isTopPage, (isTop) => {
    if (!isTop) putAway()
  })

  async function collect(): Promise<void> {
    if (!letter.value || isBusy.value || reading.motion.phase.value !== 'opened') return
    reading.isImmersive.value = false
    const isCurrent = reading.mark()
    isBusy.value = true
    await notebook.collect(letter.value.letterPublicId)
    if (!isActive.value || !isCurrent()) putAway()
    // After a reset the flag may already belong to a newer request, so an outdated one leaves it
    // alone.
    if (isCurrent()) isBusy.value = false
  }

  return { ...notebook, isBusy, collect }
}
