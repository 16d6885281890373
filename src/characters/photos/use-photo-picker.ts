import { onScopeDispose, ref } from 'vue'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImages } from '@/ui/media/pick-images'

/** The phone's picture picker, of which one can be open; a screen waits for it before it saves. */
export function usePhotoPicker(onError: (text: string) => void) {
  const isPicking = ref(false)
  let settled = Promise.resolve()
  let settle: () => void = () => undefined

  async function pick(limit: number, onPicked: (files: File[]) => void): Promise<void> {
    isPicking.value = true
    settled = new Promise((resolve) => (settle = resolve))
    try {
      const files = await pickImages({ accept: 'image/*', limit, truncateToLimit: true })
      if (files.length) onPicked(files)
    } catch (error) {
      onError(imagePickErrorText(error, '照片上传失败'))
    } finally {
      isPicking.value = false
      settle()
    }
  }

  onScopeDispose(() => settle(), true)
  return { isPicking, pick, whenPicked: () => settled }
}
