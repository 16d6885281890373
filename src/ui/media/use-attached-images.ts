import { computed, ref } from 'vue'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImage } from '@/ui/media/pick-image'
import { uploadImage } from '@/ui/media/upload-image'
import type { UploadedMedia } from '@/ui/media/upload-media'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

const PICK = { source: 'prompt', accept: 'image/*', targetBytes: 1200 * 1024, maxEdge: 1600 } as const

/** The pictures that go with a form. `name` is what they are called without a name of their own. */
export function useAttachedImages(limit: number, name = 'feedback') {
  const images = ref<UploadedMedia[]>([])
  const isUploading = ref(false)
  const hasRoom = computed(() => images.value.length < limit)
  let form = 0

  async function add(): Promise<void> {
    if (!hasRoom.value || isUploading.value) return
    const addedTo = form
    try {
      const file = await pickImage(PICK)
      if (!file || !hasRoom.value || isUploading.value) return
      isUploading.value = true
      try {
        const { objectKey, url } = await uploadImage(file, name)
        // What was sent meanwhile is gone; its picture isn't part of the next text.
        if (addedTo === form) images.value.push({ objectKey, url })
      } finally {
        isUploading.value = false
      }
    } catch (error) {
      showCwGlobalToast(imagePickErrorText(error, '图片上传失败，请换一张图片'))
    }
  }

  function remove(objectKey: string): void {
    images.value = images.value.filter((image) => image.objectKey !== objectKey)
  }

  function clear(): void {
    form += 1
    images.value = []
  }

  return { images, isUploading, hasRoom, add, remove, clear }
}
