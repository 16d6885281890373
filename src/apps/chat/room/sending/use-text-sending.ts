/*
 * Sends what the composer holds, or a text written by a panel, as a plain text or as a quote. Both
 * ways pass canSend and then the gate, which is given start as the step to run. After the gate has
 * answered 'sent', the composer is emptied with a delay, and isSendingText holds off further sends
 * until then. A reset in between cancels that emptying and any text waiting to be put back.
 */
import { nextTick, ref } from 'vue'
import { newClientId } from '@/platform/client-ids'
import type { useComposerText } from '../composer/use-composer-text'
import type { RoomConversation } from '../contracts'
import { mentionMetadata } from '../mentions'
import type { MessageSends } from './use-message-sends'
import type { useOutgoingGate } from './use-outgoing-gate'
import type { TempBubbles } from './use-temp-bubbles'

/** The send button, and texts that panels write for the user. */
export function useTextSending(
  room: RoomConversation,
  composer: ReturnType<typeof useComposerText>,
  bubbles: TempBubbles,
  sends: MessageSends,
  passGate: ReturnType<typeof useOutgoingGate>,
  closeComposerAccessory: () => void,
) {
  const { inputText, mentions } = composer
  const isSendingText = ref(false)
  // Settles when the latest emptying of the field by onSend is over, so takeBack can wait for it.
  let cleared = Promise.resolve()
  // Counts resets. Async steps remember the number they began with and stop when it has moved on.
  let resets = 0

  function start(body: string, mentioned: object): void {
    const conversationId = room.conversationId.value
    const quote = room.quoteTarget.value
    const tempId = newClientId()
    if (!quote) {
      const metadata = Object.keys(mentioned).length ? { ...mentioned } : undefined
      bubbles.add(tempId, body, { metadata })
      void sends.sendText({ conversationId, tempId, body, metadata })
      return
    }
    // The quoted message may not be among the loaded ones. The sender is then sent as null, and
    // the quote still goes out.
    const quoted = room.messages.value.find(({ id }) => id === quote.id)
    const metadata = {
      quotedPreview: quote.preview,
      quotedMessageId: quote.id,
      quotedSenderCharacterId: quoted?.senderCharacterId ?? null,
      ...mentioned,
    }
    bubbles.add(tempId, body, { messageKind: 'quote', metadata })
    void sends.sendQuote({ conversationId, tempId, body, metadata, quotedMessageId: quote.id })
  }

  /** Some input methods write their text once more when it is sent, so the field is emptied after them. */
  async function clearComposer(sent: string): Promise<void> {
    isSendingText.value = true
    const before = resets
    await nextTick()
    await nextFrame()
    await nextFrame()
    // The reset has already set isSendingText to false. Touching it here could release the lock of
    // a newer send.
    if (resets !== before) return
    // Whatever was typed in the meantime stays.
    inputText.value = inputText.value.startsWith(sent) ? inputText.value.slice(sent.length) : ''
    // The quote stays until now because start reads it from the room when the gate runs it.
    room.quoteTarget.value = null
    closeComposerAccessory()
    isSendingText.value = false
  }

  const canSend = (text: string) =>
    !room.isReadOnly.value && !isSendingText.value && text.trim() !== '' && room.conversationId.value !== ''

  return {
    isSendingText,
    onSend(): void {
      if (room.isReadOnly.value || isSendingText.value) return
      composer.adoptFieldValue()
      // The untrimmed text is kept for clearComposer, which compares it with the start of the
      // field. If 'hi ' was sent and the field now reads 'hi you', 'you' remains.
      const written = inputText.value
      const body = written.trim()
      if (!canSend(body)) return
      if (passGate(body, () => start(body, mentionMetadata(mentions.value))) === 'sent') {
        cleared = clearComposer(written)
      }
    },
    /** Before what was typed since. */
    async takeBack(text: string): Promise<void> {
      const before = resets
      // Text put back before the field is emptied would be wiped with it. Afterwards 'a' taken
      // back in front of a typed 'b' gives two lines, 'a' and then 'b'.
      await cleared
      if (resets === before) inputText.value = [text, inputText.value].filter(Boolean).join('\n')
    },
    /** False when the text stays with whoever wrote it. */
    sendPreparedText(text: string): boolean {
      const body = text.trim()
      if (!canSend(body)) return false
      // Dropped before the gate, or start would send the panel's text as an answer to the quoted
      // message.
      room.quoteTarget.value = null
      if (passGate(body, () => start(body, {})) !== 'sent') return false
      void clearComposer('')
      return true
    },
    resetTextSending(): void {
      resets += 1
      isSendingText.value = false
    },
  }
}

function nextFrame(): Promise<unknown> {
  return new Promise(requestAnimationFrame)
}
