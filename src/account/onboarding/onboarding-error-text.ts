/*
 * Chooses the sentence shown when creating the first persona fails. Codes particular to this form
 * are matched here, and the rest is left to `readableErrorText`.
 */
import { readableErrorText } from '@/characters/data/readable-error-text'

export const BASIS_MISSING_TEXT = '身份基础资料还没准备好，请稍后再试'

/** Why the first persona couldn't be created, in the user's words. */
export function onboardingCreateErrorText(message: string, roleSummaryMaxLength: number): string {
  const fallback = '创建失败，请稍后再试'
  if (!message) return fallback
  // Matched with `includes` because a code can follow a status, as in `400
  // worldbook_id_required_for_persona`.
  if (message.includes('display_name_required')) return '请输入昵称'
  if (message.includes('worldbook_id_required_for_persona')) return BASIS_MISSING_TEXT
  if (message.includes('object_key_not_owned')) return '头像上传归属校验失败，请重试'
  return readableErrorText(message, { fallback, roleSummaryMaxLength })
}
