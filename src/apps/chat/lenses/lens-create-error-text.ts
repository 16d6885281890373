/**
 * Turns a failed lens creation into a sentence for the user by looking for known codes anywhere in
 * the error's message.
 */
const TEXTS: [code: string, text: string][] = [
  ['image_rejected', '这张图片暂时不能用作镜头，请换一张'],
  ['object_key_not_owned', '照片已失效，请重新选择'],
  ['invalid_object_key', '照片已失效，请重新选择'],
  ['image_copy_failed', '图片处理失败，请重试'],
  ['image_describe_failed', '没有识别出镜头风格，请换一张'],
  ['invalid_user_image_lens', '镜头信息有误，请重试'],
]

/**
 * Fractions are cut and negative limits become 0, so 3.9 shows as 3.
 */
export const lensLimitText = (lensMax: number): string =>
  `最多保存 ${Math.max(0, Math.trunc(lensMax))} 个镜头，请先删除一个`

export function lensCreateErrorText(error: unknown, lensMax: number): string {
  const message = error instanceof Error ? error.message : String(error)
  if (message.includes('user_image_lens_limit')) return lensLimitText(lensMax)
  return TEXTS.find(([code]) => message.includes(code))?.[1] ?? '创建镜头失败，请重试'
}
