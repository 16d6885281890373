/**
 * Maps an error of any kind to a sentence for the user: known codes are translated, known
 * sentences pass through, the rest becomes the fallback.
 */
const PREPARE_FAILED = '图片处理失败，请换一张图片'

/** What the user reads when picking, preparing or uploading a picture failed. */
export function imagePickErrorText(error: unknown, fallback = PREPARE_FAILED): string {
  const message = error instanceof Error ? error.message : String(error ?? '')
  if (!message) return fallback
  if (message.includes('尚未登录')) return message
  if (message.includes('battery_insufficient')) return '小电池不足，无法识别多图朋友圈'
  if (/image_pick_too_many|最多还能选择|最多选择/.test(message)) {
    // Takes the number out of the message that `checkPickCount` builds, such as 3 from 最多还能选择 3
    // 张图片.
    const count = /最多还能选择\s*(\d+)\s*张/.exec(message)?.[1]
    return count ? `本次最多还能选择 ${count} 张图片` : '最多只能选择 9 张图片'
  }
  return /图片过大|请选择图片|无法读取|换一张/.test(message) ? message : fallback
}
