/*
 * Takes the user from an amount to money sent in a direct chat. bootstrap comes first: it finds
 * the other side and looks at the card, and submit does nothing until pageReady and peer are set.
 * submit closes the keypad, lets isAgreed check the card and ask the user, and hands over to send,
 * which leaves the page on success. After a refusal or failure the keypad opens again with the
 * amount still there. isGone, set when the scope ends, holds back the question, the entry refusal
 * and the keypad.
 */
import { computed, nextTick, onScopeDispose, ref, shallowRef } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import { blurActiveEditable } from '@/ui/input/use-keyboard-dismiss-on-tap'
import { CHAT_APP_ID } from '../../data/chat-state'
import { friendRemarkOrName } from '../../data/rules/friend-names'
import { orvilCentsToUnits } from '../../data/rules/orvil-amounts'
import type { DirectSendContext } from '../../data/rules/send-context'
import type { WalletKind } from '../../data/rules/wallet-cards'
import { ORVIL_CARD_REQUIRED_TEXT, WALLET_DIRECT_ONLY_TEXT } from '../../data/rules/wallet-texts'
import { chatSendErrorText } from '@/ui/chat/chat-send-errors'
import { findWalletPeer } from '../wallet-peer'
import { useAmountInput } from './use-amount-input'
import { usePayingAccount } from './use-paying-account'
import { walletSendConfigOf } from './wallet-send-config'
import { loggedError, logWalletSend, type WalletSendSource } from './wallet-send-log'

export interface WalletSendOptions {
  conversationLocalId: string
  kind: WalletKind
}

interface WalletPeer {
  ctx: DirectSendContext
  peerName: string
  peerAvatarUrl: string
}

const PAGES: Record<WalletKind, string> = { red_packet: 'SendRedPacket', transfer: 'SendTransfer' }

export type WalletSendController = ReturnType<typeof useWalletSendController>

