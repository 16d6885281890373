import { prepareAvatarFile } from '@/characters/data/prepare-avatar-file'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { uploadImage } from '@/ui/media/upload-image'

/** A character that is asked for again, since its answer was lost, has to be the same one: with the same picture. */
const objectKeys = new WeakMap<File, string>()

export async function uploadAvatar(file: File | null): Promise<string | null> {
  if (!file) return null
  try {
    const known = objectKeys.get(file)
    const objectKey = known ?? (await uploadImage(prepareAvatarFile(file), 'tuijian-avatar')).objectKey
    objectKeys.set(file, objectKey)
    return objectKey
  } catch (error) {
    throw new Error(imagePickErrorText(error, '头像上传失败，请换一张图片'), { cause: error })
  }
}
