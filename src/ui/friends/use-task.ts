import { readonly, ref } from 'vue'
import { useDialog } from '@/ui/dialog/use-dialog'
import { wechatErrorText } from '@/apps/chat/data/rules/error-text'

/** One piece of work at a time. The user is told when it fails. */
export function useTask() {
  const { alert } = useDialog()
  const isRunning = ref(false)

  /** False when it failed, or when another one still runs. */
  async function run(work: () => Promise<unknown>, failure: string): Promise<boolean> {
    if (isRunning.value) return false
    isRunning.value = true
    let error: unknown = null
    const isDone = await work().then(
      () => true,
      (reason: unknown) => {
        error = reason
        return false
      },
    )
    isRunning.value = false
    if (!isDone) await alert(wechatErrorText(error, failure))
    return isDone
  }

  return { isRunning: readonly(isRunning), run }
}
