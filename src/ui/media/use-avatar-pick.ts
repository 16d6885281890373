/*
 * Holds the state of an avatar change, from the picker through the crop screen to the finished
 * file. `openPicker` either hands the file on at once or fills `crop`, which opens the next step;
 * `confirmCrop` shrinks the cut picture and passes it to `onPick`. Failures reach `onError` as
 * text. The object URL in `crop` belongs to this code and is released by `dropCrop`.
 */
import { onBeforeUnmount, ref, shallowRef } from 'vue'
import { imagePickErrorText } from './image-pick-error-text'
import { normalizePickedImage } from './normalize-picked-image'
import { pickImage } from './pick-image'
import { jpgFileName, pickImageForFixedCrop, readImageForCrop } from './pick-image-for-fixed-crop'

interface AvatarPickOptions {
  skipCrop: () => boolean
  onPick: (file: File) => void
  onError: (text: string) => void
}

interface OpenCrop {
  url: string
  width: number
  height: number
  fileName: string
}

const PICKED = { source: 'prompt', accept: 'image/*' } as const
const AVATAR_SIZE = { maxEdge: 1024, targetBytes: 2 * 1024 * 1024 }

/** From the tap on an avatar to its new picture: picked, cut out by hand, made small. */
export function useAvatarPick({ skipCrop, onPick, onError }: AvatarPickOptions) {
  const crop = shallowRef<OpenCrop | null>(null)
  const isExporting = ref(false)
  /** The cut picture is made small: it can't be confirmed twice. */
  const isFinishing = ref(false)
  let isPicking = false
  let isUnmounted = false

  function dropCrop(): void {
    if (crop.value) URL.revokeObjectURL(crop.value.url)
    crop.value = null
  }

  async function openPicker(): Promise<void> {
    // `isPicking` covers the wait for the picker, `crop` the time after it, so a second tap does
    // nothing in either.
    if (isPicking || crop.value) return
    isPicking = true
    try {
      const file = await (skipCrop() ? pickImage(PICKED) : pickImageForFixedCrop(PICKED))
      if (!file || isUnmounted) return
      if (skipCrop()) return onPick(file)
      const photo = await readImageForCrop(file)
      crop.value = { ...photo, fileName: jpgFileName(file.name, 'avatar.jpg') }
      // The unmount hook ran while the photo was being read and found no crop, so the new URL has
      // to be released here.
      if (isUnmounted) dropCrop()
    } catch (error) {
      onError(imagePickErrorText(error, '图片无法读取，请换一张图片'))
    } finally {
      isPicking = false
    }
  }

  async function confirmCrop(cut: File): Promise<void> {
    // Read first, because `dropCrop` sets `crop` to null before the name is used.
    const fileName = crop.value?.fileName || cut.name
    isFinishing.value = true
    try {
      const small = await normalizePickedImage(cut, AVATAR_SIZE)
      if (isUnmounted) return
      dropCrop()
      onPick(new File([small], jpgFileName(fileName, 'avatar.jpg'), { type: small.type || 'image/jpeg' }))
    } catch (error) {
      // The crop stays open after a failure, so the user can confirm again.
      failCrop(error)
    } finally {
      isFinishing.value = false
    }
  }

  function failCrop(error: unknown): void {
    isExporting.value = false
    onError(imagePickErrorText(error, '图片处理失败，请换一张'))
  }

  function closeCrop(): void {
    // Closing is ignored during an export; `confirmCrop` and the unmount hook call `dropCrop`
    // directly and aren't held back by this.
    if (!isExporting.value) dropCrop()
  }

  onBeforeUnmount(() => {
    isUnmounted = true
    dropCrop()
  })
  return { crop, isExporting, isFinishing, openPicker, confirmCrop, failCrop, closeCrop }
}
