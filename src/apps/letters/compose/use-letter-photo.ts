/*
 * Adds a photo to the letter: asks for a source, picks the image, measures it, uploads it and only
 * then stores it in the letter and the draft. Each attempt has a number, and after every wait it
 * goes on only if that number is still the latest and the identity hasn't changed. Taking up
 * another draft or unmounting raises the number.
 */
import { onBeforeUnmount, ref } from 'vue'
import { promptImageSource } from '@/ui/media/image-source-prompt'
import { pickImage } from '@/ui/media/pick-image'
import { uploadImage } from '@/ui/media/upload-image'
import type { LetterCompose } from './use-letter-compose'

const LONGEST_EDGE_PX = 2048
const ONLY_ONE = '仅支持添加一张照片'

async function measure(file: File): Promise<{ width: number; height: number }> {
  const url = URL.createObjectURL(file)
  try {
    const image = new Image()
    image.src = url
    await image.decode()
    return { width: image.naturalWidth, height: image.naturalHeight }
  } finally {
    // The object URL holds on to the file until it is revoked, so this also has to happen when
    // decoding fails.
    URL.revokeObjectURL(url)
  }
}

/** The one photo that lies in a letter. */
export function useLetterPhoto(
  { letter, toast, isSwitched, saveDraft, onLeaveDraft }: LetterCompose,
  dismissKeyboard: () => void,
) {
  const isAdding = ref(false)
  let attempt = 0

  function abandon(): void {
    attempt += 1
    isAdding.value = false
  }
  onLeaveDraft(abandon)
  onBeforeUnmount(abandon)

  async function addPhoto(): Promise<void> {
    if (letter.pending) return
    // Checking isAdding as well keeps a second tap from opening another prompt while the first
    // photo is on its way.
    if (letter.photo || isAdding.value) return toast.showToast(ONLY_ONE)
    const mine = ++attempt
    const isWanted = () => mine === attempt && !isSwitched.value
    isAdding.value = true
    dismissKeyboard()
    try {
      const source = await promptImageSource()
      if (!isWanted() || (source !== 'library' && source !== 'camera')) return
      const file = await pickImage({ source, maxEdge: LONGEST_EDGE_PX })
      if (!file || !isWanted()) return
      const size = await measure(file)
      if (!isWanted()) return
      const { objectKey, url } = await uploadImage(file, 'letter-photo')
      if (!isWanted()) return
      letter.photo = { objectKey, url, ...size }
      saveDraft(true)
    } catch (error) {
      const isTooMany = error instanceof Error && error.message.startsWith('image_pick_too_many')
      // An abandoned attempt fails silently, as its message would appear over another letter.
      if (isWanted()) toast.showToast(isTooMany ? ONLY_ONE : '照片添加失败，请重试')
    } finally {
      // Only the latest attempt may clear the flag; an abandoned one that ends late would
      // otherwise clear it for its successor.
      if (mine === attempt) isAdding.value = false
    }
  }

  return { isAdding, addPhoto }
}
