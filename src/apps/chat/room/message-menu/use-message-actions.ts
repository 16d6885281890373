/*
 * Joins the menu of a room's messages to the code behind each entry. A long press or context menu
 * on a bubble sets `targetId`; the entries and the open state are computed from it, the room's
 * messages and their capabilities. Choosing an entry clears the target and runs its handler from
 * `actions`. Images that are not sent yet take a path of their own, where deleting takes them
 * back. The sets of recalled and resending ids come from the caller and are shared with the
 * handlers.
 */
import { computed, nextTick, shallowRef, watch, type Ref } from 'vue'
import { useMe } from '@/core/root/session-lifecycle'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { copyTextToClipboard } from '@/platform/copy-text-to-clipboard'
import { LocalStorageAdapter } from '@/platform/storage'
import { canCollectChatMessage } from '@/ui/collect/chat-message-input'
import { useLongPress } from '@/ui/components/use-long-press'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { ChatMessage } from '../../data/rules/chat-message'
import type { RoomConversation } from '../contracts'
import type { UnsentImages } from '../pending-media/use-unsent-images'
import { collectViewer } from '../collect/collect-viewer'
import { maybeShowAutoTranslateTip } from './auto-translate-tip'
import type { IdSet } from './id-set'
import {
  capabilitiesOfMessage,
  messageActionMenuItems,
  type MessageAction,
  type MessageActionCapabilities,
} from './message-capabilities'
import { quotePreviewOf } from './quote-preview'
import { useDeletion } from './use-deletion'
import { useMessageEdit } from './use-message-edit'
import { usePhotoResend } from './use-photo-resend'
import { useRecall } from './use-recall'
import { useRegeneration } from './use-regeneration'
import { useRevoice } from './use-revoice'

export interface MessageActionsOptions {
  /** Where an answer to a quoted message is written. */
  fieldRef: Readonly<Ref<HTMLElement | null>>
  /** Messages that count as recalled before the server says so. */
  recalledIds: IdSet
  /** Photos that are being sent again. */
  resendingIds: IdSet
  /** Messages that show their translation. */
  translatedIds: Readonly<Ref<ReadonlySet<string>>>
  translateMessage(messageId: string): unknown
  hideMessageTranslation(messageId: string): void
  collectMessage(messageId: string): void
  unsentImages: UnsentImages
  /** For the photos that the character takes from now on. */
  openLens(message: ChatMessage): void
  /** While something else waits for a touch of the photo. */
  isMenuBlocked(): boolean
}

export type MessageActions = ReturnType<typeof useMessageActions>

