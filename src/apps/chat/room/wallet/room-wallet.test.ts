/*
 * Tests useRoomWallet with the wallet API, chat calls, navigation, dialog and toast replaced by
 * one shared object of fakes, and mounts RedPacketOpenOverlay by itself. enterRoom builds a room
 * with one peer and a finder that answers any id with a pending message. The wallet tests tap a
 * card, claim or open the wallet card, then look at the shown state, the navigation and the cached
 * notice.
 */
import { mount } from '@vue/test-utils'
import { computed, effectScope, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { getCachedWalletNotice } from '../../data/wallet-notice-cache'
import type { FoundMessage } from '../blocks/use-message-blocks'
import type { RoomFacts } from '../page/use-room-conversation'
import RedPacketOpenOverlay from './RedPacketOpenOverlay.vue'
import { useRoomWallet } from './use-room-wallet'

/**
 * One object stands in for several modules and composables, each caller picking the members it
 * needs. It is hoisted because the mock factories refer to it.
 */
const fakes = vi.hoisted(() => ({
  getWechatWalletAccount: vi.fn(),
  openWechatWalletCard: vi.fn(),
  handleWalletMessage: vi.fn(),
  refreshMessages: async () => undefined,
  loadConversations: async () => undefined,
  navigate: vi.fn(),
  alert: vi.fn(),
  toast: vi.fn(),
}))
vi.mock('../../data/api/wallet', () => fakes)
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => fakes }))
vi.mock('@/core/sounds/sound-effects', () => ({ primeCoinDropSound: () => undefined }))
// Other exports of this module stay real; the mask is replaced so that 'me' is the acting
// character.
vi.mock('@/core/session/acting-identity', async (original) => ({
  ...(await original<object>()),
  useEffectiveMask: () => ({ characterId: ref('me') }),
}))
vi.mock('@/shell/navigation/use-shell-navigation', () => ({ useShellNavigation: () => fakes }))
vi.mock('@/core/root/shell-profile', () => ({ useTheme: () => ({ getSlot: () => undefined }) }))
vi.mock('@/ui/dialog/use-dialog', () => ({ useDialog: () => fakes }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: fakes.toast }))

beforeEach(() => {
  vi.clearAllMocks()
  // By default the card is already open and claims succeed. Tests change a single call with the
  // Once variants, after which these answers apply again.
  fakes.getWechatWalletAccount.mockResolvedValue({ openedAt: 'then' })
  fakes.openWechatWalletCard.mockResolvedValue({ openedAt: 'now' })
  fakes.handleWalletMessage.mockResolvedValue({ ok: true })
})

function enterRoom(isReadOnly = false) {
  const room = {
    conversationId: ref('dm:me:ann'),
    directContext: ref({ peerCharacterId: 'ann' }),
    peerCharacterId: ref('ann'),
    isReadOnly: ref(isReadOnly),
    isHistoryOnly: ref(false),
    characters: computed(() => new Map([['ann', { displayName: '安', avatarUrl: '/a' }]])),
  }
  const composer = { resetComposerUi: vi.fn(), plusPanelOpen: computed(() => false) }
  // The id 'mine' makes the acting character the sender; any other id makes it ann.
  const find = (id: string) =>
    ({
      message: {
        id,
        body: '',
        senderCharacterId: id === 'mine' ? 'me' : 'ann',
        metadata: { walletAmount: 520, walletStatus: 'pending' },
      },
      senderName: '安',
      senderAvatarUrl: '/a',
    }) as unknown as FoundMessage
  return effectScope().run(() => useRoomWallet(room as unknown as RoomFacts, composer, find))!
}
const packet = (messageId: string) => ({ messageId, kind: 'red_packet' as const })

test('a red packet waits for the card, comes back, and leads to what was in it', async () => {
  const wallet = enterRoom()
  wallet.onWalletCardTap(packet('p'))
  // For this one read there is no opened card, so the claim puts the packet aside and shows the
  // card sheet. Its null means there is no error to display, not that money was received.
  fakes.getWechatWalletAccount.mockResolvedValueOnce({ openedAt: null })
  expect(await wallet.claimRedPacket()).toBeNull()
  expect([wallet.redPacket.value, wallet.cardSheetOpen.value]).toEqual([null, true])
  await wallet.openWalletCard()
  expect([wallet.redPacket.value?.messageId, wallet.cardSheetOpen.value]).toEqual(['p', false])
  // The second claim reads the default account with an opened card, so it goes through to the
  // detail page.
  expect(await wallet.claimRedPacket()).toBeNull()
  expect(fakes.navigate.mock.lastCall).toMatchObject([{}, 'WalletMessageDetail', { messageId: 'p' }])
  expect(getCachedWalletNotice('p')).toMatchObject({
    status: 'received',
    amount: 520,
    senderDisplayName: '安',
    receiverDisplayName: '我',
  })
})

test('a claim that fails is told on the packet; one that came too late leads on', async () => {
  const wallet = enterRoom()
  wallet.onWalletCardTap(packet('p'))
  fakes.handleWalletMessage.mockRejectedValueOnce(new Error('ws_not_connected'))
  expect(await wallet.claimRedPacket()).toBe('网络错误，请重试')
  // The packet is still shown after the first failure, so it can be claimed again without another
  // tap.
  fakes.handleWalletMessage.mockRejectedValueOnce(new Error('wechat_wallet_envelope_expired'))
  expect(await wallet.claimRedPacket()).toBeNull()
  expect(fakes.toast).toHaveBeenCalledWith('已超时，将由系统自动退还')
  // The one navigation belongs to the expired claim; the network failure stayed on the packet.
  expect(fakes.navigate).toHaveBeenCalledTimes(1)

  const others = enterRoom(true)
  others.onWalletCardTap(packet('q'))
  expect(await others.claimRedPacket()).toBe('以上是对方的手机内容')
})

test('own money opens at once, named from both sides', () => {
  // The acting character is the sender, so the tap skips the opening overlay and caches the notice
  // on its way to the detail page.
  enterRoom().onWalletCardTap(packet('mine'))
  expect(getCachedWalletNotice('mine')).toMatchObject({
    senderDisplayName: '我',
    receiverDisplayName: '安',
    counterpartyAvatarUrl: '/a',
    cardStatusText: '待领取',
    text: '恭喜发财，大吉大利',
  })
})

test('the coin turns once at a time', async () => {
  const sender = { senderName: '安', senderAvatarUrl: '', senderCharacterId: 'ann', messageText: '好' }
  const overlay = mount(RedPacketOpenOverlay, {
    props: { open: true, ...sender },
    global: { stubs: { teleport: true, transition: true } },
  })
  const coin = overlay.get('.coin')
  await coin.trigger('click')
  await coin.trigger('click')
  // Neither the second click nor a click on the mask has an effect while the coin is turning.
  await overlay.get('.mask').trigger('click')
  expect(overlay.emitted()).toMatchObject({ open: [[]] })
  expect(overlay.emitted('close')).toBeUndefined()
  // Reporting an error frees the coin, so the next click emits a second open.
  overlay.vm.markError('再试试')
  await overlay.vm.$nextTick()
  expect(overlay.text()).toContain('再试试')
  await coin.trigger('click')
  expect(overlay.emitted('open')).toHaveLength(2)
})
