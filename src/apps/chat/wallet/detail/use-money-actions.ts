import { ref, type Ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { playCoinDropSound, primeCoinDropSound } from '@/core/sounds/sound-effects'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { getWechatWalletAccount, openWechatWalletCard } from '../../data/api/wallet'
import {
  ORVIL_CARD_OPEN_ACTION_TEXT,
  ORVIL_CARD_OPEN_CANCEL_TEXT,
  ORVIL_CARD_OPEN_MESSAGE,
  ORVIL_CARD_OPEN_TITLE,
  WALLET_DIRECT_ONLY_TEXT,
} from '../../data/rules/wallet-texts'
import type { WalletMessageSnapshot } from '../../data/wallet-notice-cache'
import { chatSendErrorText, isWalletEnvelopeExpiredError } from '@/ui/chat/chat-send-errors'
import { findWalletPeer } from '../wallet-peer'

/** Takes the money, or sends it back. */
export function useMoneyActions(detail: Ref<WalletMessageSnapshot | null>, reload: () => Promise<void>) {
  const wechat = useWechat()
  const { alert, confirm } = useDialog()
  /** What the user has asked for and not yet agreed to counts as well. */
  const isBusy = ref(false)
  const isSubmitting = ref(false)

  /** False when the user would rather not. */
  async function hasOpenCard(): Promise<boolean> {
    if ((await getWechatWalletAccount()).openedAt) return true
    const isAgreed = await confirm({
      title: ORVIL_CARD_OPEN_TITLE,
      message: ORVIL_CARD_OPEN_MESSAGE,
      confirmText: ORVIL_CARD_OPEN_ACTION_TEXT,
      cancelText: ORVIL_CARD_OPEN_CANCEL_TEXT,
    })
    if (isAgreed) await openWechatWalletCard()
    return isAgreed
  }

  async function settle(money: WalletMessageSnapshot, action: 'receive' | 'refund'): Promise<void> {
    const { conversationLocalId, messageId, kind } = money
    const peer = await findWalletPeer(conversationLocalId)
    if (!peer) return alert(WALLET_DIRECT_ONLY_TEXT)
    if (!(await hasOpenCard())) return
    const { context } = peer
    await wechat.handleWalletMessage(conversationLocalId, kind, action, messageId, context)
    if (kind === 'transfer' && action === 'receive') playCoinDropSound()
    // The money has moved: what can't be read again now must not look like a failure.
    await Promise.allSettled([
      wechat.refreshMessages(conversationLocalId),
      wechat.loadConversations(context.initiatorVirtualAccountId),
      reload(),
    ])
  }

  async function act(action: 'receive' | 'refund'): Promise<void> {
    const money = detail.value
    if (isBusy.value || !money) return
    isBusy.value = true
    // Only a tap may unlock the sound.
    if (money.kind === 'transfer' && action === 'receive') primeCoinDropSound()
    try {
      if (action === 'refund' && !(await confirm({ title: '确认退还吗？' }))) return
      isSubmitting.value = true
      await settle(money, action)
    } catch (error) {
      const message = (error instanceof Error && error.message) || '操作失败'
      if (isWalletEnvelopeExpiredError(message)) {
        showCwGlobalToast(chatSendErrorText(message))
        await reload()
      } else {
        // An unanswered try may have moved it, and so may another device.
        void reload()
        await alert(chatSendErrorText(message))
      }
    } finally {
      isBusy.value = false
      isSubmitting.value = false
    }
  }

  return { isSubmitting, receive: () => act('receive'), refund: () => act('refund') }
}
