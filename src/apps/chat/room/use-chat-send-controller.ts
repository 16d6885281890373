/*
 * Builds the composer's parts and joins them into one object for the view. The ways of sending
 * share the bubbles over room.temps. Texts, voice messages and described photos pass one gate and
 * go out through sends, which rests on delivery; failures come back through markFailed. The order
 * of construction matters, since later parts take earlier ones as arguments and the watcher that
 * leaves a conversation has to be registered first. A change of chat, the end of the scope and a
 * page that hides during a recording all lead to resetComposerUi.
 */
import { onScopeDispose, ref, watch, type Ref } from 'vue'
import { useSensitiveInputNotice } from '@/account/data/use-sensitive-input-notice'
import { detectPlatformRuntime } from '@/platform/bridge'
import { useCaptionViewer } from './composer/use-caption-viewer'
import { useComposerPanels, type ChatInputMode } from './composer/use-composer-panels'
import { useComposerText } from './composer/use-composer-text'
import { usePhotoDescription } from './composer/use-photo-description'
import type { AccessorySlot, RoomConversation } from './contracts'
import { useRealImages } from './pending-media/use-real-images'
import { isAndroidClient } from './room-platform'
import { useDelivery } from './sending/use-delivery'
import { useMessageSends, type ConfirmedText } from './sending/use-message-sends'
import { useOutgoingGate } from './sending/use-outgoing-gate'
import { usePat } from './sending/use-pat'
import { useRetry } from './sending/use-retry'
import { useSendFailures } from './sending/use-send-failures'
import { useStickerSending } from './sending/use-sticker-sending'
import { useStoredTemps } from './sending/use-stored-temps'
import { useTempBubbles } from './sending/use-temp-bubbles'
import { useTextSending } from './sending/use-text-sending'
import { useUnsentSends } from './sending/use-unsent-sends'
import { useVoiceMessage } from './sending/use-voice-message'
import { useAvatarTapGestures } from './use-avatar-tap-gestures'
import { useVoiceMode, whenPageHides } from './voice-input/use-voice-mode'

const NOTICE_MS = 3000
/** Fingers slide more on some of these phones. */
const ANDROID_SLIDE_PX = 28

export interface ChatSendOptions {
  /**
   * Null until the field is mounted, so the parts get the ref and not the element.
   */
  fieldRef: Readonly<Ref<HTMLTextAreaElement | null>>
  /** Where a photo is described. */
  captionRef: Readonly<Ref<HTMLElement | null>>
  slot: AccessorySlot
  armReplyCatchUp(conversationId: string): void
  onAvatarTap(avatar: { senderCharacterId: string | null }): void
  onTextMessageConfirmed?(message: ConfirmedText): void
}

