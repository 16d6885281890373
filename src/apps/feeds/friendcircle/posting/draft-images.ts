import { computed, ref } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImages as askForImages } from '@/ui/media/pick-images'
import { uploadImage } from '@/ui/media/upload-image'
import { POST_MAX_IMAGES, type FriendCircleMedia } from '../data/friendcircle-records'

export interface FriendCircleDraftImage {
  id: string
  /** Of the compressed file. */
  objectUrl: string
  processing: boolean
  ready: boolean
  error: boolean
  uploaded: Pick<FriendCircleMedia, 'objectKey' | 'url' | 'mime'> | null
}

const FAILED = '图片上传失败，请换一张图片'
/** On that shell a stray tap follows the return from the system's picker. */
const LOCK_MS = 400

const previews = ref<FriendCircleDraftImage[]>([])
const imageErrorText = ref('')
const imagePickLocked = ref(false)
let lastId = 0
let lock = 0

export const readyImages = computed(() => previews.value.flatMap(({ uploaded }) => uploaded ?? []))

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
  if (detectPlatformRuntime().platform !== 'android') return () => undefined
  clearImagePickLock()
  const claim = lock
  imagePickLocked.value = true
  return () =>
    setTimeout(() => {
      if (claim === lock) clearImagePickLock()
    }, LOCK_MS)
}

async function upload(file: File, id: string): Promise<void> {
  const name = (file.name || 'friendcircle-image').replace(/[^\w.-]/g, '_')
  let uploaded: FriendCircleDraftImage['uploaded'] = null
  try {
    const { objectKey, url } = await uploadImage(new File([file], name, { type: file.type }))
    uploaded = { objectKey, url, ...(file.type && { mime: file.type }) }
  } catch {
    // Marked below.
  }
  const image = previews.value.find((each) => each.id === id)
  if (!image) return
  Object.assign(image, { processing: false, ready: !!uploaded, error: !uploaded, uploaded })
  if (!uploaded) imageErrorText.value = FAILED
}

async function pickImages(): Promise<void> {
  const limit = POST_MAX_IMAGES - previews.value.length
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
    unlock()
  }
  await Promise.all(
    files.slice(0, POST_MAX_IMAGES - previews.value.length).map((file) => {
      const id = String(++lastId)
      const image = { id, objectUrl: URL.createObjectURL(file), processing: true, ready: false, error: false }
      previews.value.push({ ...image, uploaded: null })
      return upload(file, id)
    }),
  )
}

function removeImage(id: string): void {
  const image = previews.value.find((each) => each.id === id)
  if (!image) return
  URL.revokeObjectURL(image.objectUrl)
  previews.value = previews.value.filter((each) => each !== image)
  imageErrorText.value = ''
}

function resetImageDraft(): void {
  clearImagePickLock()
  for (const { objectUrl } of previews.value) URL.revokeObjectURL(objectUrl)
  previews.value = []
  imageErrorText.value = ''
}

export const draftImages = {
  previews,
  imageErrorText,
  imagePickLocked,
  pickImages,
  removeImage,
  resetImageDraft,
  claimImagePickLock,
  clearImagePickLock,
}
