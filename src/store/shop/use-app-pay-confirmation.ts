/*
 * Follows an order handed to WeChat or Alipay until the server's order status settles it. Leaving
 * and returning to the page set flags in the shared page.appPay, and a return leads to
 * checkAppPayResult, which turns WeChat's stored result, or the lack of one, into an action.
 * applyPayResultAction then drops the order, shows the notice or looks the order up, and
 * settleOrder brings balances and campaigns up to date. Another order may take over during a wait,
 * so results are compared with pay.orderNo before they touch it.
 */
import { useTimer } from '@/ui/preview/use-timer'
import {
  consumeWechatPayResult,
  isAlipayUsable,
  isWechatPayUsable,
  type WechatPayResult,
} from '../data/app-pay-bridges'
import {
  clearWechatAppConfirm,
  saveWechatAppConfirm,
  storedWechatAppConfirmChannel,
  storedWechatAppConfirmOrderNo,
} from '../data/app-pay-record'
import { getBatteryOrder, type PayChannel } from '../data/orders'
import {
  bindWechatPayResult,
  classifyWechatPayResult,
  decideOrderStatusAction,
  isSuppressedAfterPaid,
  WECHAT_CONFIRM_POLL_INTERVAL_MS,
  type OrderStatusAction,
  type PayResultAction,
} from '../data/pay-rules'
import type { StorePage } from './store-page'
import type { StoreRefresh } from './store-refresh'

const LOOKUPS = 6
const LAUNCH_MS = 1000

