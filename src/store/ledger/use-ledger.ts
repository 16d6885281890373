/*
 * Keeps the ledger's pages, the chosen filter and the bills of single answers. Each page request
 * reads kind afresh, while bills are loaded one by one under their lock number, apart from the
 * pages.
 */
import { reactive, ref } from 'vue'
import { usePages } from '@/ui/loading/use-pages'
import { getSceneBill, listBatteryLedger, type BatterySceneBill } from '../data/ledger'
import { LEDGER_FILTERS } from './ledger-rows'

const LEDGER_PAGE_SIZE = 50

/** Everything that went in and out, page by page, and what single answers were paid with. */
export function useLedger(showToast: (text: string) => void) {
  const kind = ref('')
  const bills = reactive(new Map<string, BatterySceneBill>())
  const loadingBills = reactive(new Set<string>())

  const entries = usePages(
    async (offset: number | null) => {
      // No offset yet means the first page; an empty kind stands for all entries.
      const query = { limit: LEDGER_PAGE_SIZE, offset: offset ?? 0, kind: kind.value }
      const { items, nextOffset } = await listBatteryLedger(query)
      return { items, next: nextOffset }
    },
    ({ id }) => id,
    { of: () => kind.value, failedText: '暂时无法获取账单' },
  )

  function chooseFilter(key: string): void {
    // 'all' and unknown keys both end as '', so only listed filters are sent.
    kind.value = key !== 'all' && LEDGER_FILTERS.some((filter) => filter.key === key) ? key : ''
  }

  async function loadBill(lockNo: string): Promise<void> {
    // Stops a second request while one is running; a bill already loaded is fetched again and
    // replaced.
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

  return { entries, kind, bills, loadingBills, chooseFilter, loadBill }
}
