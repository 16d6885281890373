/*
 * Runs the feedback form: a drafted text, attached images, and a `submit` that checks, asks if
 * need be, sends and then clears. `submit` takes the trimmed text once and uses it for both the
 * check and the sending, so edits made meanwhile don't slip in. A refused sending shows a toast
 * and leaves text and images for another try.
 */
import { computed, ref } from 'vue'
import { useDraft } from '@/core/drafts'
import { errorSentence } from '@/core/error-sentence'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { precheckFeedback, submitFeedback } from './feedback-api'
import { useAttachedImages } from '@/ui/media/use-attached-images'

const MIN_LENGTH = 3
export const MAX_FEEDBACK_LENGTH = 500

export function useFeedbackForm(initialContent: string, onSent: () => Promise<void>) {
  const { confirm } = useDialog()
  const text = ref('')
  useDraft(text, () => `feedback:${initialContent}`)
  // Comes after `useDraft`, so text already put there wins and the initial content only fills an
  // empty field.
  text.value ||= initialContent.trim()
  const attached = useAttachedImages(3)
  // Spans the whole attempt, the question included, and blocks a second one. `isSending` covers
  // only the part after the user has agreed.
  const isSubmitting = ref(false)
  const isSending = ref(false)
  const content = computed(() => text.value.trim())
  // Counts after trimming: 'ab ' has 2 and is too short, while 3 and 500 both pass.
  const isValid = computed(
    () => content.value.length >= MIN_LENGTH && content.value.length <= MAX_FEEDBACK_LENGTH,
  )

  /** The server may know a reason to think twice. Without its answer the text goes out. */
  async function isMeant(said: string): Promise<boolean> {
    const { hit, dialog } = await precheckFeedback(said).catch(() => ({ hit: false, dialog: undefined }))
    if (!hit || !dialog) return true
    return confirm({
      title: dialog.title || '提示',
      message: dialog.body,
      confirmText: dialog.primaryText || '仍要提交',
      cancelText: dialog.secondaryText || '先不提交',
    })
  }

  async function submit(): Promise<void> {
    if (!isValid.value || isSubmitting.value) return
    isSubmitting.value = true
    const said = content.value
    try {
      // Leaving here still runs `finally`, which frees the form, and the text stays.
      if (!(await isMeant(said))) return
      isSending.value = true
      await submitFeedback(said, attached.images.value)
      showCwGlobalToast('已提交，小客服会尽快回复')
      text.value = ''
      attached.clear()
      await onSent()
    } catch (error) {
      showCwGlobalToast(errorSentence(error, '提交失败'))
    } finally {
      isSubmitting.value = false
      isSending.value = false
    }
  }

  return { text, attached, isValid, isSubmitting, isSending, submit }
}
