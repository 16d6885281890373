const TEXTS: readonly [code: string, text: string][] = [
  ['battery_insufficient', '电量不足，无法发表'],
  ['media_task_identity_changed', '当前身份已切换，请重新发送'],
  ['wechat_image_confirm_timeout', '发送确认超时，请重试'],
]

/** What the failed photo or post says. */
export function mediaTaskErrorText(error: unknown): string {
  const message = error instanceof Error ? error.message : String(error ?? '')
  return TEXTS.find(([code]) => message.includes(code))?.[1] ?? (message || '图片发送失败')
}
