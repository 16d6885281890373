/*
 * Runs the wallet composable against a faked wallet API whose ledger has three pages. The tests
 * follow a month that lies beyond the first page, a read that fails halfway, and a refresh that
 * fails, and compare the selected month, the rows and the error texts after each.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useMyWallet } from './use-my-wallet'

const fakes = vi.hoisted(() => ({
  getWechatWalletAccount: vi.fn(),
  listWechatWalletLedger: vi.fn(),
  getWechatWalletLedgerSummaries: vi.fn(),
}))
vi.mock('../../data/api/wallet', () => fakes)

const MARCH = '2026-03-01'
const JANUARY = '2026-01-01'
const row = (id: string, periodKey: string) => ({ id, periodKey })

beforeEach(() => {
  fakes.getWechatWalletAccount.mockResolvedValue({ userId: 'u', balance: 5, openedAt: 'then' })
  fakes.getWechatWalletLedgerSummaries.mockImplementation(async () => ({
    currentPeriodKey: MARCH,
    items: [MARCH, JANUARY].map((periodKey) => ({ periodKey, expense: 0, income: 100 })),
  }))
  // The offset serves as a page index: 0 leads to 1, 1 to 2, and 2 ends with null. Row a stands on
  // the first two pages, as when a new entry pushes the old ones on.
  fakes.listWechatWalletLedger.mockImplementation(async ({ offset }: { offset: number }) => ({
    items: [[row('a', MARCH)], [row('a', MARCH), row('b', '2026-02-01')], [row('c', JANUARY)]][offset],
    nextOffset: offset < 2 ? offset + 1 : null,
  }))
})

test('a month whose rows lie further back is read up to them', async () => {
  const wallet = useMyWallet()
  await wallet.bootstrap()
  expect(wallet.visibleItems.value).toHaveLength(1)
  await wallet.selectPeriod(JANUARY)
  expect(wallet.visibleItems.value).toMatchObject([{ id: 'c' }])
  await wallet.selectPeriod(MARCH)
  // Row a was read twice on the way to January and must be here once.
  expect(wallet.visibleItems.value).toMatchObject([{ id: 'a' }])
})

test('a month whose rows could not be read is not empty, and can be asked for again', async () => {
  const wallet = useMyWallet()
  await wallet.bootstrap()
  // Rejects one call only. bootstrap has already read the first page, so the second one fails, and
  // loadMore below gets the usual answers again.
  fakes.listWechatWalletLedger.mockRejectedValueOnce(new Error('wechat_wallet_ledger_failed'))
  await wallet.selectPeriod(JANUARY)
  expect([wallet.lacksRows.value, wallet.moreErrorText.value]).toEqual([true, '加载失败'])
  await wallet.loadMore()
  expect([wallet.lacksRows.value, wallet.moreErrorText.value]).toEqual([false, ''])
  expect(wallet.visibleItems.value).toMatchObject([{ id: 'c' }])
})

test('a refresh that fails leaves everything as it was', async () => {
  const wallet = useMyWallet()
  await wallet.bootstrap()
  await wallet.selectPeriod(JANUARY)
  // The summaries still answer, so this also shows that half a reload isn't kept.
  fakes.listWechatWalletLedger.mockRejectedValueOnce(new Error('wechat_wallet_ledger_failed'))
  await wallet.refreshIfOpened()
  expect(wallet.errorText.value).toBe('加载失败')
  expect([wallet.selectedPeriodKey.value, wallet.visibleItems.value.length]).toEqual([JANUARY, 1])
  expect([wallet.ledgerLoading.value, wallet.summaryLoading.value]).toEqual([false, false])
})
