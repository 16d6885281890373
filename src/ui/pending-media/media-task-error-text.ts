/*
 * Finds a known code in an error's message and gives its text; any other error goes to
 * errorSentence with a fallback that fits the surface.
 */
import { errorSentence } from '@/core/error-sentence'

const TEXTS: readonly [code: string, text: string][] = [
  ['battery_insufficient', '电量不足，无法发表'],
  ['media_task_identity_changed', '当前身份已切换，请重新发送'],
  ['wechat_image_confirm_timeout', '发送确认超时，请重试'],
]

/** What the failed photo or post says. */
export function mediaTaskErrorText(error: unknown, surface: 'wechat' | 'friendcircle'): string {
  const message = error instanceof Error ? error.message : String(error ?? '')
  // Searched for inside the message, since a refusal may read 'battery_insufficient: low'.
  const known = TEXTS.find(([code]) => message.includes(code))
  return known?.[1] ?? errorSentence(error, surface === 'wechat' ? '图片发送失败' : '发表失败，请稍后重试')
}
