/*
 * Reads ordinary and Apple coupons page by page, turns both into the same kind of row and shows
 * them as one list. Each kind has its own pages and its own failure, so one can fail while the
 * other's rows stay. The tab decides which of them feed the rows and which are asked for more.
 * `reload` reads both whatever the tab is.
 */
import { computed, ref } from 'vue'
import { usePages, type Page } from '@/ui/loading/use-pages'
import { listAppleOfferCodeCoupons } from './apple-coupon-api'
import type { AppleOfferCodeCoupon } from './apple-coupon-records'
import { listMarketingCoupons } from './marketing-api'
import type { Coupon } from './marketing-records'

export type CouponTab = 'all' | 'ordinary' | 'apple'

export interface CouponRow {
  id: string
  templateId: string
  isApple: boolean
  title: string
  description: string
  status: string
  validUntil: string
}

const ordinaryRow = (coupon: Coupon): CouponRow => ({
  id: coupon.couponId,
  templateId: coupon.templateId,
  isApple: coupon.isApple,
  title: coupon.templateName || '优惠券',
  description: coupon.description || '在支持优惠券的结算页面使用',
  status: coupon.status,
  validUntil: coupon.validUntil,
})

const appleRow = ({ id, templateId, codeId, status, validUntil }: AppleOfferCodeCoupon): CouponRow => ({
  id,
  templateId,
  isApple: true,
  title: 'Apple 专属优惠',
  description: codeId ? '优惠码已备好，查看后前往 Apple 兑换' : '选择适用商品，获取专属优惠码',
  status,
  validUntil,
})

/** Both kinds of coupon in one list. One that can't be read leaves the other where it is. */
export function useMyCoupons() {
  const tab = ref<CouponTab>('all')
  const failures = ref<string[]>([])

  function readRows(
    name: string,
    read: (cursor: string | null, signal: AbortSignal) => Promise<Page<CouponRow, string>>,
  ) {
    return usePages(
      async (cursor: string | null, signal) => {
        // Without a cursor the list is read from its start, which takes back this list's own
        // failure. The other list's name stays, as the two load side by side.
        if (!cursor) failures.value = failures.value.filter((each) => each !== name)
        try {
          return await read(cursor, signal)
        } catch (error) {
          // An aborted read was given up and is no failure to tell of. A name goes in once at
          // most, and the error is thrown on so that `usePages` learns of it too.
          if (!signal.aborted && !failures.value.includes(name)) failures.value.push(name)
          throw error
        }
      },
      ({ id }) => id,
    )
  }
  const ordinary = readRows('结算优惠券', async (cursor, signal) => {
    const { records, hasMore, nextAfterId } = await listMarketingCoupons(cursor, signal)
    // `hasMore` decides here: when it is false the paging ends with null, even if the answer still
    // names a `nextAfterId`.
    return { items: records.map(ordinaryRow), next: hasMore ? nextAfterId : null }
  })
  const apple = readRows('Apple 优惠券', async (cursor, signal) => {
    const { records, nextAfterId } = await listAppleOfferCodeCoupons(cursor, signal)
    return { items: records.map(appleRow), next: nextAfterId }
  })

  // The ordinary list comes first under 'all', and `rows` relies on that order when an id turns up
  // twice.
  const shown = computed(() => [
    ...(tab.value === 'apple' ? [] : [ordinary]),
    ...(tab.value === 'ordinary' ? [] : [apple]),
  ])
  const rows = computed(() => {
    const byId = new Map<string, CouponRow>()
    for (const row of shown.value.flatMap(({ data }) => data.value ?? [])) {
      // One for the App Store stands in both lists.
      const isElsewhere = tab.value === 'ordinary' && row.isApple
      // The first row with an id wins. Under 'all' a coupon in both lists keeps the title from its
      // ordinary row; under 'apple' only the Apple row is there to be shown.
      if (!byId.has(row.id) && !isElsewhere) byId.set(row.id, row)
    }
    return [...byId.values()]
  })
  // Looks at both lists, not just the shown ones, so `loadMore` also waits for a read that runs
  // behind another tab.
  const isLoading = computed(() =>
    [ordinary, apple].some((each) => each.isLoading.value || each.isLoadingMore.value),
  )
  const hasMore = computed(() => shown.value.some((each) => each.hasMore.value))
  const errorText = computed(() =>
    failures.value.length ? `${failures.value.join('、')}暂未加载成功，请重试` : '',
  )

  async function reload(): Promise<void> {
    await Promise.all([ordinary.load(), apple.load()])
  }

  async function loadMore(): Promise<void> {
    if (!isLoading.value) await Promise.all(shown.value.map((each) => each.loadMore()))
  }

  return { tab, rows, isLoading, hasMore, errorText, reload, loadMore }
}
