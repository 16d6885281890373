/*
 * Leads one picture through picking, cropping, captioning and saving as a single sticker. The
 * state moves from form through picking to edit and back to form, where canSave opens once there
 * is a crop and a valid caption. raw keeps the picked picture, so the crop can be reopened, while
 * cropped holds the result that save sends. Both carry object URLs that are released when their
 * picture is replaced or dropped.
 */
import { computed, ref, shallowRef } from 'vue'
import { readableErrorText } from '@/characters/data/readable-error-text'
import { decodeImage } from '@/ui/media/decode-image'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { normalizePickedImage } from '@/ui/media/normalize-picked-image'
import { pickImage } from '@/ui/media/pick-image'
import { normalizePickedSticker, type PickedSticker } from './crop/normalize-picked-sticker'
import { isStickerCaption } from './data/sticker-limits'
import { createStickerUploads } from './sticker-uploads'
import { useStickerPacks } from './data/use-sticker-packs'
import { captureInputs } from './editor/capture-inputs'
import { useObjectUrls } from './editor/use-object-urls'
import { useLeaveWhenDone } from './use-leave-when-done'

export type StandaloneStickerState = 'form' | 'picking' | 'gif-rejected' | 'pick-failed' | 'edit'

interface ShownFile {
  file: File
  url: string
}

const ACCEPT = 'image/jpeg,image/png,image/webp'
const SAVE_FAILED = '添加失败，请重试'
/**
 * The name is checked as well, since a File's type can be empty.
 */
const isGif = ({ type, name }: File): boolean => type === 'image/gif' || /\.gif$/i.test(name)

/** From a picture of the user to a single sticker: picked, cut, named and saved. */
export function useStandaloneSticker() {
  const { createUserStandaloneSticker } = useStickerPacks()
  const { rememberPage } = useLeaveWhenDone()
  const urls = useObjectUrls()

  const state = ref<StandaloneStickerState>('form')
  const isSaving = ref(false)
  const errorText = ref('')
  const caption = ref('')
  const raw = shallowRef<(ShownFile & { width: number; height: number }) | null>(null)
  const cropped = shallowRef<ShownFile | null>(null)

  const canSave = computed(
    () =>
      !isSaving.value && state.value === 'form' && cropped.value !== null && isStickerCaption(caption.value),
  )

  // Releases the URLs together with the refs that show them, so that no ref is left pointing at a
  // dead URL.
  function forgetImages(): void {
    urls.releaseAll()
    raw.value = null
    cropped.value = null
  }

  function dropCropped(): void {
    urls.release(cropped.value?.url)
    cropped.value = null
  }

  async function pick(): Promise<void> {
    if (state.value === 'picking' || isSaving.value) return
    state.value = 'picking'
    errorText.value = ''
    try {
      // As it is: made into a photo, a GIF would no longer be known.
      const picked = await pickImage({ source: 'library', accept: ACCEPT, skipNormalize: true })
      // Asked again after the decoding below, so that a finished wait makes no URL and sets no
      // state once urls is gone.
      if (urls.isGone()) return
      // A cancelled pick comes before forgetImages, so the earlier picture and its crop survive
      // it.
      if (!picked) return void (state.value = 'form')
      forgetImages()
      if (isGif(picked)) return void (state.value = 'gif-rejected')
      const file = await normalizePickedImage(picked)
      const { width, height, release } = await decodeImage(file)
      // Only the size is needed here. Releasing comes before the isGone check, so the early return
      // can't skip it.
      release()
      if (urls.isGone()) return
      raw.value = { file, url: urls.make(file), width, height }
      state.value = 'edit'
    } catch (error) {
      forgetImages()
      errorText.value = imagePickErrorText(error, '图片选择失败，请换一张图片')
      state.value = 'pick-failed'
    }
  }

  function takeCropped(file: File): void {
    // Has to come first: it releases the URL in cropped, which the next line overwrites.
    dropCropped()
    cropped.value = { file, url: urls.make(file) }
    errorText.value = ''
    state.value = 'form'
  }

  /** What was moved since the last cut has to be cut again. */
  function leaveCrop(hasChanges: boolean): void {
    errorText.value = ''
    // With no crop left canSave is false until takeCropped brings a new one. Without changes the
    // old crop remains valid and can be saved.
    if (hasChanges) dropCropped()
    state.value = 'form'
  }

  function reopenCrop(): void {
    if (!raw.value || isSaving.value) return
    errorText.value = ''
    state.value = 'edit'
  }

  /** Another try sends the same picture. */
  let ready: { file: File; sticker: PickedSticker } | null = null

  async function save(): Promise<void> {
    // Awaited before canSave is read, because that check depends on the caption.
    await captureInputs()
    if (!canSave.value || !cropped.value) return
    isSaving.value = true
    errorText.value = ''
    // Remembered before the upload, during which the user may go to another page; leave then
    // closes this page and not that one.
    const leave = rememberPage()
    const uploads = createStickerUploads()
    try {
      const { file } = cropped.value
      // A new crop is a new File and is prepared anew. For the same crop the prepared sticker is
      // reused, and with it the File object by which the uploads find a kept picture.
      if (ready?.file !== file) ready = { file, sticker: await normalizePickedSticker(file) }
      await createUserStandaloneSticker(
        await uploads.add(ready.sticker, caption.value, 'standalone-sticker.jpg'),
      )
      // isSaving stays true after success, so the form can't be saved a second time while it waits
      // to close.
      leave()
    } catch (error) {
      isSaving.value = false
      errorText.value = readableErrorText(error, { fallback: SAVE_FAILED }) || SAVE_FAILED
      await uploads.dropAfter(error)
    }
  }

  return {
    state,
    isSaving,
    errorText,
    caption,
    raw,
    cropped,
    canSave,
    pick,
    takeCropped,
    leaveCrop,
    reopenCrop,
    save,
  }
}
