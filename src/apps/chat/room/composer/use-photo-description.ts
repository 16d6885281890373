/*
 * Lets the user describe a photo in words and sends that text as an image message. Opening the
 * sheet closes the panels and focuses the caption. Submitting goes through the gate, and only its
 * callback clears the sheet, adds a temporary bubble and sends. The caption has a draft of its own
 * for each chat.
 */
import { nextTick, ref, watch, type Ref } from 'vue'
import { useDraft } from '@/core/drafts'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { newClientId } from '@/platform/client-ids'
import { chatDraftPlace } from '../../data/rules/chat-draft-place'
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
  const { virtualAccountId } = useEffectiveMask()
  const restoreDraft = useDraft(fakeImageCaption, () => {
    const chat = chatDraftPlace(virtualAccountId.value, room.conversationId.value)
    // The suffix keeps the caption apart from the chat's text draft, which uses the bare place. An
    // empty place stays empty.
    return chat && `${chat}:photo`
  })

  function closeFakeImageSheet(): void {
    fakeImageSheetOpen.value = false
    fakeImageCaption.value = ''
  }

  watch(room.quoteTarget, (quote) => {
    // A quote only hides the sheet; the caption stays, unlike in `closeFakeImageSheet`.
    if (quote) fakeImageSheetOpen.value = false
  })

  return {
    fakeImageSheetOpen,
    fakeImageCaption,
    closeFakeImageSheet,
    async openFakeImageSheet(): Promise<void> {
      if (room.isReadOnly.value) return
      closeComposerAccessory()
      fakeImageSheetOpen.value = true
      // The caption field has to be rendered before it can take the focus.
      await nextTick()
      captionRef.value?.focus()
    },
    submitFakeImage(): void {
      const body = fakeImageCaption.value.trim()
      // Read before the gate, so the photo goes to the chat it was written in, however late the
      // callback runs.
      const conversationId = room.conversationId.value
      if (room.isReadOnly.value || !body || !conversationId) return
      passGate(body, () => {
        closeFakeImageSheet()
        // Bubble and sending share this id, which ties the one to the other.
        const tempId = newClientId()
        bubbles.add(tempId, body, { messageKind: 'image' })
        void sends.sendPhoto({ conversationId, tempId, body })
      })
    },
    /** What was written is there again the next time. */
    resetPhotoDescription(): void {
      fakeImageSheetOpen.value = false
      restoreDraft()
    },
  }
}
