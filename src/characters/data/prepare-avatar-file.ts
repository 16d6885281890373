const MAX_BYTES = 2 * 1024 * 1024

/** The picked picture under a name that the server takes; a refusal carries the text for the user. */
export function prepareAvatarFile(file: File): File {
  if (!file.type.startsWith('image/')) throw new Error('请选择图片')
  if (file.size > MAX_BYTES) throw new Error('图片过大，请换一张')
  const base = file.name.replace(/\.[^.]*$/, '') || 'avatar'
  return new File([file], `${base}.jpg`, { type: file.type || 'image/jpeg' })
}
