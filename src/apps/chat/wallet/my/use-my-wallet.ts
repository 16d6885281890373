/*
 * Joins the wallet's account with its ledger into one state for a page and turns failures into
 * texts. The ledger's methods throw, and attempt catches that and writes to errorText or
 * moreErrorText. bootstrap or openCard has to succeed in applying an account before
 * refreshIfOpened does anything. A chosen month is selected at once, then its totals are read,
 * then its rows.
 */
import { computed, ref } from 'vue'
import { getSessionUserId } from '@/core/session/access'
import { getWechatWalletAccount, openWechatWalletCard } from '../../data/api/wallet'
import { wechatErrorText } from '../../data/rules/error-text'
import { getFreshWalletAccount, type WalletAccount } from '../../data/wallet-account-cache'
import { useWalletLedger } from './use-wallet-ledger'

export type MyWallet = ReturnType<typeof useMyWallet>

/** The money card with its balance, and what came and went. */
export function useMyWallet() {
  const { ledger, visibleItems, filterMonthKeys, ...months } = useWalletLedger()
  const accountReady = ref(false)
  const opened = ref(false)
  const balance = ref(0)
  const cardNumber = ref<string | null>(null)
  const opening = ref(false)
  const errorText = ref('')
  /** Said beside the button that asked for more. */
  const moreErrorText = ref('')
  const viewSheetOpen = ref(false)

  function apply(account: WalletAccount): void {
    // A balance that doesn't read as a number becomes 0.
    balance.value = Number(account.balance) || 0
    cardNumber.value = account.cardNumber ?? null
    opened.value = Boolean(account.openedAt)
    accountReady.value = true
  }

  /** False after a failure, which stands on the page. */
  async function attempt(
    failedText: string,
    work: () => Promise<unknown>,
    said = errorText,
  ): Promise<boolean> {
    // Each new try clears both texts, so an old failure doesn't stand beside it.
    errorText.value = moreErrorText.value = ''
    try {
      await work()
      return true
    } catch (error) {
      said.value = wechatErrorText(error, failedText)
      return false
    }
  }

  const readAccount = async () => apply(await getWechatWalletAccount())

  return {
    ...months,
    accountReady,
    opened,
    balance,
    cardNumber,
    opening,
    errorText,
    moreErrorText,
    viewSheetOpen,
    visibleItems,
    filterMonthKeys,
    selectedPeriodKey: computed(() => ledger.value.selectedPeriodKey),
    nextOffset: computed(() => ledger.value.nextOffset),
    toolbarPeriodSummary: computed(() => {
      const { selectedPeriodKey, summaries } = ledger.value
      // Without a selected month the totals are unknown; a selected month without totals counts as
      // zero.
      if (!selectedPeriodKey) return { expense: undefined, income: undefined }
      return summaries[selectedPeriodKey] ?? { expense: 0, income: 0 }
    }),

    async bootstrap(): Promise<void> {
      const cached = getFreshWalletAccount(getSessionUserId())
      // Shown at once, and kept if the reading below fails.
      if (cached) apply(cached)
      await attempt('加载失败', async () => {
        await readAccount()
        // apply has set opened by now, so this follows the account just read and not the cached
        // one.
        if (opened.value) await months.reload()
        else months.reset()
      })
    },
    async refreshIfOpened(): Promise<void> {
      if (!accountReady.value || !opened.value) return
      // Both run side by side, and the first failure decides the text.
      await attempt('加载失败', () => Promise.all([readAccount(), months.reload()]))
    },
    // While the selected month still lacks its rows this reads on until they come; otherwise it
    // reads one page.
    async loadMore(): Promise<void> {
      await attempt(
        '加载失败',
        months.lacksRows.value ? months.loadRowsOfMonth : months.loadMore,
        moreErrorText,
      )
    },
    async openCard(): Promise<void> {
      if (opening.value) return
      opening.value = true
      const isOpen = await attempt('开通失败', async () => apply(await openWechatWalletCard()))
      // The card stays open when its ledger can't be read, since apply has already run.
      if (isOpen && opened.value) await attempt('流水加载失败', months.reload)
      opening.value = false
    },
    async selectPeriod(key: string): Promise<void> {
      viewSheetOpen.value = false
      if (!key || key === ledger.value.selectedPeriodKey) return
      months.select(key)
      const isKnown = await attempt('汇总加载失败', () => months.loadSummary(key))
      // Rows are read only after the totals, and their failure is told beside the button, where
      // loadMore can try again.
      if (isKnown) await attempt('加载失败', months.loadRowsOfMonth, moreErrorText)
    },
  }
}
