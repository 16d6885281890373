/*
 * Handles money in one room: tapping wallet messages, claiming red packets, opening the wallet
 * card and moving to the send and detail pages. When a claim finds no opened card, the packet
 * moves from `redPacket` to `waiting` and the card sheet appears; opening the card brings the
 * packet back to be claimed again. With nothing waiting, the same opening leads to the send page
 * for `nextKind`. Async steps compare the packet or conversation they began with against the
 * current one before they move the user on.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { getSessionUserId } from '@/core/session/access'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { primeCoinDropSound } from '@/core/sounds/sound-effects'
import { markWalletSuccessSound } from '@/core/sounds/wallet-success-sound'
import { trimmedText } from '@/platform/read-values'
import { isLazyPage, resolveAppPage } from '@/shell/navigation/app-registry'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { getWechatWalletAccount, openWechatWalletCard } from '../../data/api/wallet'
import { CHAT_APP_ID } from '../../data/chat-state'
import { wechatErrorText } from '../../data/rules/error-text'
import { walletNoteOfMessage, type WalletKind } from '../../data/rules/wallet-cards'
import { ORVIL_CARD_STATUS_UNREADABLE_TEXT, WALLET_DIRECT_ONLY_TEXT } from '../../data/rules/wallet-texts'
import { getFreshWalletAccount } from '../../data/wallet-account-cache'
import { cacheWalletNotice } from '../../data/wallet-notice-cache'
import type { FoundMessage } from '../blocks/use-message-blocks'
import { chatSendErrorText, isWalletEnvelopeExpiredError, sendErrorMessage } from '@/ui/chat/chat-send-errors'
import type { RoomFacts } from '../page/use-room-conversation'
import type { RoomComposer } from '../use-room-composer'
import { useTransferRequest } from './use-transfer-request'
import { buildWalletMessageSnapshot } from './wallet-snapshot'

const SEND_PAGES = { red_packet: 'SendRedPacket', transfer: 'SendTransfer' } as const

/** A red packet that waits to be opened. */
export interface ShownRedPacket {
  messageId: string
  senderName: string
  senderAvatarUrl: string
  senderCharacterId: string | null
  messageText: string
}

export type RoomWallet = ReturnType<typeof useRoomWallet>

