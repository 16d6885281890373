import { friendlyErrorText } from '@/core/error-texts'
import { editorSaveErrorText } from './editor-save-error-text'

/** The failure's own words where they are meant for people; a code or a line of English becomes a sentence. */
export function readableErrorText(
  error: unknown,
  options: { fallback?: string; roleSummaryMaxLength?: number } = {},
): string {
  const { fallback = '操作失败，请重试', ...limits } = options
  const message = editorSaveErrorText(error instanceof Error ? error.message : String(error ?? ''), limits)
  if (!message) return ''
  if (!/\p{Script=Han}/u.test(message)) return friendlyErrorText(message, { fallback })
  // What was saved in part names the cause behind a colon.
  return message.replace(
    /：[\x20-\x7e]+$/,
    (cause) => `：${friendlyErrorText(cause, { fallback: '请重试' })}`,
  )
}
