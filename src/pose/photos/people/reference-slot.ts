/*
 * Reads a person's stored photos into a slot and replaces the shown photo with a picked file.
 * Replacing goes through normalizing, uploading, merging the keys and storing the list, and the
 * slot is then refreshed from what the server stored. Each asynchronous step turns its failure
 * into words for the user, unless the page has been left.
 */
import type { ReferencePhotoList } from '@/characters/data/reference-photo-list'
import { setReferencePhotoPresence } from '@/characters/data/reference-photo-presence'
import { referencePhotoSaveErrorText } from '@/characters/photos/photo-save-error-text'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { isTrustedPictureUrl } from '@/platform/picture-address'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { normalizePickedImage } from '@/ui/media/normalize-picked-image'
import { uploadImage } from '@/ui/media/upload-image'
import { unlessLeft } from '../jobs/left-page'
import { mergeReferenceKeys } from './merge-reference-keys'

/** One person's reference photos, of which the composer shows one. */
export interface ReferenceSlot {
  characterId: string
  keys: string[]
  photoMax: number
  shownKey: string
  /** Of the shown one; empty when there is none. */
  url: string
}

/**
 * Shows the first photo whose address passes isTrustedPictureUrl. Photos that don't pass still
 * keep their keys, so that storing the list again doesn't lose them.
 */
export function readReferenceSlot(characterId: string, list: ReferencePhotoList): ReferenceSlot {
  const photos = list.photos.map((photo) => ({ objectKey: photo.objectKey.trim(), url: photo.url.trim() }))
  const shown = photos.find(({ url }) => isTrustedPictureUrl(url))
  return {
    characterId,
    keys: photos.flatMap(({ objectKey }) => objectKey || []),
    photoMax: list.photoMax,
    shownKey: shown?.objectKey ?? '',
    url: shown?.url ?? '',
  }
}

/** Fails with words for the user. */
export async function replaceReference(
  slot: ReferenceSlot,
  file: File,
  signal: AbortSignal,
): Promise<string> {
  // The order of wrapping matters: the inner catch puts the failure into words, and unlessLeft
  // outside it replaces them with the page's own error once the signal has fired.
  const step = async <T>(work: () => Promise<T>, say: (error: unknown) => string): Promise<T> =>
    unlessLeft(signal, () =>
      work().catch((error: unknown) => {
        throw new Error(say(error), { cause: error })
      }),
    )

  if (!file.type.startsWith('image/')) throw new Error('请选择图片')
  const image = await step(
    () => normalizePickedImage(file),
    (error) => imagePickErrorText(error, '请选择图片'),
  )
  const { objectKey } = await step(
    () => uploadImage(image, undefined, { signal }),
    (error) => imagePickErrorText(error, '图片上传失败，请换一张图片'),
  )
  const keys = mergeReferenceKeys(slot, objectKey)
  // The new key leads the merged list, so an empty result means that photoMax leaves no room at
  // all.
  if (!keys.length) throw new Error('照片超过上限，请先删掉几张')
  const stored = await step(
    () => useCharactersRest().replaceCharacterReferencePhotos(slot.characterId, keys),
    referencePhotoSaveErrorText,
  )
  setReferencePhotoPresence(slot.characterId, stored.photos.length > 0)
  // Changed in place because the caller holds on to this object; the next replacement must merge
  // with the keys stored now.
  Object.assign(slot, readReferenceSlot(slot.characterId, stored))
  // Empty when none of the stored addresses can be shown.
  if (!slot.url) throw new Error('照片没有保存，请重试')
  return slot.url
}
