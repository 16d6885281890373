import { ref, shallowRef } from 'vue'
import { useTimer } from './use-timer'

const RESULT_MS = 2000
const NOTICE_MS = 3000

/** The short lines over a photo: what came of an action, and what was so before it. */
export function usePhotoLines() {
  const result = shallowRef<{ text: string; check: boolean } | null>(null)
  const notice = ref('')
  const resultTimer = useTimer()
  const noticeTimer = useTimer()

  function clearResult(): void {
    resultTimer.stop()
    result.value = null
  }

  function clearNotice(): void {
    noticeTimer.stop()
    notice.value = ''
  }

  return {
    result,
    notice,
    clearResult,
    clearNotice,
    showResult(text: string, check: boolean): void {
      clearNotice()
      result.value = { text, check }
      resultTimer.start(RESULT_MS, clearResult)
    },
    showNotice(text: string): void {
      notice.value = text
      noticeTimer.start(NOTICE_MS, clearNotice)
    },
  }
}
