/*
 * Holds the images of the post being written, the error text about them and a short lock on
 * picking. All of it lives in the module, so it is shared by whoever imports it and lasts beyond a
 * page. Picking goes from the free places in the tray through the picker into the tray, while the
 * lock is numbered so that a late release cannot undo a newer claim.
 */
import { ref } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { createImageTray } from '@/ui/media/image-tray'
import { pickImages as askForImages } from '@/ui/media/pick-images'
import { POST_MAX_IMAGES } from '../data/friendcircle-records'

const FAILED = '图片上传失败，请换一张图片'
/** On that shell a stray tap follows the return from the system's picker. */
const LOCK_MS = 400

const tray = createImageTray({ most: POST_MAX_IMAGES, fallbackName: 'friendcircle-image' })
const imageErrorText = ref('')
const imagePickLocked = ref(false)
/**
 * Raised at each clearing. If a claim holds 1 and a reset raises this to 2, the timer of that
 * claim finds a different number and does nothing.
 */
let lock = 0

function clearImagePickLock(): void {
  lock += 1
  imagePickLocked.value = false
}

/** The release counts only until somebody else claims the lock. */
function claimImagePickLock(): () => void {
  clearImagePickLock()
  const claim = lock
  return () => {
    if (claim === lock) clearImagePickLock()
  }
}

function lockPicking(): () => void {
  // Other platforms get a release that does nothing, so the caller need not tell them apart.
  if (detectPlatformRuntime().platform !== 'android') return () => undefined
  clearImagePickLock()
  const claim = lock
  imagePickLocked.value = true
  // The lock outlasts the picker by `LOCK_MS`, and the number is compared when the time is up, not
  // when the timer starts.
  return () =>
    setTimeout(() => {
      if (claim === lock) clearImagePickLock()
    }, LOCK_MS)
}

async function pickImages(): Promise<void> {
  // The places still free are also the limit for the picker; with none left it is not opened.
  const limit = tray.free()
  if (limit <= 0) return
  imageErrorText.value = ''
  const unlock = lockPicking()
  let files: File[] = []
  try {
    files = await askForImages({
      limit,
      accept: 'image/jpeg,image/png,image/webp',
      targetBytes: 2 * 1024 * 1024,
      maxEdge: 2048,
    })
  } catch (error) {
    imageErrorText.value = imagePickErrorText(error, FAILED)
  } finally {
    // In `finally`, so a picker that fails does not leave picking locked.
    unlock()
  }
  if (!(await tray.add(files))) imageErrorText.value = FAILED
}

function removeImage(id: string): void {
  tray.remove(id)
  imageErrorText.value = ''
}

function resetImageDraft(): void {
  clearImagePickLock()
  tray.clear()
  imageErrorText.value = ''
}

export const readyImages = tray.ready

export const draftImages = {
  previews: tray.images,
  imageErrorText,
  imagePickLocked,
  pickImages,
  removeImage,
  resetImageDraft,
  discardImages: tray.discard,
  claimImagePickLock,
  clearImagePickLock,
}