/** The composer of a chat room: from the first letter until the server's message stands in the list. */
export function useChatSendController(room: RoomConversation, options: ChatSendOptions) {
  const { fieldRef, slot } = options
  const chatInputMode = ref<ChatInputMode>('text')
  // One notice serves the gate, the view and callers of checkOutgoingSensitiveOrNotice, so a newer
  // message replaces the older one.
  const notice = useSensitiveInputNotice({ autoClearMs: NOTICE_MS })
  const panels = useComposerPanels(room, fieldRef, chatInputMode, slot)
  const composer = useComposerText(room, fieldRef, chatInputMode)
  const { inputText, mentionPickerOpen, openGroupMentionPicker } = composer
  const { insertGroupMention, tryDeleteMentionWithBackspace } = composer
  // The reset function is taken out before the rest is spread into the result, which keeps it
  // internal. The same is done with the other reset and release functions below.
  const { resetCaptionViewer, ...captionViewer } = useCaptionViewer()

  const bubbles = useTempBubbles(room.temps)
  // First of all that follow the conversation: the others fill in the next one's bubbles.
  watch(room.conversationId, (_now, before) => {
    // Without a previous conversation there is nothing to leave, and bubbles already in the list
    // stay.
    if (before) leaveConversation()
  })
  useStoredTemps(room)
  const unsent = useUnsentSends(room, bubbles)
  // takeBack is a const that useTextSending returns further down, and useTextSending itself needs
  // sends and so delivery and markFailed. The arrow breaks this circle by looking takeBack up when
  // a failure happens; passing it directly would throw during setup.
  const { markFailed, dropDmBlockedTemps } = useSendFailures(room, bubbles, (text) => takeBack(text))
  const delivery = useDelivery(room, unsent, options.armReplyCatchUp, markFailed)
  const sends = useMessageSends(delivery, unsent, options.onTextMessageConfirmed)
  const passGate = useOutgoingGate(room, notice.checkOrNotice)
  const voiceMessage = useVoiceMessage(room, bubbles, sends, passGate)
  const { sendSpokenMessage, releaseOrphanedPreviews, resendVoice } = voiceMessage
  const { closeComposerAccessory } = panels

  // isVoiceCapturing is taken out of the spread because the page-hide handler needs it, so it is
  // listed by name again in the result.
  const { abandonVoiceCapture, isVoiceCapturing, ...voiceMode } = useVoiceMode(
    room,
    fieldRef,
    chatInputMode,
    closeComposerAccessory,
  )
  const { releaseOrphanedPhotos, retryRealImage, ...realImages } = useRealImages(
    room,
    bubbles,
    delivery.resolveContext,
    closeComposerAccessory,
  )
  const { resetTextSending, takeBack, ...textSending } = useTextSending(
    room,
    composer,
    bubbles,
    sends,
    passGate,
    closeComposerAccessory,
  )
  const { resetPhotoDescription, ...photoDescription } = usePhotoDescription(
    room,
    bubbles,
    sends,
    passGate,
    options.captionRef,
    closeComposerAccessory,
  )
  // The double tap goes to usePat, the single tap to the caller. The wider slide applies only to
  // an Android client inside the native shell; elsewhere undefined is passed.
  const { cancelPendingSingleTap, ...avatarTaps } = useAvatarTapGestures(
    usePat(room, bubbles, delivery, markFailed),
    options.onAvatarTap,
    {
      slideCancelPx: detectPlatformRuntime().nativeShell && isAndroidClient() ? ANDROID_SLIDE_PX : undefined,
    },
  )

  // The sync flush clears the notice in the same step as the text changes. With a deferred flush,
  // a notice set right after a change of text would be wiped a moment later.
  watch(inputText, notice.clearNotice, { flush: 'sync' })

  // Returns the composer to an empty text mode and ends a running recording. It does not empty
  // room.temps itself, so bubbles outlast a reset that is not a change of chat.
  function resetComposerUi(): void {
    resetTextSending()
    notice.clearNotice()
    composer.resetText()
    chatInputMode.value = 'text'
    closeComposerAccessory()
    resetPhotoDescription()
    resetCaptionViewer()
    room.quoteTarget.value = null
    abandonVoiceCapture()
    releaseOrphanedPreviews()
    releaseOrphanedPhotos()
  }

  function leaveConversation(): void {
    // The list is emptied first, so the two release calls at the end of the reset run when the old
    // chat's bubbles are gone.
    room.temps.value = []
    resetComposerUi()
  }
  onScopeDispose(resetComposerUi)
  // A page that hides without a recording keeps its half-written text and open panel.
  whenPageHides(() => {
    if (isVoiceCapturing()) resetComposerUi()
  })

  // Stickers are sent without passGate, while a retry gets it, so a failed text is checked again
  // before it goes out.
  return {
    inputText,
    mentionPickerOpen,
    openGroupMentionPicker,
    insertGroupMention,
    tryDeleteMentionWithBackspace,
    ...textSending,
    ...panels,
    ...captionViewer,
    ...photoDescription,
    ...avatarTaps,
    ...realImages,
    ...voiceMode,
    isVoiceCapturing,
    chatInputMode,
    sensitiveInputNotice: notice.noticeText,
    checkOutgoingSensitiveOrNotice: notice.checkOrNotice,
    clearSensitiveNotice: notice.clearNotice,
    cancelPendingAvatarSingleTap: cancelPendingSingleTap,
    onSendSticker: useStickerSending(room, bubbles, sends),
    onRetry: useRetry(room, bubbles, sends, unsent, passGate, retryRealImage, resendVoice),
    dropDmBlockedTemps,
    sendSpokenMessage,
    resetComposerUi,
  }
}
