import { ref } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { copyTextToClipboard } from '@/platform/copy-text-to-clipboard'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

/** Work on packages, one at a time; what goes wrong is told above the page. */
export function usePackageTask() {
  const { characterId } = useEffectiveMask()
  const errorText = ref('')
  const isBusy = ref(false)

  /** False when it failed. */
  async function run(work: () => Promise<unknown>): Promise<boolean> {
    if (isBusy.value) return false
    isBusy.value = true
    try {
      await work()
      errorText.value = ''
      return true
    } catch (error) {
      errorText.value = errorSentence(error)
      return false
    } finally {
      isBusy.value = false
    }
  }

  /** For what belongs to the identity that the user acts as. */
  async function runFor(work: (characterId: string) => Promise<unknown>): Promise<boolean> {
    const identity = characterId.value
    if (identity) return run(() => work(identity))
    errorText.value = '请先选择当前身份'
    return false
  }

  async function copyCode(code: string): Promise<boolean> {
    const isCopied = await copyTextToClipboard(code)
    showCwGlobalToast(isCopied ? '已复制' : '复制失败')
    return isCopied
  }

  return { characterId, errorText, isBusy, run, runFor, copyCode }
}
