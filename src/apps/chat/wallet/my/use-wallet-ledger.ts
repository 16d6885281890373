/*
 * Keeps the ledger's rows, next offset, monthly totals and selected month in one object that is
 * replaced as a whole. reload reads the first page and the totals, loadMore appends a page,
 * loadSummary adds one month's totals, and loadRowsOfMonth repeats loadMore until the selected
 * month is reached. They share a generation that reload and reset raise, and an answer that
 * belongs to an older one is dropped. Failures go to the caller and leave the ledger untouched.
 */
import { computed, ref, shallowRef } from 'vue'
import {
  getWechatWalletLedgerSummaries,
  listWechatWalletLedger,
  type WalletLedgerSummaries,
  type WalletPeriodSummary,
} from '../../data/api/wallet'
import type { WalletLedgerRow } from '../../data/rules/wallet-ledger-rows'

interface Ledger {
  rows: readonly WalletLedgerRow[]
  summaries: Readonly<Record<string, WalletPeriodSummary>>
  currentPeriodKey: string
  selectedPeriodKey: string
  /**
   * Null when there is no further page, and before the first one is read.
   */
  nextOffset: number | null
}

const EMPTY: Ledger = {
  rows: [],
  summaries: {},
  currentPeriodKey: '',
  selectedPeriodKey: '',
  nextOffset: null,
}
const PAGE = { limit: 50, periodGranularity: 'month' } as const

/** What came and went, month by month. Every change is made as a whole or not at all. */
export function useWalletLedger() {
  // Shallow: only a new object is noticed, and a change inside the old one would update nothing.
  const ledger = shallowRef(EMPTY)
  const ledgerLoading = ref(false)
  const ledgerInitialized = ref(false)
  const loadingMore = ref(false)
  const summaryLoading = ref(false)
  /** A reload makes what is still on its way worthless. */
  let generation = 0

  const visibleItems = computed(() => {
    const { rows, selectedPeriodKey } = ledger.value
    return selectedPeriodKey ? rows.filter(({ periodKey }) => periodKey === selectedPeriodKey) : []
  })

  /** The totals of an old month are known before its rows are. */
  const lacksRows = computed(() => {
    const { rows, selectedPeriodKey, nextOffset } = ledger.value
    // Takes the rows as newest first. Keys such as 2026-03-01 sort as text in the order of their
    // dates.
    const oldest = rows.at(-1)?.periodKey ?? ''
    // With January selected and March the oldest row, January may still come. Once the oldest is
    // January or earlier, a month without rows really is empty.
    return nextOffset !== null && !visibleItems.value.length && oldest > selectedPeriodKey
  })

  async function summariesOf(rows: readonly WalletLedgerRow[], known: Ledger['summaries']) {
    // Each month without totals is asked for once, however many rows it has; null means that none
    // was missing.
    const missing = [...new Set(rows.map(({ periodKey }) => periodKey))].filter((key) => !known[key])
    return missing.length ? getWechatWalletLedgerSummaries('month', missing.toSorted().toReversed()) : null
  }

  async function reload(): Promise<void> {
    // Taken before the first wait, so a later reload or reset can be told by the changed number.
    const mine = ++generation
    ledgerLoading.value = summaryLoading.value = true
    try {
      const [page, summaries] = await Promise.all([
        listWechatWalletLedger({ ...PAGE, offset: 0 }),
        getWechatWalletLedgerSummaries('month'),
      ])
      // Starts from EMPTY, so a reload that succeeds goes back to the current month; one that
      // fails keeps the old selection.
      const fresh = withSummaries(EMPTY, summaries)
      const further = await summariesOf(page.items, fresh.summaries)
      // Checked after the last wait and right before the change.
      if (mine !== generation) return
      ledger.value = {
        ...(further ? withSummaries(fresh, further) : fresh),
        rows: page.items,
        nextOffset: page.nextOffset,
      }
      ledgerInitialized.value = true
    } finally {
      // A reload that was overtaken leaves the flags to the newer one.
      if (mine === generation) ledgerLoading.value = summaryLoading.value = false
    }
  }

  async function loadMore(): Promise<void> {
    const { nextOffset } = ledger.value
    // One page at a time: two reads from the same offset would fetch the same rows.
    if (nextOffset === null || loadingMore.value) return
    const mine = generation
    loadingMore.value = true
    try {
      const page = await listWechatWalletLedger({ ...PAGE, offset: nextOffset })
      const further = await summariesOf(page.items, ledger.value.summaries)
      if (mine !== generation) return
      // Read again after the waits, so that a month selected or totals loaded meanwhile are kept.
      const known = further ? withSummaries(ledger.value, further) : ledger.value
      ledger.value = { ...known, rows: joinRows(known.rows, page.items), nextOffset: page.nextOffset }
    } finally {
      loadingMore.value = false
    }
  }

  async function loadSummary(key: string): Promise<void> {
    if (ledger.value.summaries[key]) return
    const mine = generation
    summaryLoading.value = true
    try {
      const summaries = await getWechatWalletLedgerSummaries('month', [key])
      if (mine === generation) ledger.value = withSummaries(ledger.value, summaries)
    } finally {
      if (mine === generation) summaryLoading.value = false
    }
  }

  /** Reads on until the month's rows come, or older ones. */
  async function loadRowsOfMonth(): Promise<void> {
    const mine = generation
    // Stops when another page is being read, because loadMore would return at once and the loop
    // would spin. A failed page throws and ends it too.
    while (mine === generation && !loadingMore.value && lacksRows.value) await loadMore()
  }

  return {
    ledger,
    ledgerLoading,
    ledgerInitialized,
    loadingMore,
    summaryLoading,
    visibleItems,
    lacksRows,
    filterMonthKeys: computed(() => {
      const { currentPeriodKey, rows, summaries } = ledger.value
      // The current month is offered even without rows. Before the first answer its key is empty
      // and is filtered out below.
      const keys = [currentPeriodKey, ...rows.map(({ periodKey }) => periodKey), ...Object.keys(summaries)]
      return [...new Set(keys)].filter(Boolean).toSorted().toReversed()
    }),
    reload,
    loadMore,
    loadSummary,
    loadRowsOfMonth,
    select: (selectedPeriodKey: string) => void (ledger.value = { ...ledger.value, selectedPeriodKey }),
    reset(): void {
      // Keeps a reload that is still on its way from filling the ledger again.
      generation += 1
      ledger.value = EMPTY
      ledgerInitialized.value = ledgerLoading.value = summaryLoading.value = false
    },
  }
}

/** A month of which the server knows nothing gives way to the current one. */
function withSummaries(ledger: Ledger, { items, currentPeriodKey }: WalletLedgerSummaries): Ledger {
  // Totals from the new answer replace those held for the same month.
  const summaries = {
    ...ledger.summaries,
    ...Object.fromEntries(items.map((item) => [item.periodKey, item])),
  }
  const { selectedPeriodKey } = ledger
  return {
    ...ledger,
    summaries,
    currentPeriodKey,
    selectedPeriodKey: summaries[selectedPeriodKey] ? selectedPeriodKey : currentPeriodKey,
  }
}

/** New entries push the old ones on: the next page may begin with rows that are here already. */
function joinRows(rows: readonly WalletLedgerRow[], more: readonly WalletLedgerRow[]) {
  // With a and b here and b and c coming, the result is a, b, c.
  const known = new Set(rows.map(({ id }) => id))
  return [...rows, ...more.filter(({ id }) => !known.has(id))]
}