const isVisible = () => document.visibilityState === 'visible'
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** Finds out what has become of a payment in another app. Only the server's word counts as paid. */
export function useAppPayConfirmation(page: StorePage, refresh: StoreRefresh) {
  const pay = page.appPay
  const launchCheck = useTimer()
  // These two collapse overlapping events: while a check runs, later calls just set
  // isRecheckWanted, so three returns in a row cost two checks.
  let isChecking = false
  let isRecheckWanted = false

  const canPayInApp = () => isWechatPayUsable() || isAlipayUsable()

  /** Also the one that was under way when the page was last loaded. */
  function currentOrderNo(): string {
    // After a reload the memory is empty, so order and channel come from storage; without a stored
    // order the channel is left as it is.
    if (!pay.orderNo) {
      pay.orderNo = storedWechatAppConfirmOrderNo()
      if (pay.orderNo) pay.channel = storedWechatAppConfirmChannel()
    }
    return pay.orderNo
  }

  function setOrder(orderNo: string, channel: PayChannel): void {
    Object.assign(pay, { orderNo, channel })
    saveWechatAppConfirm(orderNo, channel)
  }

  function forgetOrder(orderNo: string): void {
    // A late answer for an older order must not wipe the newer one, neither in memory nor in
    // storage.
    if (pay.orderNo !== orderNo) return
    Object.assign(pay, { orderNo: '', channel: 'WECHAT', launchedPrepayId: '' })
    clearWechatAppConfirm()
  }

  function onPageLeft(): void {
    launchCheck.stop()
    // Each departure allows one more silent check; applyPayResultAction uses it up.
    pay.maySilentlyCheck = true
    pay.wasHiddenSinceLaunch = true
    // A departure counts as part of a payment just while WeChat is being asked or after a launch
    // from the sheet.
    if (!canPayInApp() || !(pay.isRequestInFlight || pay.wasLaunchedFromSheet)) return
    pay.hasLeftDuringPay = true
    pay.hasReturned = false
  }

  function onPageReturned(): void {
    if (!canPayInApp()) return
    void refresh.refreshBalances({ silent: true })
    if (pay.hasLeftDuringPay && isVisible()) pay.hasReturned = true
    // While a request or order is still under way the return is merely recorded in hasReturned;
    // startWechatAppPay reads it afterwards and resumes from there.
    if (pay.isRequestInFlight || pay.isCreating) return
    if (pay.hasLeftDuringPay) resumeAfterReturn()
    else if (!pay.pendingChannel && !pay.wasLaunchedFromSheet) void checkAppPayResult()
  }

  function resumeAfterReturn(): void {
    const isBack = pay.hasLeftDuringPay && pay.hasReturned && isVisible()
    if (!isBack || pay.isRequestInFlight || pay.isCreating) return
    pay.hasLeftDuringPay = false
    pay.hasReturned = false
    // The sheet has to close first, because checkAppPayResult does nothing while pendingChannel is
    // set.
    closeSheet()
    void checkAppPayResult()
  }

  function closeSheet(): void {
    pay.wasLaunchedFromSheet = false
    pay.pendingChannel = null
    pay.sheetProduct = null
  }

  /** Frees the page when the pay app never came to the front. */
  function startLaunchCheck(orderNo: string): void {
    launchCheck.start(LAUNCH_MS, () => {
      // One second after the launch, a page that is visible and was never hidden means no pay app
      // took over. The order itself is kept, so a later check can still settle it.
      const isHere = page.isMounted() && !pay.wasHiddenSinceLaunch && isVisible()
      if (!isHere || pay.orderNo !== orderNo || pay.isConfirming || pay.isCreating) return
      closeSheet()
      page.busyProductId.value = ''
    })
  }

  /** Several events may tell of one return; they lead to one check, and at most one more. */
  async function checkAppPayResult(): Promise<void> {
    if (!page.isMounted() || pay.isCreating || pay.pendingChannel || !canPayInApp()) return
    if (isChecking || pay.isConfirming) {
      isRecheckWanted = true
      return
    }
    isChecking = true
    try {
      await check()
    } finally {
      isChecking = false
    }
    if (!isRecheckWanted) return
    // Reset before the repeat, so that an event arriving during it can ask for another.
    isRecheckWanted = false
    await checkAppPayResult()
  }

  async function check(): Promise<void> {
    const orderNo = currentOrderNo()
    const classify = (errCode: number | null) =>
      classifyWechatPayResult({ orderNo, errCode, cashierPending: pay.isCashierPending })
    // Alipay leaves no result to consume here, so its order is classified without a code.
    if (pay.channel === 'ALIPAY') return applyPayResultAction(orderNo, classify(null))
    if (!isWechatPayUsable()) return
    const result = await consumeWechatPayResult()
    // The user may have started another payment during the wait; the result is then not applied to
    // it.
    if (!page.isMounted() || pay.channel !== 'WECHAT' || pay.orderNo !== orderNo) return
    await applyPayResultAction(orderNo, classify(result && ownCode(result, orderNo)))
  }

  function ownCode(result: WechatPayResult, orderNo: string): number | null {
    // Fields that aren't strings are passed on as undefined, as if the result didn't name them.
    const text = (value: unknown) => (typeof value === 'string' ? value : undefined)
    return bindWechatPayResult({
      bindable: pay.isResultBindable,
      errCode: result.errCode,
      launchedOrderNo: orderNo,
      launchedPrepayId: pay.launchedPrepayId,
      resultOrderNo: text(result.orderNo),
      resultPrepayId: text(result.prepayId),
      receivedAtMs: result.receivedAtMs,
      launchedAtMs: pay.launchedAt,
    })
  }

  async function applyPayResultAction(orderNo: string, action: PayResultAction): Promise<void> {
    // An empty orderNo passes the comparison, since there is no order it could contradict.
    const isOutdated =
      !page.isMounted() ||
      (orderNo !== '' && orderNo !== pay.orderNo) ||
      isSuppressedAfterPaid({ orderNo, paidOrderNo: pay.paidOrderNo, action })
    if (isOutdated || action === 'ignore' || (action === 'silent-check' && !pay.maySilentlyCheck)) return
    // Recovery makes sense just when the page was hidden since the launch, as otherwise the user
    // can't have been in the pay app.
    if (action === 'recover' && !pay.wasHiddenSinceLaunch) return
    // From here on the action is carried out, so the cashier no longer counts as open and the pack
    // is released.
    pay.isCashierPending = false
    page.busyProductId.value = ''
    if (action === 'cancel' || action === 'incomplete') {
      forgetOrder(orderNo)
      pay.isNoticeOn = false
      page.showToast(action === 'cancel' ? '已取消支付' : '支付未完成')
    } else if (action === 'notice') {
      pay.isNoticeOn = true
    } else if (action === 'silent-check') {
      // Cleared before the wait, so that a second event during the lookup doesn't start another.
      pay.maySilentlyCheck = false
      await settleOrder(orderNo, await checkOrderOnce(orderNo))
    } else {
      // Polling asks up to 6 times with 5 pauses between; the remaining actions ask once.
      await confirm(orderNo, action === 'poll' ? LOOKUPS : 1)
    }
  }

  /** Asks until the order is settled, and says so meanwhile. */
  async function confirm(orderNo: string, lookups: number): Promise<void> {
    // isConfirming also makes page.isPurchasing true, which blocks new purchases until the finally
    // below.
    Object.assign(pay, { isNoticeOn: false, isConfirming: true, maySilentlyCheck: false })
    try {
      let outcome: OrderStatusAction = 'keep'
      for (let lookup = 0; lookup < lookups && outcome === 'keep'; lookup += 1) {
        if (lookup) await pause(WECHAT_CONFIRM_POLL_INTERVAL_MS)
        if (!page.isMounted()) return
        outcome = await checkOrderOnce(orderNo)
      }
      await settleOrder(orderNo, outcome)
      // Still undecided after the last lookup: the order is kept and the notice warns against
      // paying twice.
      if (outcome === 'keep' && page.isMounted() && pay.orderNo === orderNo) pay.isNoticeOn = true
    } finally {
      pay.isConfirming = false
    }
  }

  async function checkOrderOnce(orderNo: string): Promise<OrderStatusAction> {
    try {
      const { status } = await getBatteryOrder(orderNo)
      // pay.orderNo is read after the answer has arrived, so a change of order during the request
      // is noticed.
      return decideOrderStatusAction({ orderNo, currentOrderNo: pay.orderNo, status })
    } catch {
      // A failed lookup says nothing about the payment, so the order stays open instead of
      // counting as unpaid.
      return 'keep'
    }
  }

  async function settleOrder(orderNo: string, outcome: OrderStatusAction): Promise<void> {
    if (!page.isMounted() || outcome === 'keep') return
    // With 'paid-other' the current order and its notice stay untouched, yet the balance is still
    // refreshed and success is shown.
    if (outcome !== 'paid-other') {
      forgetOrder(orderNo)
      pay.isNoticeOn = false
    }
    if (outcome === 'cancelled') return
    // Remembered so that isSuppressedAfterPaid can hold back later actions for an order already
    // paid.
    if (outcome === 'paid') pay.paidOrderNo = orderNo
    await Promise.all([refresh.refreshBalances({ silent: true }), refresh.loadCampaigns()])
    if (!page.isMounted()) return
    page.showToast('充值成功')
    void refresh.refreshInviteBanner()
  }

  return {
    canPayInApp,
    setOrder,
    forgetOrder,
    onPageLeft,
    onPageReturned,
    resumeAfterReturn,
    startLaunchCheck,
    stopLaunchCheck: launchCheck.stop,
    checkAppPayResult,
    applyPayResultAction,
  }
}

export type AppPayConfirmation = ReturnType<typeof useAppPayConfirmation>
