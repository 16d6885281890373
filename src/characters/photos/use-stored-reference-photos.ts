import { shallowRef } from 'vue'
import type { UploadedMedia } from '@/characters/data/characters-api'
import type { ReferencePhotoList } from '@/characters/data/reference-photo-list'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { referencePhotoSaveErrorText } from './photo-save-error-text'
import { applyReviewRevertedPhotos } from './review-withdrawal'
import { useReferencePhotoDraft } from './use-reference-photo-draft'

const NOT_LOADED = '照片暂时没有加载出来'
const keysOf = (photos: readonly UploadedMedia[]) => photos.map(({ objectKey }) => objectKey)

/** The reference photos of a character that exists: loaded, arranged by the user, saved as a whole. */
export function useStoredReferencePhotos(options: {
  characterId: () => string
  locked?: () => boolean
  /** The list as the server has it now, after each load and save. */
  onStored?: (photos: readonly UploadedMedia[]) => void
}) {
  const rest = useCharactersRest()
  const items = shallowRef<UploadedMedia[]>([])
  /** The keys as last loaded or saved. */
  const baseline = shallowRef<string[]>([])
  let generation = 0
  const draft = useReferencePhotoDraft({ items, generation: () => generation, locked: options.locked })

  function adopt({ photos, photoMax }: ReferencePhotoList): void {
    items.value = photos.map(({ objectKey, url }) => ({ objectKey, url }))
    baseline.value = keysOf(items.value)
    draft.photoMax.value = photoMax
    draft.ready.value = true
    draft.error.value = ''
    options.onStored?.(items.value)
  }

  async function load(): Promise<void> {
    const own = ++generation
    const id = options.characterId().trim()
    if (!id) return
    const stored = await rest.listCharacterReferencePhotos(id).catch(() => null)
    if (generation !== own) return
    if (stored) return adopt(stored)
    draft.ready.value = false
    draft.error.value = NOT_LOADED
  }

  const isChanged = () => draft.ready.value && keysOf(items.value).join('\n') !== baseline.value.join('\n')

  /** Waits for what is still uploading. Returns what is wrong, or an empty text. */
  async function settle(): Promise<string> {
    return (await draft.whenIdle()) ? '' : draft.error.value || '照片没有上传完，请重试'
  }

  /** Stores the list when it has changed. Returns what is wrong, or an empty text. */
  async function save(): Promise<string> {
    if (!isChanged()) return ''
    try {
      const stored = await rest.replaceCharacterReferencePhotos(
        options.characterId().trim(),
        keysOf(items.value),
      )
      generation++
      adopt(stored)
      return ''
    } catch (error) {
      return referencePhotoSaveErrorText(error)
    }
  }

  /** After a review: its photos go, the user's unsaved ones stay. */
  async function takeOutWithdrawn(): Promise<void> {
    const own = generation
    const stored = await rest.listCharacterReferencePhotos(options.characterId().trim()).catch(() => null)
    if (!stored || generation !== own) return
    if (!draft.ready.value) return adopt(stored)
    const left = applyReviewRevertedPhotos(items.value, baseline.value, stored.photos)
    items.value = left.items
    baseline.value = left.baseline
    draft.photoMax.value = stored.photoMax
    options.onStored?.(stored.photos)
  }

  return { ...draft, load, settle, save, takeOutWithdrawn }
}
