import { computed, reactive, ref, type Ref } from 'vue'
import { blurActiveEditable } from '@/ui/input/use-keyboard-dismiss-on-tap'
import { chatImagePreviewItems } from '@/ui/preview/chat-image-preview-items'
import type { ScreenBox } from '@/ui/preview/use-photo-exit'
import type { ChatMessage } from '../../data/rules/chat-message'
import type { TempBubble } from '../../data/rules/temp-bubble'
import { canSwitchLensOnChatPhoto } from '../../lenses/can-switch-lens'
import { isCompletedNpcImage } from '../bubbles/npc-image-rules'

const NOBODY: Pick<ChatMessage, 'senderCharacterId'> = { senderCharacterId: null }

export interface PhotoViewerOptions {
  messages: Readonly<Ref<readonly ChatMessage[]>>
  /** Among them the photos that didn't get through. */
  temps: Readonly<Ref<readonly TempBubble[]>>
  /** Photos that are being sent again: what they show is about to change. */
  resendingIds: Readonly<Ref<ReadonlySet<string>>>
  now: Readonly<Ref<number>>
  findMessageElement(messageId: string): HTMLElement | null
  isReadOnly: Readonly<Ref<boolean>>
}

/** The chat's photos, one of them over the whole screen. */
export function usePhotoViewer(options: PhotoViewerOptions) {
  const { messages, temps, resendingIds, now, findMessageElement, isReadOnly } = options
  const photoId = ref('')
  const shownMessage = computed(() => messages.value.find(({ id }) => id === photoId.value))
  /** Whose lens is being chosen; it stays while the page for that slides away. */
  const lens = reactive({ isOpen: false, characterId: '' })
  const photos = computed(() =>
    // The clock lets a photo back in when its resend counts as lost.
    now.value
      ? chatImagePreviewItems([
          ...messages.value.filter(({ id }) => !resendingIds.value.has(id)),
          ...temps.value.filter(({ status, isStored }) => status === 'failed' && !isStored).map(asMessage),
        ])
      : [],
  )

  return {
    photoId,
    photos,
    isMadeByAi: computed(() => shownMessage.value !== undefined && isCompletedNpcImage(shownMessage.value)),
    canSwitchLens: computed(() => canSwitchLensOnChatPhoto(shownMessage.value, isReadOnly.value)),
    lens,
    openLens({ senderCharacterId } = shownMessage.value ?? NOBODY): void {
      if (senderCharacterId) Object.assign(lens, { isOpen: true, characterId: senderCharacterId })
    },
    open({ messageId }: { messageId: string }): void {
      if (!photos.value.some(({ id }) => id === messageId)) return
      blurActiveEditable()
      photoId.value = messageId
    },
    close(): void {
      photoId.value = ''
      lens.isOpen = false
    },
    /** Where the photo goes back to; nowhere when its message is scrolled away. */
    bubbleBox(): ScreenBox | null {
      const image = findMessageElement(photoId.value)?.querySelector('.wmb--image img')
      const box = image?.getBoundingClientRect()
      return box && box.bottom > 0 && box.top < window.innerHeight ? box : null
    },
  }
}

const asMessage = ({ tempId, messageKind = 'text', metadata = null }: TempBubble) => ({
  id: `temp:${tempId}`,
  messageKind,
  metadata,
  isRevoked: false,
})
