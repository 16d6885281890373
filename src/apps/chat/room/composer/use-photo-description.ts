import { nextTick, ref, watch, type Ref } from 'vue'
import { newClientId } from '@/platform/client-ids'
import type { RoomConversation } from '../contracts'
import type { MessageSends } from '../sending/use-message-sends'
import type { useOutgoingGate } from '../sending/use-outgoing-gate'
import type { TempBubbles } from '../sending/use-temp-bubbles'

/** A photo that consists of the words for it. */
export function usePhotoDescription(
  room: RoomConversation,
  bubbles: TempBubbles,
  sends: MessageSends,
  passGate: ReturnType<typeof useOutgoingGate>,
  captionRef: Readonly<Ref<HTMLElement | null>>,
  closeComposerAccessory: () => void,
) {
  const fakeImageSheetOpen = ref(false)
  const fakeImageCaption = ref('')

  watch(room.quoteTarget, (quote) => {
    if (quote) fakeImageSheetOpen.value = false
  })

  return {
    fakeImageSheetOpen,
    fakeImageCaption,
    async openFakeImageSheet(): Promise<void> {
      if (room.isReadOnly.value) return
      closeComposerAccessory()
      fakeImageCaption.value = ''
      fakeImageSheetOpen.value = true
      await nextTick()
      captionRef.value?.focus()
    },
    submitFakeImage(): void {
      const body = fakeImageCaption.value.trim()
      const conversationId = room.conversationId.value
      if (room.isReadOnly.value || !body || !conversationId) return
      passGate(body, () => {
        fakeImageSheetOpen.value = false
        const tempId = newClientId()
        bubbles.add(tempId, body, { messageKind: 'image' })
        void sends.sendPhoto({ conversationId, tempId, body })
      })
    },
    resetPhotoDescription(): void {
      fakeImageSheetOpen.value = false
      fakeImageCaption.value = ''
    },
  }
}
