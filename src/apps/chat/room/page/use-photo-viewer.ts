/*
 * Remembers which message's photo is open by its id, while the list of photos is computed from the
 * messages and so follows them even when the viewer is open.
 */
import { computed, ref, type Ref } from 'vue'
import { chatImagePreviewItems } from '@/ui/preview/chat-image-preview-items'
import type { ChatMessage } from '../../data/rules/chat-message'

/** The chat's photos, one of them over the whole screen. */
export function usePhotoViewer(messages: Readonly<Ref<readonly ChatMessage[]>>) {
  const photoId = ref('')
  return {
    photoId,
    photos: computed(() => chatImagePreviewItems(messages.value)),
    open: ({ messageId }: { messageId: string }) => void (photoId.value = messageId),
    close: () => void (photoId.value = ''),
  }
}
