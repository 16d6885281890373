/*
 * Runs the send controller with faked account, peer, chat, dialogs and navigation, while its own
 * amount and card checks stay real. The tests tap several times, let sending fail, leave the page
 * at awkward moments and go beyond the balance, then look at what was asked, sent and closed. The
 * last one also types into nextAmountText key by key.
 */
import { effectScope, type EffectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { nextAmountText } from './next-amount-text'
import { useWalletSendController } from './use-wallet-send-controller'

const fakes = vi.hoisted(() => ({
  account: { userId: 'u', balance: 52_100, openedAt: 'then' },
  confirm: vi.fn(),
  alert: vi.fn(async () => undefined),
  goBack: vi.fn(),
  sendWalletMessage: vi.fn(),
}))
vi.mock('../../data/api/wallet', () => ({ getWechatWalletAccount: async () => fakes.account }))
vi.mock('../wallet-peer', () => ({
  findWalletPeer: async () => ({
    friend: { peerDisplayName: '林夏' },
    context: { peerCharacterId: 'ann', initiatorVirtualAccountId: 'me' },
  }),
}))
vi.mock('@/core/root/use-wechat', () => ({
  useWechat: () => ({
    sendWalletMessage: fakes.sendWalletMessage,
    refreshMessages: async () => undefined,
    loadConversations: async () => undefined,
  }),
}))
vi.mock('@/ui/dialog/use-dialog', () => ({ useDialog: () => fakes }))
vi.mock('@/shell/navigation/use-shell-navigation', () => ({
  useShellNavigation: () => ({
    goBack: fakes.goBack,
    currentRoute: { value: { appId: 'rerazozivuriv' } },
  }),
}))

beforeEach(() => {
  vi.clearAllMocks()
  vi.spyOn(console, 'info').mockReturnValue(undefined)
  fakes.confirm.mockResolvedValue(true)
  // The reset also drops the implementation that an earlier test has put in.
  fakes.sendWalletMessage.mockReset().mockResolvedValue({ ok: true })
  // Must be set before open, because the controller looks up its own page key when it is created.
  chatPageStack.value = [{ innerKey: 'a', pageName: 'SendRedPacket' }]
})

let scope: EffectScope

async function open(kind: 'red_packet' | 'transfer' = 'red_packet') {
  // The scope stands for the page: stopping it is how a test leaves.
  const page = (scope = effectScope()).run(() =>
    useWalletSendController({ conversationLocalId: 'dm:me:ann', kind }),
  )!
  // Without this submit would return at once, since the page isn't ready.
  await page.bootstrap()
  return page
}

test('a second tap while the first is being asked about pays nothing more', async () => {
  const page = await open()
  page.onAmountInput('5.2')
  // All three start before one has ended. The first sets isRunning before it waits for anything,
  // so the other two return.
  await Promise.all([page.submit(), page.submit('keyboard'), page.submit()])
  expect(fakes.confirm).toHaveBeenCalledTimes(1)
  expect(fakes.sendWalletMessage.mock.calls).toEqual([
    ['dm:me:ann', 'red_packet', 5.2, '恭喜发财，大吉大利', expect.anything()],
  ])
  expect(fakes.goBack).toHaveBeenCalledTimes(1)
})

test('an amount that may not have got through stays for another try', async () => {
  const page = await open()
  page.onAmountInput('5')
  fakes.sendWalletMessage.mockRejectedValueOnce(new Error('signal_submit_timeout'))
  await page.submit()
  expect(fakes.alert).toHaveBeenCalledWith('处理时间过长，请重试')
  expect([page.amountInput.value, fakes.goBack.mock.calls.length]).toEqual(['5', 0])
})

test.each([
  ['no other', []],
  ['no new one of the same kind', [{ innerKey: 'b', pageName: 'SendRedPacket' }]],
])('who has left the page meanwhile loses %s', async (_what, stack) => {
  const page = await open()
  page.onAmountInput('5')
  // The page changes while the money is under way. The top key is then "b" or missing instead of
  // "a", so leave does nothing.
  fakes.sendWalletMessage.mockImplementation(async () => void (chatPageStack.value = stack))
  await page.submit()
  expect(fakes.goBack).not.toHaveBeenCalled()
})

test('who leaves before the card has been read is asked and told nothing', async () => {
  const page = await open()
  page.onAmountInput('5')
  const submitting = page.submit()
  // submit is already waiting. When the card has been checked the page is gone, so the question
  // isn't asked and the keypad stays closed.
  scope.stop()
  await submitting
  expect([fakes.confirm.mock.calls.length, fakes.alert.mock.calls.length]).toEqual([0, 0])
  expect(page.showAmountKeyboard.value).toBe(false)
})

test('a transfer asks first, and is refused beyond the balance', async () => {
  const page = await open('transfer')
  // That is 52101 cents, one more than the balance of 52100.
  page.onAmountInput('521.01')
  await page.submit('keyboard')
  // The question comes although the balance is too small: a transfer checks the card only after
  // the user has agreed.
  expect(fakes.confirm.mock.lastCall![0].message).toBe('向林夏转账521.01Orvil？')
  expect(fakes.alert).toHaveBeenCalledWith('Orvil余额不足')
  expect(fakes.sendWalletMessage).not.toHaveBeenCalled()
  expect(page.showAmountKeyboard.value).toBe(true)
})

test('the keypad takes only what can become an amount', async () => {
  const typed = (keys: string, max?: number) =>
    [...keys].reduce((text, key) => {
      const next = nextAmountText(text, key, max)
      return next && next !== 'over-max' ? next.text : text
    }, '')
  // A leading point gets its zero, leading zeros fall away, and a third decimal or a second point
  // changes nothing. So "1.2.3" skips the second point and becomes "1.23".
  expect(['.', '07', '00', '1.234', '1.2.3', '0.0'].map((keys) => typed(keys))).toEqual([
    '0.',
    '7',
    '0',
    '1.23',
    '1.23',
    '0.0',
  ])
  // The limit of 200000 cents is 2000. The last zero of "20000" and the last digit of "2000.01"
  // would pass it and are dropped.
  expect([typed('20000', 200_000), typed('2000.01', 200_000)]).toEqual(['2000', '2000.0'])

  const page = await open()
  // The last text decides: "0" is below the limit and clears any notice, but it can't be sent.
  for (const text of ['2000', '20000', '0']) page.onAmountInput(text)
  expect([page.amountInput.value, page.amountLimitNotice.value, page.canSubmitAmount.value]).toEqual([
    '0',
    false,
    false,
  ])
})
