/*
 * Switches the letter on the page between its own text and a translation. `text` prefers what this
 * visit fetched over what the record already carries, and `toggle` asks for a translation only
 * when both are empty. Results are written only while the mark taken before the request still
 * holds.
 */
import { computed, ref } from 'vue'
import type { Reading } from '../use-reading'
import { codeOf } from './error-code'

export function useLetterTranslation(reading: Reading) {
  const { letter, errorText } = reading
  const fetched = ref('')
  const isShown = ref(false)
  const isBusy = ref(false)
  reading.onReset(() => {
    fetched.value = ''
    isShown.value = isBusy.value = false
  })

  const text = computed(() => fetched.value || letter.value?.translatedBody || '')
  const label = computed(() => {
    if (isBusy.value) return '正在翻译'
    return isShown.value ? '查看原文' : '翻译成中文'
  })

  async function toggle(): Promise<void> {
    reading.isImmersive.value = false
    const shown = letter.value
    if (!shown || shown.locked || isBusy.value) return
    if (text.value) {
      isShown.value = !isShown.value
      return
    }
    const isCurrent = reading.mark()
    isBusy.value = true
    errorText.value = ''
    try {
      const { letterTranslation } = await reading.actions.translate(shown.letterPublicId)
      if (!isCurrent()) return
      // Thrown inside the `try` so that an empty answer ends in the same failure text as a failed
      // call.
      if (!letterTranslation) throw new Error('letter_translation_missing')
      fetched.value = letterTranslation
      isShown.value = true
    } catch (error) {
      if (!isCurrent()) return
      const isPending = codeOf(error) === 'letter_translation_pending'
      errorText.value = isPending ? '翻译正在生成，请稍后再试' : '翻译失败，请重试'
    } finally {
      // A dropped request leaves the flag alone: the reset has already cleared it, and it may now
      // belong to the next letter's request.
      if (isCurrent()) isBusy.value = false
    }
  }

  return {
    text,
    isShown,
    isBusy,
    label,
    isOffered: computed(() => Boolean(letter.value?.canTranslate || text.value)),
    toggle,
  }
}
