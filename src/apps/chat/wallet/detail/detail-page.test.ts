/*
 * Mounts the real detail page over a faked wallet API, chat store, dialog and toast, and checks
 * what the viewer reads and may tap. The viewer is persona-b throughout, and money() describes a
 * pending transfer from ann to that persona unless a test overrides it. A test opens the page with
 * one server answer, swaps the answer, taps and then reads the page again, so the second text
 * proves that the detail was reloaded.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { cacheWalletNotice, type WalletMessageSnapshot } from '../../data/wallet-notice-cache'
import WalletMessageDetailPage from './WalletMessageDetailPage.vue'

/**
 * Hoisted because vi.mock factories run before the imports. The one object serves as wallet API,
 * chat store and dialog, so its names must suit all three. refreshMessages rejects by default,
 * which puts a failing chat refresh behind each successful receipt.
 */
const fakes = vi.hoisted(() => ({
  getWechatWalletMessageDetail: vi.fn(),
  // Any non-empty openedAt counts as an open card, so receiving goes ahead without asking; confirm
  // is not faked.
  getWechatWalletAccount: async () => ({ openedAt: 'then' }),
  handleWalletMessage: vi.fn(async () => ({ ok: true })),
  refreshMessages: vi.fn(async () => Promise.reject(new Error('offline'))),
  alert: vi.fn(),
  toast: vi.fn(),
}))
vi.mock('../../data/api/wallet', () => fakes)
vi.mock('../wallet-peer', () => ({ findWalletPeer: async () => ({ context: {} }) }))
vi.mock('@/core/sounds/sound-effects', () => ({
  playCoinDropSound: () => undefined,
  primeCoinDropSound: () => undefined,
}))
vi.mock('@/core/root/use-wechat', () => ({
  useWechat: () => ({ ...fakes, messagesFor: () => [], loadConversations: async () => undefined }),
}))
vi.mock('@/core/root/shell-profile', () => ({ useTheme: () => ({ getSlot: () => undefined }) }))
// The other exports stay real; only the mask is replaced. Its account id must not be empty, or
// loading fails before the API is called.
vi.mock('@/core/session/acting-identity', async (original) => ({
  ...(await original<object>()),
  useEffectiveMask: () => ({ characterId: ref('persona-b'), virtualAccountId: ref('account-b') }),
}))
vi.mock('@/ui/dialog/use-dialog', () => ({ useDialog: () => fakes }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: fakes.toast }))
// Clears the recorded calls but not the implementations, so a detail answer lasts until the next
// one is set.
beforeEach(() => void vi.clearAllMocks())

const money = (fields: Partial<WalletMessageSnapshot>) =>
  ({
    messageId: 'm',
    kind: 'transfer',
    amount: 1250,
    status: 'pending',
    senderDisplayName: '林夏',
    senderCharacterId: 'ann',
    receiverCharacterId: 'persona-b',
    sentByUser: false,
    text: '车费',
    ...fields,
  }) as WalletMessageSnapshot

async function open(detail: Partial<WalletMessageSnapshot>, props: object = {}) {
  // Set before mounting and not just once, so a reload gets the same answer until the test changes
  // it.
  fakes.getWechatWalletMessageDetail.mockResolvedValue(money(detail))
  const page = mount(WalletMessageDetailPage, {
    props: { conversationLocalId: 'dm:a:b', messageId: 'm', kind: 'transfer', ...props },
  })
  await flushPromises()
  return page
}

test('money that has arrived is no failure, though the chat can not be read again', async () => {
  const page = await open({})
  expect(page.text()).toContain('待你收款')
  // Changed between opening and tapping: the first load said pending, and the reload after the tap
  // says received.
  fakes.getWechatWalletMessageDetail.mockResolvedValue(money({ status: 'received' }))
  await page.get('.receive').trigger('click')
  await flushPromises()
  expect(page.text()).toContain('你已收款')
  expect(fakes.handleWalletMessage).toHaveBeenCalledTimes(1)
  expect(fakes.alert).not.toHaveBeenCalled()
})

test('money that came too late is told in passing', async () => {
  const page = await open({})
  // The expired code takes the branch that shows a toast and reloads, with no dialog to close.
  fakes.handleWalletMessage.mockRejectedValueOnce(new Error('wechat_wallet_envelope_expired'))
  fakes.getWechatWalletMessageDetail.mockResolvedValue(money({ status: 'expired_refunded' }))
  await page.get('.receive').trigger('click')
  await flushPromises()
  expect(fakes.toast).toHaveBeenCalledWith('已超时，将由系统自动退还')
  expect([fakes.alert.mock.calls.length, page.text().includes('已超时退还')]).toEqual([0, true])
})

test('money that was taken elsewhere is no longer offered', async () => {
  const page = await open({})
  // Any code other than the expired one raises the dialog. The reload runs beside it unawaited, so
  // flushPromises has to let it finish before the page is read.
  fakes.handleWalletMessage.mockRejectedValueOnce(new Error('wechat_wallet_envelope_settled'))
  fakes.getWechatWalletMessageDetail.mockResolvedValue(money({ status: 'received' }))
  await page.get('.receive').trigger('click')
  await flushPromises()
  expect(fakes.alert).toHaveBeenCalledTimes(1)
  expect([page.text().includes('你已收款'), page.find('.receive').exists()]).toEqual([true, false])
})

test.each<[string, Partial<WalletMessageSnapshot>, object, string, boolean]>([
  ['its receiver', {}, {}, '待你收款', true],
  ['who only looks on', {}, { readonly: true }, '待你收款', false],
  ['another persona of its receiver', { receiverCharacterId: 'persona-a' }, {}, '待你收款', false],
  [
    'another persona of its sender',
    {
      senderCharacterId: 'persona-a',
      receiverCharacterId: 'ann',
      sentByUser: true,
      counterpartyName: '林夏',
    },
    {},
    '待林夏收款',
    false,
  ],
  [
    'its sender, when the other has no name',
    { senderCharacterId: 'persona-b', receiverCharacterId: 'ann', counterpartyName: null },
    {},
    '待对方收款',
    false,
  ],
])('seen by %s', async (_who, detail, props, line, canTake) => {
  // The button needs more than a pending state: in the third row the receiver is persona-a, so
  // persona-b reads the same line as the receiver but gets no button.
  const page = await open(detail, props)
  expect(page.text()).toContain(line)
  expect(page.find('.receive').exists()).toBe(canTake)
})

test('what the chat knew stays when the server does not answer', async () => {
  // Cached under an id of its own, so that of the two pages only this one has something to show
  // before the server fails.
  cacheWalletNotice(money({ messageId: 'known' }))
  fakes.getWechatWalletMessageDetail.mockRejectedValue(new Error('wechat_wallet_message_detail_failed'))
  const props = { conversationLocalId: 'dm:a:b', kind: 'transfer' as const }
  const known = mount(WalletMessageDetailPage, { props: { ...props, messageId: 'known' } })
  const unknown = mount(WalletMessageDetailPage, { props: { ...props, messageId: 'unknown' } })
  await flushPromises()
  // The amount 1250 is shown as 12.50.
  expect(known.text()).toContain('12.50')
  // The pattern spans the whole alert: the general text and the retry button, without the raw
  // error code.
  expect(unknown.get('[role=alert]').text()).toMatch(/^加载失败\s*重试$/)
})
