/*
 * Holds the object key and the address of a place's picture while it is being changed. pick shows
 * the chosen file through a local blob address and takes over the new key once the upload has
 * succeeded; clear empties both. Blob addresses keep their file in memory until they are revoked,
 * so they are released when replaced or dropped.
 */
import { onBeforeUnmount, ref } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImage } from '@/ui/media/pick-image'
import { uploadImage } from '@/ui/media/upload-image'

/** The picture of a place: shown at once, then uploaded; what was there comes back when that fails. */
export function useScenePicture(
  initial: { objectKey: string | null; url: string | null },
  tellError: (text: string) => void,
) {
  const objectKey = ref(initial.objectKey)
  const url = ref(initial.url)
  const hasChanged = ref(false)
  const isUploading = ref(false)
  let isGone = false

  // Other addresses pass through untouched. Revoking the same blob twice does nothing, which
  // happens when the page closes during an upload.
  const release = (address: string | null): void => {
    if (address?.startsWith('blob:')) URL.revokeObjectURL(address)
  }

  async function pick(): Promise<void> {
    // Not released until the upload has succeeded, since a failure has to put it back.
    const former = url.value
    isUploading.value = true
    try {
      const file = await pickImage({ source: 'prompt' })
      if (!file || isGone) return
      const local = URL.createObjectURL(file)
      url.value = local
      try {
        const uploaded = await uploadImage(file, 'jianmian-scene-cover')
        if (isGone) return release(local)
        // Only the key comes from the upload; the local address stays on show.
        objectKey.value = uploaded.objectKey
        hasChanged.value = true
        release(former)
      } catch (error) {
        release(local)
        url.value = former
        // Passed on so that the outer catch reports picking and uploading errors in one place.
        throw error
      }
    } catch (error) {
      const fallback = friendlyErrorText(error, { fallback: '图片上传失败，请重试' })
      if (!isGone) tellError(imagePickErrorText(error, fallback))
    } finally {
      isUploading.value = false
    }
  }

  function clear(): void {
    release(url.value)
    url.value = null
    objectKey.value = null
    hasChanged.value = true
  }

  onBeforeUnmount(() => {
    isGone = true
    release(url.value)
  })

  return { objectKey, url, hasChanged, isUploading, pick, clear }
}
