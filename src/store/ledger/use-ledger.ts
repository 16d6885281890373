import { computed, reactive, ref, shallowRef } from 'vue'
import {
  getSceneBill,
  listBatteryLedger,
  type BatteryLedgerEntry,
  type BatterySceneBill,
} from '../data/ledger'
import { LEDGER_FILTERS } from './ledger-rows'

const LEDGER_PAGE_SIZE = 50

/** Everything that went in and out, page by page, and what single answers were paid with. */
export function useLedger(showToast: (text: string) => void) {
  const entries = shallowRef<BatteryLedgerEntry[]>([])
  const nextOffset = ref<number | null>(null)
  const isLoading = ref(false)
  const isLoadingMore = ref(false)
  const failure = ref('')
  const kind = ref('')
  const bills = reactive(new Map<string, BatterySceneBill>())
  const loadingBills = reactive(new Set<string>())
  let request = 0

  const emptyText = computed(() => {
    const hasMore = nextOffset.value !== null
    if (kind.value) return hasMore ? '这一段没有这类账单，可查看更多' : '没有这类账单'
    return hasMore ? '正在计算最新账单' : '还没有电池账单'
  })

  const readPage = (offset: number) =>
    listBatteryLedger({ limit: LEDGER_PAGE_SIZE, offset, kind: kind.value })

  /** An answer to an earlier filter comes too late. */
  async function load(): Promise<void> {
    request += 1
    const own = request
    isLoading.value = true
    isLoadingMore.value = false
    failure.value = ''
    try {
      const page = await readPage(0)
      if (own !== request) return
      entries.value = page.items
      nextOffset.value = page.nextOffset
    } catch {
      if (own === request) failure.value = '暂时无法获取账单'
    } finally {
      if (own === request) isLoading.value = false
    }
  }

  async function loadMore(): Promise<void> {
    if (nextOffset.value === null || isLoadingMore.value) return
    const own = request
    isLoadingMore.value = true
    failure.value = ''
    try {
      const page = await readPage(nextOffset.value)
      if (own !== request) return
      entries.value = [...entries.value, ...page.items]
      nextOffset.value = page.nextOffset
    } catch {
      if (own === request) failure.value = '暂时无法获取更多账单'
    } finally {
      if (own === request) isLoadingMore.value = false
    }
  }

  async function chooseFilter(key: string): Promise<void> {
    const next = key !== 'all' && LEDGER_FILTERS.some((filter) => filter.key === key) ? key : ''
    if (next === kind.value) return
    kind.value = next
    await load()
  }

  async function loadBill(lockNo: string): Promise<void> {
    if (loadingBills.has(lockNo)) return
    loadingBills.add(lockNo)
    try {
      bills.set(lockNo, await getSceneBill(lockNo))
    } catch {
      showToast('暂时无法获取本次消费详情')
    } finally {
      loadingBills.delete(lockNo)
    }
  }

  return {
    entries,
    nextOffset,
    isLoading,
    isLoadingMore,
    failure,
    kind,
    emptyText,
    bills,
    loadingBills,
    load,
    loadMore,
    chooseFilter,
    loadBill,
  }
}
