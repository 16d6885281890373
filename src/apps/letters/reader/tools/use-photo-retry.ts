/*
 * Asks again for a reply to the letter on the page and tells the reader when it still doesn't
 * come. A retry runs one at a time and is tied to the mark taken at its start, so an outcome for a
 * former letter is dropped. On success the letter is read anew before any message is set.
 */
import { computed, ref } from 'vue'
import { showBatteryInsufficientBanner } from '@/core/notices/global-action-banner'
import { isCapsule } from '../letter-view'
import type { Reading } from '../use-reading'
import { codeOf } from './error-code'

const NOT_UNDERSTOOD_TEXT = '照片还没看懂，请再试一次'

/** An answer that waits because the character couldn't make out the photo. */
export function usePhotoRetry(reading: Reading) {
  const { letter, errorText, isActive } = reading
  const isRetrying = ref(false)
  reading.onReset(() => (isRetrying.value = false))

  async function retry(): Promise<void> {
    reading.isImmersive.value = false
    const id = letter.value?.letterPublicId
    if (!id || isRetrying.value) return
    const isCurrent = reading.mark()
    isRetrying.value = true
    errorText.value = ''
    try {
      const { replyPending } = await reading.actions.retryReply(id)
      if (!isCurrent()) return
      if (isActive.value) await reading.refresh()
      // Checked a second time because the refresh is another wait, during which the letter may
      // have changed. A reply still pending counts as not understood, though the call itself
      // succeeded.
      if (isCurrent() && replyPending) errorText.value = NOT_UNDERSTOOD_TEXT
    } catch (error) {
      if (!isCurrent()) return
      if (codeOf(error) === 'battery_insufficient') showBatteryInsufficientBanner()
      else errorText.value = NOT_UNDERSTOOD_TEXT
    } finally {
      if (isCurrent()) isRetrying.value = false
    }
  }

  return {
    isRetrying,
    retry,
    /** When no answer will come. */
    endText: computed(() => {
      if (!letter.value?.replyEndedWithoutLetter) return ''
      return isCapsule(letter.value) ? '暂时没有回音' : '本次未生成回信'
    }),
  }
}