/** The menu of a chat's messages, and everything that it does. */
export function useMessageActions(room: RoomConversation, options: MessageActionsOptions) {
  const { translatedIds, translateMessage, hideMessageTranslation, unsentImages } = options
  const { user } = useMe()
  const mask = useEffectiveMask()
  const { alert } = useDialog()
  // Holds the id, not the message, so the entries follow the stored message as it changes. If it
  // disappears, no entries are left and the menu closes.
  const targetId = shallowRef<string | null>(null)
  const { regenerate, regenerableId, isRegenerateLoading } = useRegeneration(room)
  const { onResendNpcImage } = usePhotoResend(room, options.resendingIds)
  // `openEdit` is held back from the returned `edit`, so the sheet is opened through the menu and
  // its checks.
  const { openEdit, ...edit } = useMessageEdit(room, hideMessageTranslation)

  // The record covers each `MessageAction`, so a menu entry without a handler fails the type
  // check.
  const actions: Record<MessageAction, (message: ChatMessage) => unknown> = {
    'switch-lens': options.openLens,
    'resend-image': ({ id }) => onResendNpcImage(id),
    regenerate,
    revoice: useRevoice(),
    translate,
    'hide-translation': ({ id }) => hideMessageTranslation(id),
    copy,
    collect: ({ id }) => options.collectMessage(id),
    quote,
    edit: openEdit,
    recall: useRecall(room, options.recalledIds),
    delete: useDeletion(),
  }

  // Undefined without a target, and for an id that is not among the room's messages.
  const storedMessage = (id: string | null) => room.messages.value.find((message) => message.id === id)
  const capabilitiesOf = (message: ChatMessage | undefined): MessageActionCapabilities =>
    message
      ? capabilitiesOfMessage(message, {
          isReadOnly: room.isReadOnly.value,
          myCharacterId: mask.characterId.value,
          regenerableId: regenerableId.value,
          // These callbacks read the sets when asked, inside the computed entries, so an open menu
          // changes along with them.
          isRecalled: (id) => options.recalledIds.value.has(id),
          isResending: (id) => options.resendingIds.value.has(id),
          isTranslated: (id) => translatedIds.value.has(id),
          canCollect: (each) => canCollectChatMessage(each, collectViewer()),
        })
      : {}
  // Null in a chat that is only read, which leaves the target to the ordinary rules.
  const unsentImageTempId = computed(() =>
    room.isReadOnly.value ? null : unsentImages.tempIdOf(targetId.value),
  )
  // An unsent image gets deletion as its single entry, without asking `capabilitiesOf`.
  const contextMenuActions = computed(() =>
    messageActionMenuItems(
      unsentImageTempId.value ? { delete: true } : capabilitiesOf(storedMessage(targetId.value)),
    ),
  )
  // Open means that there is something to choose: a ringing call can be the target and still show
  // no menu. Writing true has no effect, since opening goes through `targetId`; writing false
  // clears it.
  const contextMenuOpen = computed({
    get: () => contextMenuActions.value.length > 0,
    set: (isOpen) => {
      if (!isOpen) targetId.value = null
    },
  })
  const longPress = useLongPress(
    (id: string) => {
      // Asked when the press takes effect, not when the bubble is set up.
      if (!options.isMenuBlocked()) targetId.value = id
    },
    { tolerancePx: 0 },
  )
  // The target belongs to the conversation that was left, so its menu must not stay open in the
  // next one.
  watch(room.conversationId, () => (targetId.value = null))

  function onContextMenuAction(key: string): void {
    // Both values depend on `targetId` and must be read before it is cleared below; afterwards
    // they would be null and undefined.
    const tempId = unsentImageTempId.value
    const message = storedMessage(targetId.value)
    // The cast checks nothing, but an unknown key has no capability and so ends without a call.
    const action = key as MessageAction
    targetId.value = null
    if (tempId) return void unsentImages.takeBack(tempId)
    // The capabilities are worked out anew at the moment of choice, as the message or the room may
    // have changed since the menu opened.
    if (message && capabilitiesOf(message)[action]) void actions[action](message)
  }

  function translate({ id }: ChatMessage): Promise<void> {
    // Not awaited, so the tip does not have to wait for the translation.
    void translateMessage(id)
    // A user who is not loaded yet counts as having automatic translation off.
    return maybeShowAutoTranslateTip(user.value?.autoTranslate === true, alert, new LocalStorageAdapter())
  }

  async function copy({ body }: ChatMessage): Promise<void> {
    // The toast waits for the clipboard, so it tells what really happened.
    showCwGlobalToast((await copyTextToClipboard(body.trim())) ? '已复制' : '复制失败')
  }

  async function quote(message: ChatMessage): Promise<void> {
    room.quoteTarget.value = { id: message.id, preview: quotePreviewOf(message) }
    // Lets Vue render the new quote before the field gets the focus. Without a field nothing is
    // focused, but the quote stays set.
    await nextTick()
    options.fieldRef.value?.focus()
  }

  return {
    contextMenuOpen,
    contextMenuActions,
    onContextMenuAction,
    /** For `v-on` of each bubble, with its message's id. */
    onBubble: longPress.on,
    /** For the bubble's click: true when that click only ended a long press. */
    consumeLongPressBubbleClick: longPress.takeClick,
    isRegenerateLoading,
    onResendNpcImage,
    edit,
  }
}
