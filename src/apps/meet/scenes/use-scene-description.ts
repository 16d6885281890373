/*
 * Lets the server describe an uploaded picture and hands the text to take, while three refs tell
 * the page about progress, result and cost. describe first makes sure that the notice was shown,
 * then sends its request. Calls are numbered, so an answer that arrives after a newer call or
 * after unmounting is dropped. A failure ends in the battery banner or in tellError, and a
 * cancelled request stays silent.
 */
import { onBeforeUnmount, ref } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { showBatteryInsufficientBanner } from '@/core/notices/global-action-banner'
import { useJianmian } from '@/core/root/use-jianmian'
import { newClientId } from '@/platform/client-ids'
import { LocalStorageAdapter } from '@/platform/storage'
import { useDialog } from '@/ui/dialog/use-dialog'

const EXPLAINED_KEY = 'jianmian.scene_image_explain_ack.v1'
const RESULT_SHOWN_MS = 380
const storage = new LocalStorageAdapter()

function isExplained(): boolean {
  try {
    return storage.getItem(EXPLAINED_KEY) === '1'
  } catch {
    return false
  }
}

/** Has the server put a place's picture into words. */
export function useSceneDescription(take: (description: string) => void, tellError: (text: string) => void) {
  const { actions } = useJianmian()
  const { alert } = useDialog()
  const isDescribing = ref(false)
  const hasResult = ref(false)
  const willCharge = ref(false)
  // Raised by each describe and on unmount. After an await, a call whose own number no longer
  // matches must leave the refs alone.
  let run = 0
  // Filled only while the latest request is out, so unmounting knows whether there is something to
  // cancel.
  let requestId = ''
  let timer: ReturnType<typeof setTimeout> | undefined

  actions.fetchSceneDescribeQuota().then(
    (quota) => (willCharge.value = quota.willCharge),
    () => undefined, // the price shows with the first result
  )

  // False only when the dialog itself fails, and then nothing is sent.
  async function explain(): Promise<boolean> {
    if (isExplained()) return true
    try {
      await alert({
        title: 'Velmora说明',
        message: '将图片转成地点描述，可体验 3 次；超过 3 次后每次消耗 1 个小电池。',
        confirmText: '知道了',
      })
    } catch (error) {
      tellError(friendlyErrorText(error, { fallback: '图片说明加载失败，请重试' }))
      return false
    }
    try {
      storage.setItem(EXPLAINED_KEY, '1')
    } catch {
      // Told again next time.
    }
    return true
  }

  function fail(error: unknown): void {
    // Object() turns null and undefined into an empty object, so reading the fields can't throw
    // and the general text is shown.
    const { code, batteryCompensated } = Object(error) as { code?: string; batteryCompensated?: boolean }
    if (code === 'scene_image_describe_cancelled') return
    if (code === 'battery_insufficient') {
      return showBatteryInsufficientBanner({ body: '充电后可以继续用图片理解生成地点描述。' })
    }
    tellError(`图片理解失败，请重试${batteryCompensated ? '，等额补偿1个' : ''}`)
  }

  async function describe(objectKey: string): Promise<void> {
    const own = ++run
    if (!(await explain()) || own !== run) return
    isDescribing.value = true
    hasResult.value = false
    requestId = newClientId()
    try {
      const result = await actions.describeSceneFromImage({ objectKey, requestId })
      if (own !== run) return
      take(result.description)
      willCharge.value = result.willCharge
      hasResult.value = true
      // hasResult is already true while isDescribing stays on for another 380 ms, which gives the
      // page time to show the finished state.
      timer = setTimeout(() => (isDescribing.value = false), RESULT_SHOWN_MS)
    } catch (error) {
      if (own !== run) return
      isDescribing.value = false
      fail(error)
    } finally {
      if (own === run) requestId = ''
    }
  }

  onBeforeUnmount(() => {
    // Outdates the running call before it is cancelled, so its rejection is not reported to a page
    // that is gone.
    run += 1
    clearTimeout(timer)
    if (requestId) actions.cancelSceneImageDescribe(requestId)
  })

  return { isDescribing, hasResult, willCharge, describe }
}