/** Sends a red packet or a transfer to the character of a direct chat. */
export function useWalletSendController({ conversationLocalId, kind }: WalletSendOptions) {
  const wechat = useWechat()
  const { alert, confirm } = useDialog()
  const { currentRoute, goBack } = useShellNavigation()
  const config = walletSendConfigOf(kind)

  const noteInput = ref('')
  const keyboardOpen = ref(false)
  const noteEditorOpen = ref(false)
  // True only while the money is being sent; isRunning also covers the card check and the
  // question.
  const submitting = ref(false)
  const pageReady = ref(false)
  const peer = shallowRef<WalletPeer | null>(null)
  // Passed as a function, so that the displayed amount follows the keypad as it opens and closes.
  const amount = useAmountInput(kind, () => keyboardOpen.value)
  const account = usePayingAccount(kind, conversationLocalId)
  // Taken once, at creation. A later page of the same kind has another innerKey, and leave can
  // tell the two apart.
  const pageKey = chatPageStack.value.findLast(({ pageName }) => pageName === PAGES[kind])?.innerKey
  /** From the first tap to the last answer: a second tap must never pay twice. */
  let isRunning = false
  let isGone = false
  onScopeDispose(() => (isGone = true))

  /** Whoever has left the page meanwhile must not lose another one. */
  function leave(): void {
    const isOnTop =
      currentRoute.value.appId === CHAT_APP_ID && chatPageStack.value.at(-1)?.innerKey === pageKey
    if (isOnTop) goBack()
  }

  async function refuseEntry(text: string): Promise<void> {
    if (isGone) return
    await alert(text)
    // leave looks at the stack again, as the user may have gone while the text was up.
    leave()
  }

  function openKeyboard(): void {
    // Another page's text field keeps its focus.
    if (isGone) return
    blurActiveEditable()
    keyboardOpen.value = true
  }

  async function bootstrap(): Promise<void> {
    // Blocks submit while a repeated bootstrap is still looking for the peer.
    pageReady.value = false
    const found = await findWalletPeer(conversationLocalId)
    if (!found) return refuseEntry(WALLET_DIRECT_ONLY_TEXT)
    peer.value = {
      ctx: found.context,
      peerName: friendRemarkOrName(found.friend)?.trim() || '对方',
      peerAvatarUrl: found.friend.peerAvatarUrl?.trim() ?? '',
    }
    const cached = account.freshAccount()
    // Without a cached account the page opens all the same, and the reading below decides.
    if (cached && !cached.openedAt) return refuseEntry(ORVIL_CARD_REQUIRED_TEXT)
    pageReady.value = true
    await nextTick()
    openKeyboard()
    const reading = account.readAccount()
    // The reading goes on alone to renew the balance. It catches its own failures, so nobody has
    // to wait for it.
    if (cached) return
    const read = await reading
    // A failed read isn't a refusal here: canPay tries again at submit and tells the user then.
    if (read && !read.openedAt) await refuseEntry(ORVIL_CARD_REQUIRED_TEXT)
  }

  /** False when the user or the card says no. */
  async function isAgreed(amountCents: number, source: WalletSendSource): Promise<boolean> {
    const { title, message, confirmText } = config.confirmDialog
    const canPay = async () => {
      if (await account.canPay(amountCents)) return true
      logWalletSend('submit_blocked', { kind, source, reason: 'wallet_account_not_ready', amountCents })
      return false
    }
    // A red packet checks the card before the question, a transfer after it, so each is checked
    // once per submit.
    if (kind === 'red_packet' && !(await canPay())) return false
    // The check may have waited for the server, and the user may have left by now.
    if (isGone) return false
    logWalletSend('confirm_open', { kind, source, amountCents })
    const ok = await confirm({
      title,
      message: message(peer.value?.peerName ?? '', amountCents),
      confirmText,
      cancelText: '再想想',
    })
    logWalletSend('confirm_result', { kind, source, amountCents, ok })
    if (!ok) logWalletSend('confirm_cancelled', { kind, source, amountCents })
    // A red packet has passed its check above. A cancelled transfer doesn't reach the card at all.
    return ok && (kind === 'red_packet' || canPay())
  }

  async function send(amountCents: number, source: WalletSendSource): Promise<void> {
    // submit has made sure that there is a peer.
    const { ctx } = peer.value!
    const note = config.resolveNote(noteInput.value)
    // The chat is given units and not cents: 520 cents go out as 5.2.
    const amountUnits = orvilCentsToUnits(amountCents)
    const { peerCharacterId } = ctx
    submitting.value = true
    logWalletSend('send_start', { kind, source, amountCents, amountUnits, peerCharacterId })
    try {
      await wechat.sendWalletMessage(conversationLocalId, kind, amountUnits, note, ctx)
    } catch (error) {
      const message = loggedError(error, '发送失败')
      logWalletSend('send_failed', { kind, source, amountCents, error: message })
      await alert(chatSendErrorText(message))
      // amountInput was not touched, so the same amount waits for another try.
      openKeyboard()
      return
    }
    // Outside the try and not awaited: the money has gone, and a failed refresh must not look like
    // a failed payment. The account is read last, whether or not the chat could be, to renew the
    // balance.
    Promise.all([
      wechat.refreshMessages(conversationLocalId),
      wechat.loadConversations(ctx.initiatorVirtualAccountId),
    ])
      // What can't be read again now comes with the next message.
      .catch(() => undefined)
      .finally(account.readAccount)
    logWalletSend('send_success', { kind, source, amountCents })
    leave()
  }

  async function submit(source: WalletSendSource = 'button'): Promise<void> {
    logWalletSend('submit_click', {
      kind,
      source,
      conversationLocalId,
      amountInput: amount.amountInput.value,
      pageReady: pageReady.value,
      canSubmitAmount: amount.canSubmitAmount.value,
      submitting: isRunning,
    })
    // Read once before the waits, so the amount that is asked about is the one that is sent.
    const amountCents = amount.amountCents.value
    // The last condition stops zero as well as null.
    if (isRunning || !pageReady.value || !peer.value || !amount.canSubmitAmount.value || !amountCents) return
    // Set before the first wait, so a second tap in the same moment already finds it.
    isRunning = true
    try {
      keyboardOpen.value = false
      // Lets the closed keypad reach the page before a dialog opens.
      await nextTick()
      if (await isAgreed(amountCents, source)) await send(amountCents, source)
      else openKeyboard()
    } finally {
      // In finally, because an error left standing here would block every later submit.
      isRunning = false
      submitting.value = false
    }
  }

  function closeNoteEditor(): void {
    noteEditorOpen.value = false
    blurActiveEditable()
    // In sticky mode the keypad comes back after the note; otherwise it stays closed.
    if (config.keyboardMode === 'sticky') keyboardOpen.value = true
  }

  return {
    config,
    ...amount,
    walletBalance: account.walletBalance,
    noteInput,
    keyboardOpen,
    noteEditorOpen,
    submitting,
    pageReady,
    peer,
    showAmountKeyboard: computed(() => keyboardOpen.value && !noteEditorOpen.value),
    bootstrap,
    submit,
    closeNoteEditor,
    toggleAmountKeyboard(): void {
      blurActiveEditable()
      keyboardOpen.value = !keyboardOpen.value
    },
    closeAmountKeyboard: () => void (keyboardOpen.value = false),
    openNoteEditor(): void {
      // Remembered as closed and not just hidden, so closeNoteEditor decides whether it returns.
      keyboardOpen.value = false
      noteEditorOpen.value = true
    },
    onScrollPointerDown(event: PointerEvent): void {
      keyboardOpen.value = false
      blurActiveEditable(event)
    },
    onBack(): void {
      // The first step back closes only the note editor, and the next one leaves the page.
      if (noteEditorOpen.value) return closeNoteEditor()
      keyboardOpen.value = false
      goBack()
    },
  }
}
