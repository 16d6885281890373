import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImage } from '@/ui/media/pick-image'
import { uploadImage } from '@/ui/media/upload-image'

/** A small picture of the user's, uploaded. '' when the user chose none; fails with what the user reads. */
export async function pickIcon(unreadable = '图片无法读取，请换一张图片'): Promise<string> {
  let fallback = unreadable
  try {
    const file = await pickImage({ source: 'prompt', targetBytes: 256 * 1024, maxEdge: 512 })
    if (!file) return ''
    fallback = '图片上传失败，请换一张图片'
    return (await uploadImage(file, 'icon')).url
  } catch (error) {
    throw new Error(imagePickErrorText(error, fallback))
  }
}
