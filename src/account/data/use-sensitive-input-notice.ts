/*
 * Checks texts before they are sent and holds the notice for a blocked one. A check first drops
 * the old notice and its timer, then either returns true or reports the hit, shows the message and
 * returns false.
 */
import { getCurrentScope, onScopeDispose, readonly, ref } from 'vue'
import { firstBlockedText } from '@/core/guard/classify-sensitive-input'
import { reportSensitiveInputHit } from '@/core/guard/report-sensitive-input-hit'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'

/** The line under an input that may not be sent as it stands; `checkOrNotice` is the crisis gate's own check. */
export function useSensitiveInputNotice({ autoClearMs }: { autoClearMs?: number } = {}) {
  const noticeText = ref('')
  let timer: ReturnType<typeof setTimeout> | undefined

  function clearNotice(): void {
    clearTimeout(timer)
    noticeText.value = ''
  }

  function checkManyOrNotice(texts: readonly string[]): boolean {
    const text = firstBlockedText(texts, 'send')
    // The earlier timer has to stop here, or it would wipe the new notice too soon.
    clearNotice()
    if (text === null) return true
    reportSensitiveInputHit({ hitType: 'block', context: 'send', text })
    noticeText.value = SEND_BLOCKED_MESSAGE
    // Undefined, NaN, Infinity, zero and negative values leave the notice up until the next check
    // or clearNotice.
    if (Number.isFinite(autoClearMs) && autoClearMs! > 0) timer = setTimeout(clearNotice, autoClearMs)
    return false
  }

  if (getCurrentScope()) onScopeDispose(() => clearTimeout(timer))
  return {
    noticeText: readonly(noticeText),
    checkOrNotice: (text: string) => checkManyOrNotice([text]),
    checkManyOrNotice,
    clearNotice,
  }
}