/** Money in the chat: sending it, taking it, and the card that both need. */
export function useRoomWallet(
  room: RoomFacts,
  composer: Pick<RoomComposer, 'resetComposerUi' | 'plusPanelOpen'>,
  findBlockMessage: (messageId: string) => FoundMessage | null,
) {
  const wechat = useWechat()
  const { alert } = useDialog()
  const { navigate } = useShellNavigation()
  const me = useEffectiveMask().characterId
  const { conversationId, directContext, peerCharacterId, characters, isReadOnly } = room

  const cardSheetOpen = ref(false)
  const isOpeningCard = ref(false)
  const redPacket = shallowRef<ShownRedPacket | null>(null)
  // Kind to send once the card is open; openWalletCard uses it when no packet waits.
  let nextKind: WalletKind = 'red_packet'
  /** Waits for the card. */
  let waiting: ShownRedPacket | null = null

  const readOnlyText = computed(() =>
    room.isHistoryOnly.value ? '角色已删除，仅可查看历史聊天' : '以上是对方的手机内容',
  )

  // Ahead of the tap: whether there is a card, and the page to send from.
  watch(composer.plusPanelOpen, prepare, { immediate: true })
  function prepare(isPlusOpen: boolean): void {
    if (!isPlusOpen || !directContext.value) return
    // Failures are dropped here because openWalletComposer can go ahead without a fresh account.
    if (!getFreshWalletAccount(getSessionUserId())) getWechatWalletAccount().catch(() => undefined)
    const page = resolveAppPage(CHAT_APP_ID, SEND_PAGES.red_packet)
    if (isLazyPage(page)) page.loader().catch(() => undefined)
  }
  // A sheet whose card is being opened stays for now, since closeWalletSheet returns early; a
  // successful opening closes it.
  watch(conversationId, () => {
    closeWalletSheet()
    redPacket.value = null
  })

  function openSendPage(kind: WalletKind): void {
    navigate(CHAT_APP_ID, SEND_PAGES[kind], { conversationLocalId: conversationId.value })
  }

  // The card sheet comes up when a fresh account is known to have no opened card. An unknown
  // account is no obstacle: the send page opens directly.
  function openWalletComposer(kind: WalletKind): void {
    if (!directContext.value) return void alert(WALLET_DIRECT_ONLY_TEXT)
    composer.resetComposerUi()
    nextKind = kind
    // A packet left over from an earlier claim would otherwise win over the send page in
    // openWalletCard.
    waiting = null
    const account = getFreshWalletAccount(getSessionUserId())
    if (account && !account.openedAt) cardSheetOpen.value = true
    else openSendPage(kind)
  }

  function closeWalletSheet(): void {
    // Closing in the middle of an opening would drop the waiting packet that openWalletCard is
    // about to bring back.
    if (isOpeningCard.value) return
    cardSheetOpen.value = false
    waiting = null
  }

  async function openWalletCard(): Promise<void> {
    if (isOpeningCard.value) return
    isOpeningCard.value = true
    const conversation = conversationId.value
    try {
      const { openedAt } = await openWechatWalletCard()
      // Leaves the sheet and the waiting packet in place for another try. Awaiting the alert
      // inside the try keeps isOpeningCard set until it settles.
      if (!openedAt) return await alert('开通未完成，请稍后再试')
      // Taken out before the conversation is compared, so after a switch the packet is dropped and
      // cannot surface in another chat.
      const packet = waiting
      waiting = null
      cardSheetOpen.value = false
      if (conversation !== conversationId.value) return
      if (packet) redPacket.value = packet
      else openSendPage(nextKind)
    } catch (error) {
      await alert(wechatErrorText(error, '开通失败，请稍后再试'))
    } finally {
      isOpeningCard.value = false
    }
  }

  // The snapshot is cached before navigating; a message that cannot be found is still navigated
  // to, without one. claimRedPacket passes 'received' as the status because its refresh may fail
  // and leave the found message pending.
  function openWalletMessageDetail(messageId: string, kind: WalletKind, status?: string): void {
    const found = findBlockMessage(messageId)
    const conversationLocalId = conversationId.value
    if (found) {
      cacheWalletNotice(
        buildWalletMessageSnapshot(found, {
          userId: getSessionUserId(),
          conversationLocalId,
          kind,
          status,
          actingCharacterId: me.value,
          peerCharacterId: peerCharacterId.value || null,
          peer: characters.value.get(peerCharacterId.value),
        }),
      )
    }
    const readonly = isReadOnly.value
    navigate(CHAT_APP_ID, 'WalletMessageDetail', { conversationLocalId, messageId, kind, readonly })
  }

  function onWalletCardTap({ messageId, kind }: { messageId: string; kind: WalletKind }): void {
    const found = findBlockMessage(messageId)
    const { metadata, senderCharacterId = null } = found?.message ?? {}
    // A status that is empty after trimming counts as pending.
    const isWaiting = (trimmedText(metadata?.walletStatus) || 'pending') === 'pending'
    // What passes this line is a found, pending red packet from someone else. Transfers, own
    // packets, settled ones and unknown messages go to the detail page.
    if (!found || kind === 'transfer' || senderCharacterId === me.value || !isWaiting) {
      return openWalletMessageDetail(messageId, kind)
    }
    // Each tap makes a new object, even for the same message. claimRedPacket compares by identity,
    // so a claim begun on an earlier showing does not act on this one.
    redPacket.value = {
      messageId,
      senderName: found.senderName,
      senderAvatarUrl: found.senderAvatarUrl,
      senderCharacterId,
      messageText: walletNoteOfMessage(metadata),
    }
  }

  // Context and conversation are read once, before any wait, so the claim and the reloads concern
  // the chat it began in. A failed claim rejects to claimRedPacket; failed reloads do not.
  async function receive(messageId: string): Promise<void> {
    const context = directContext.value
    const conversation = conversationId.value
    if (!context) throw new Error(WALLET_DIRECT_ONLY_TEXT)
    await wechat.handleWalletMessage(conversation, 'red_packet', 'receive', messageId, context)
    // The money is there, whether or not the chat can be read again now.
    await Promise.allSettled([
      wechat.refreshMessages(conversation),
      wechat.loadConversations(context.initiatorVirtualAccountId),
    ])
  }

  /** Resolves to what went wrong, for the red packet to say; null when it has nothing more to say. */
  async function claimRedPacket(): Promise<string | null> {
    // Runs before the first await, still within the tap's own call, because browsers tie audio
    // playback to user gestures.
    primeCoinDropSound()
    const packet = redPacket.value
    if (!packet) return '领取失败，请重试'
    if (isReadOnly.value) return readOnlyText.value
    const isStillShown = () => redPacket.value === packet
    try {
      const { openedAt } = await getWechatWalletAccount()
      // If the packet was closed or replaced while the account was being read, the claim is not
      // sent.
      if (!isStillShown()) return null
      if (!openedAt) {
        waiting = packet
        redPacket.value = null
        cardSheetOpen.value = true
        return null
      }
    } catch (error) {
      return wechatErrorText(error, ORVIL_CARD_STATUS_UNREADABLE_TEXT)
    }
    // Stays undefined for an expired packet, so the detail page is not told that it was received.
    let status: string | undefined
    try {
      await receive(packet.messageId)
      markWalletSuccessSound(packet.messageId)
      status = 'received'
    } catch (error) {
      const message = sendErrorMessage(error) || '领取失败'
      // The direct-only text from receive is already meant for the user; other messages are turned
      // into readable text first.
      const text = message === WALLET_DIRECT_ONLY_TEXT ? message : chatSendErrorText(message)
      // An ordinary failure ends here with the packet still shown, ready for another try. Expiry
      // cannot be retried, so it is told in a toast and goes on to the detail page.
      if (!isWalletEnvelopeExpiredError(message)) return text
      showCwGlobalToast(text)
    }
    // Closing the packet during the claim does not undo it; it just keeps the user where they are.
    if (isStillShown()) {
      redPacket.value = null
      openWalletMessageDetail(packet.messageId, 'red_packet', status)
    }
    return null
  }

  return {
    isOverlayOpen: computed(() => redPacket.value !== null || cardSheetOpen.value),
    cardSheetOpen,
    isOpeningCard,
    redPacket,
    openWalletComposer,
    closeWalletSheet,
    openWalletCard,
    onWalletCardTap,
    claimRedPacket,
    requestTransferFromCharacter: useTransferRequest(room),
    // A running claim notices this through isStillShown: before sending it stops, afterwards it
    // skips the navigation.
    closeRedPacket: () => void (redPacket.value = null),
  }
}
