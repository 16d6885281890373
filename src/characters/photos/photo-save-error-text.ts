/** What the user reads when the server refuses a list of reference photos. */
export function referencePhotoSaveErrorText(error: unknown): string {
  const message = error instanceof Error ? error.message : String(error ?? '')
  if (message.includes('reference_photo_max')) return '照片超过上限，请先删掉几张'
  if (/object_key|duplicate_reference_photo/.test(message)) return '有照片不能保存，请删掉后重试'
  return '照片没有保存，请重试'
}
