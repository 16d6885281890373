/*
 * Takes one picture at a time from choice to delivery. take() turns the chosen file into an open
 * crop, or hands it on at once with skipCrop; confirmCrop() shrinks the cut file and gives it to
 * onPick. The open crop holds an object URL, so confirming, closing and unmounting all go through
 * dropCrop. Work that ends after unmounting delivers no picture.
 */
import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import { imagePickErrorText } from './image-pick-error-text'
import { normalizePickedImage } from './normalize-picked-image'
import { pickImage } from './pick-image'
import { jpgFileName, pickImageForFixedCrop, readImageForCrop } from './pick-image-for-fixed-crop'

interface CutPictureOptions {
  /** Hands the picture back as it came. */
  skipCrop?: () => boolean
  accept?: string
  /** Of the result, in px. */
  maxEdge: () => number
  targetBytes: number
  fileName: string
  onPick: (file: File) => void
  onError: (text: string) => void
}

interface OpenCrop {
  url: string
  width: number
  height: number
  fileName: string
}

/** From a tap to a new picture: picked, cut out by hand, made small. */
export function useCutPicture(options: CutPictureOptions) {
  const { skipCrop = () => false, accept = 'image/*', onPick, onError } = options
  const picked = { source: 'prompt', accept } as const
  const crop = shallowRef<OpenCrop | null>(null)
  const isExporting = ref(false)
  /** The cut picture is made small: it can't be confirmed twice. */
  const isFinishing = ref(false)
  const isPicking = ref(false)
  let isUnmounted = false

  function dropCrop(): void {
    // Revoked before the reference is lost; otherwise the browser would keep the image in memory
    // as long as the page lives.
    if (crop.value) URL.revokeObjectURL(crop.value.url)
    crop.value = null
  }

  async function take(choose: () => Promise<File | null>): Promise<void> {
    // An open crop blocks as well: a second one would overwrite it, and its URL would not be
    // released.
    if (isPicking.value || crop.value || isUnmounted) return
    isPicking.value = true
    try {
      const file = await choose()
      if (!file || isUnmounted) return
      if (skipCrop()) return onPick(file)
      const photo = await readImageForCrop(file)
      crop.value = { ...photo, fileName: jpgFileName(file.name, options.fileName) }
      // If unmounting came during the read, its dropCrop found nothing yet, so the new URL is
      // released here.
      if (isUnmounted) dropCrop()
    } catch (error) {
      onError(imagePickErrorText(error, '图片无法读取，请换一张图片'))
    } finally {
      isPicking.value = false
    }
  }

  const openPicker = () => take(() => (skipCrop() ? pickImage(picked) : pickImageForFixedCrop(picked)))
  /** For a picture that is there already. */
  const cutFile = (file: File) => take(() => Promise.resolve(file))

  async function confirmCrop(cut: File): Promise<void> {
    // Read before the wait and before dropCrop, which clears the crop that holds the name.
    const fileName = crop.value?.fileName || cut.name
    isFinishing.value = true
    try {
      const small = await normalizePickedImage(cut, {
        maxEdge: options.maxEdge(),
        targetBytes: options.targetBytes,
      })
      if (isUnmounted) return
      // Reached only after shrinking worked, so a failure leaves the crop open for another try.
      dropCrop()
      onPick(new File([small], jpgFileName(fileName, options.fileName), { type: small.type || 'image/jpeg' }))
    } catch (error) {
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
    // Closing is ignored while an export runs; failCrop ends that state, so the user can close
    // again.
    if (!isExporting.value) dropCrop()
  }

  onBeforeUnmount(() => {
    isUnmounted = true
    dropCrop()
  })
  return {
    crop,
    isBusy: computed(() => isPicking.value || crop.value !== null),
    isExporting,
    isFinishing,
    openPicker,
    cutFile,
    confirmCrop,
    failCrop,
    closeCrop,
  }
}
