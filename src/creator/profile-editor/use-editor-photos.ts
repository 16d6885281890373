import { prepareAvatarFile } from '@/characters/data/prepare-avatar-file'
import type { ReferencePhotoList } from '@/characters/data/reference-photo-list'
import { referencePhotoSaveErrorText } from '@/characters/photos/photo-save-error-text'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { uploadImage } from '@/ui/media/upload-image'
import type { PortraitDraft } from '../stages/portrait/portrait-draft'

export const PHOTOS_NOT_LOADED = '照片暂时没有加载出来，这次没有改照片'

const uploads = new WeakMap<File, string>()

/** The key of a picked picture. Trying again sends the same one, so that the server knows the repeat. */
export async function uploadPickedPicture(file: File, name: string): Promise<string> {
  const known = uploads.get(file)
  if (known) return known
  try {
    const { objectKey } = await uploadImage(prepareAvatarFile(file), name)
    uploads.set(file, objectKey)
    return objectKey
  } catch (error) {
    throw new Error(imagePickErrorText(error, '图片上传失败，请换一张图片'), { cause: error })
  }
}

/** A character's reference photos, of which the editor shows and changes the first. */
export function useEditorPhotos(portrait: PortraitDraft, characterId: () => string) {
  const rest = useCharactersRest()
  let stored: ReferencePhotoList['photos'] | null = null

  const isChanged = (): boolean => portrait.photoFile !== null || portrait.photoObjectKey !== ''
  const showStored = (): void => portrait.setPreviewUrl('photo', stored?.[0]?.url ?? '')

  /** False as long as nobody knows which photos there are: saving would drop them. */
  async function load(): Promise<boolean> {
    try {
      stored = (await rest.listCharacterReferencePhotos(characterId())).photos
      if (!isChanged()) showStored()
    } catch (error) {
      console.warn('[creator] the reference photos could not be loaded', error)
    }
    return stored !== null
  }

  /** Puts the new photo in front of the others. */
  async function save(id: string): Promise<void> {
    const { photoFile, photoObjectKey } = portrait
    const first = photoFile ? await uploadPickedPicture(photoFile, 'character-photo') : photoObjectKey
    const others = stored?.slice(1).map(({ objectKey }) => objectKey) ?? []
    const keys = [...new Set([first, ...others])].filter(Boolean)
    try {
      stored = (await rest.replaceCharacterReferencePhotos(id, keys)).photos
    } catch (error) {
      throw new Error(referencePhotoSaveErrorText(error), { cause: error })
    }
    showStored()
  }

  return {
    isChanged,
    showStored,
    load,
    ensureLoaded: (): Promise<boolean> => (stored ? Promise.resolve(true) : load()),
    save,
  }
}
