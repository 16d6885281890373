/*
 * Saves the shown photo and tells the user how it went. `download` is the careful way in: it looks
 * for the flag of an earlier save and opens the sheet if there is one, while `save` goes ahead
 * without asking. A save holds on to the photo and user it began with, and its `report` compares
 * them with the present ones before it shows anything.
 */
import { onBeforeUnmount, ref, watch } from 'vue'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { getSessionUserId } from '@/core/session/access'
import { meUser } from '@/platform/me-record'
import { LocalStorageAdapter } from '@/platform/storage'
import { explicitMarkForSave } from '@/ui/preview/ai-mark'
import { buildScopedFlagKey, readStorageFlag, writeStorageFlag } from '@/ui/preview/album-saved'
import { normalizePickedImage } from '@/ui/media/normalize-picked-image'
import { saveImageToAlbum } from '@/ui/share/save-image-to-album'
import { isShareMediaAvailable } from '@/ui/share/share-media'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { WriterPortraitPhotoRef } from './portrait-session'

const SAVED = 'velmora.writerPortrait.imageAlbumSaved.'
const FEEDBACK_MS = 2000

interface Feedback {
  text: string
  check: boolean
}

/** Brings the shown photo into the phone's album, or to a browser's downloads. */
export function usePortraitSaving(photo: () => WriterPortraitPhotoRef | null) {
  const { fetchWriterPortraitPhoto } = useCharactersRest()
  const store = new LocalStorageAdapter()
  /** Albums know no vector pictures. */
  async function loadPhoto(objectKey: string): Promise<Blob> {
    const photo = await fetchWriterPortraitPhoto(objectKey)
    // The conversion takes a File, so the blob is wrapped in one, with an empty name.
    return photo.type === 'image/svg+xml'
      ? normalizePickedImage(new File([photo], '', { type: photo.type }))
      : photo
  }
  const isSaving = ref(false)
  /** The photo is in the album already: asks whether once more. */
  const isSavedSheetOpen = ref(false)
  const feedback = ref<Feedback | null>(null)
  let fading: ReturnType<typeof setTimeout> | undefined
  let isGone = false

  function show(next: Feedback | null): void {
    // Without this the timer of an earlier message would take the new one away too soon.
    clearTimeout(fading)
    feedback.value = next
    if (next) fading = setTimeout(() => (feedback.value = null), FEEDBACK_MS)
  }
  // Message and question belong to the photo before, so both go when another is shown.
  watch(photo, () => {
    isSavedSheetOpen.value = false
    show(null)
  })
  onBeforeUnmount(() => {
    isGone = true
    clearTimeout(fading)
  })

  async function save(): Promise<void> {
    const saved = photo()
    if (!saved || isSaving.value) return
    const userId = getSessionUserId()
    const hasAlbum = isShareMediaAvailable()
    // After an unmount or a change of user nothing is said. With no photo shown the text becomes a
    // toast, with another photo it is dropped, and with the same one it appears as feedback.
    const report = (text: string, check = false): void => {
      if (isGone || userId !== getSessionUserId()) return
      const shown = photo()
      if (!shown) showCwGlobalToast(text)
      // Compares the objects themselves, so `photo` must return the same object as long as the
      // photo stays the same.
      if (shown !== saved) return
      isSavedSheetOpen.value = false
      show({ text, check })
    }
    isSaving.value = true
    show(null)
    try {
      const outcome = await saveImageToAlbum(saved.url, {
        explicitMark: explicitMarkForSave(true, meUser.value?.aiExplicitMarkAckAt),
        download: { load: () => loadPhoto(saved.objectKey), basename: 'Ta的照片' },
      })
      if (outcome === 'album') {
        // Written only for the album, so a browser download never leads to the question. It uses
        // the user id from the start and comes before the report, so it is kept even if the user
        // has moved on.
        writeStorageFlag(buildScopedFlagKey(SAVED, userId, saved.objectKey), store)
        report('已保存到系统相册', true)
      } else report('已开始下载')
    } catch {
      report(hasAlbum ? '没能保存到相册' : '没能下载照片')
    } finally {
      isSaving.value = false
    }
  }

  function download(): void {
    const key = buildScopedFlagKey(SAVED, getSessionUserId(), photo()?.objectKey ?? '')
    if (isSaving.value) return
    if (!readStorageFlag(key, store)) return void save()
    show(null)
    isSavedSheetOpen.value = true
  }

  return { isSaving, isSavedSheetOpen, feedback, save, download }
}
