/*
 * Creates an order on the server and passes it to WeChat or Alipay, either directly or after a
 * choice in the sheet. Both ways meet in start, which claims isCreating and busyProductId; the
 * function for the channel has to release them. WeChat's answer tells just whether the request was
 * accepted, so the outcome is found when the user returns, through the confirmation part. Alipay's
 * call answers with a result, which is classified at once and given to the same
 * applyPayResultAction. The state in page.appPay is shared with that part, so the order of the
 * assignments matters.
 */
import { useDialog } from '@/ui/dialog/use-dialog'
import {
  getAlipayCapabilities,
  getWechatPayCapabilities,
  payWithAlipay,
  sendWechatPayRequest,
} from '../data/app-pay-bridges'
import { createBatteryOrder, type BatteryOrder, type PayChannel } from '../data/orders'
import {
  alipayResultAction,
  classifyWechatPayResult,
  isValidAlipayOrderString,
  normalizeWechatPayParams,
  resolvePayMethodChoice,
  WECHAT_CANCELLED,
} from '../data/pay-rules'
import type { BatteryProduct } from '../data/products'
import type { StorePage } from './store-page'
import type { StoreRefresh } from './store-refresh'
import type { AppPayConfirmation } from './use-app-pay-confirmation'
import type { PayMode } from './use-pay-mode'

const ORDER_FAILED = '暂时无法创建订单，请稍后重试'
const BAD_PARAMS = '支付参数异常，请稍后重试'

/** Hands an order to WeChat or Alipay on the same phone. One payment at a time. */
export function useAppPay(
  page: StorePage,
  refresh: StoreRefresh,
  mode: PayMode,
  confirmation: AppPayConfirmation,
) {
  const pay = page.appPay
  const dialog = useDialog()
  const explain = (title: string, message: string) => dialog.alert({ title, message, confirmText: '知道了' })

  async function startAppPay(product: BatteryProduct): Promise<void> {
    if (page.isPurchasing.value || pay.isCreating) return
    if (mode.hasFailed.value) return page.showToast('暂时无法确认支付方式，请再试一次')
    const choice = resolvePayMethodChoice({
      wechatOpen: mode.wechatOpen.value,
      alipayOpen: mode.alipayOpen.value,
    })
    // The sheet merely remembers the pack; no order exists until a pay app is chosen there.
    if (choice === 'unavailable') page.showToast('当前版本暂不支持应用内支付，请更新Velmora后重试')
    else if (choice === 'sheet') pay.sheetProduct = product
    else await start(choice, product)
  }

  /** Resolves with whether the payment now waits in the sheet. */
  async function start(channel: PayChannel, product: BatteryProduct): Promise<boolean> {
    // page.isPurchasing would be of no use here: chooseFromPaySheet has already set
    // pendingChannel, which makes it true.
    if (pay.isConfirming || pay.isCreating || page.busyProductId.value) return false
    // A check left from an earlier launch would otherwise release the pack of this payment.
    confirmation.stopLaunchCheck()
    // Claimed before the first wait, so that a second tap finds the payment under way.
    pay.isCreating = true
    pay.isNoticeOn = false
    page.busyProductId.value = product.productId
    if (channel === 'WECHAT') return startWechatAppPay(product)
    await startAlipayAppPay(product)
    return false
  }

  async function chooseFromPaySheet(channel: PayChannel): Promise<void> {
    const product = pay.sheetProduct
    if (!product || pay.isCreating || page.isPurchasing.value) return
    // Set before start, so that the sheet can't be closed and checkAppPayResult stays quiet
    // meanwhile.
    pay.pendingChannel = channel
    const waits = await start(channel, product)
    // When the payment waits, the channel stays set until the confirmation part closes the sheet.
    if (!waits) pay.pendingChannel = null
  }

  /** A sheet whose payment is under way stays. */
  function closePaySheet(): void {
    if (!pay.pendingChannel) pay.sheetProduct = null
  }

  async function createOrder(product: BatteryProduct, channel: PayChannel): Promise<BatteryOrder> {
    const order = await createBatteryOrder(product.bundleId, {
      purchaseCampaignProductId: product.purchaseCampaignProductId,
      channel,
      scene: 'APP',
      androidVersionCode: mode.versionCode.value,
      alipayAppPayAvailable: channel === 'ALIPAY',
    })
    // Stored before the pay app opens, so that a page loaded anew can still ask about this order.
    confirmation.setOrder(order.orderNo, channel)
    return order
  }

  /** Whoever has left before the pay app opened isn't asked for money any more. */
  function giveUp(orderNo: string): false {
    confirmation.forgetOrder(orderNo)
    return false
  }

  async function isWechatReady(): Promise<boolean> {
    const { available, installed, supported } = await getWechatPayCapabilities()
    if (!available || !installed) {
      await explain(
        '未安装微信',
        '未检测到微信，请安装微信后重试。你也可以在微信搜索【Orsande】，使用与Velmora相同的账号登录后充值。',
      )
    } else if (!supported) {
      await explain('微信版本过低', '当前微信版本暂不支持 App 支付，请升级微信后重试。')
    }
    return available && installed && supported
  }

  async function startWechatAppPay(product: BatteryProduct): Promise<boolean> {
    // An empty orderNo tells the catch below that the failure came before there was an order to
    // forget.
    let orderNo = ''
    let isLaunched = false
    let isBackAlready = false
    try {
      // Asked before the order is created, so a phone without a usable WeChat leaves no order
      // behind.
      if (!(await isWechatReady())) return false
      const order = await createOrder(product, 'WECHAT')
      orderNo = order.orderNo
      if (!page.isMounted()) return giveUp(orderNo)
      // Until the request is answered there is no prepay id to match, so a result arriving now is
      // passed on as not bindable.
      Object.assign(pay, { isResultBindable: false, wasHiddenSinceLaunch: false, launchedPrepayId: '' })
      const prepayId = await launchWechatPay(order)
      Object.assign(pay, { isResultBindable: true, isCashierPending: prepayId !== null })
      // launchWechatPay has already told the user why.
      if (prepayId === null) {
        confirmation.forgetOrder(orderNo)
        return false
      }
      isLaunched = true
      Object.assign(pay, { launchedAt: Date.now(), launchedPrepayId: prepayId, paidOrderNo: '' })
      const isHidden = document.visibilityState !== 'visible'
      // The user may have gone to WeChat and come back before the request was answered.
      // onPageReturned left that return alone, so it is picked up here.
      isBackAlready = pay.hasLeftDuringPay && pay.hasReturned && !isHidden
      if (isBackAlready || !pay.sheetProduct) return false
      pay.wasLaunchedFromSheet = true
      // A page already hidden may send no further leave event, so the departure is recorded here
      // for the return to find.
      if (isHidden) pay.hasLeftDuringPay = true
      return true
    } catch (error) {
      if (orderNo) {
        confirmation.forgetOrder(orderNo)
        Object.assign(pay, { isResultBindable: true, isCashierPending: false })
      }
      refresh.showOrderError(error, ORDER_FAILED)
      return false
    } finally {
      // After a launch the pack stays busy; the launch check or the applied result releases it.
      if (!isLaunched) page.busyProductId.value = ''
      // Must come before the resume below, which does nothing while isCreating is set.
      pay.isCreating = false
      const stayed = document.visibilityState === 'visible' && !pay.wasHiddenSinceLaunch
      // Queued instead of called, so that it runs after this function has finished.
      if (isBackAlready) queueMicrotask(confirmation.resumeAfterReturn)
      else if (isLaunched && stayed) confirmation.startLaunchCheck(orderNo)
    }
  }

  /** WeChat's own id of the payment, null when it didn't take it. */
  async function launchWechatPay({ orderNo, payParams }: BatteryOrder): Promise<string | null> {
    const params = normalizeWechatPayParams(payParams)
    if (!params) {
      page.showToast(BAD_PARAMS)
      return null
    }
    pay.isRequestInFlight = true
    // A rejected call counts like a refusal: toast, null, and the caller forgets the order.
    const isAccepted = await sendWechatPayRequest(params, orderNo).catch(() => false)
    pay.isRequestInFlight = false
    if (!isAccepted) page.showToast('暂时无法打开微信支付，请稍后重试')
    return isAccepted ? params.prepayId : null
  }

  async function startAlipayAppPay(product: BatteryProduct): Promise<void> {
    let orderNo = ''
    // Divides the errors: before the handover the order can be dropped, afterwards money may have
    // moved and it must be kept.
    let mayHavePaid = false
    try {
      const { available, installed } = await getAlipayCapabilities()
      if (!available || !installed) {
        await explain('未安装支付宝', '未检测到支付宝，请安装支付宝后重试。')
        return
      }
      const order = await createOrder(product, 'ALIPAY')
      orderNo = order.orderNo
      if (!page.isMounted()) return void giveUp(orderNo)
      // Despite its name, the function's result is used as the order string itself; a falsy one
      // ends the payment.
      const orderString = isValidAlipayOrderString(order.payParams)
      if (!orderString) {
        confirmation.forgetOrder(orderNo)
        page.showToast(BAD_PARAMS)
        return
      }
      Object.assign(pay, {
        isCashierPending: true,
        wasHiddenSinceLaunch: false,
        paidOrderNo: '',
        sheetProduct: null,
      })
      mayHavePaid = true
      // isCreating stays set during this wait, so a return to the page starts no check of its own
      // beside this one.
      const answer = await payWithAlipay(orderString).catch(() => null)
      if (!page.isMounted() || pay.channel !== 'ALIPAY' || pay.orderNo !== orderNo) return
      // Translated into WeChat's codes so that one classifier serves both: a cancel becomes
      // WECHAT_CANCELLED, any other answer 0, including the null of a failed call.
      const errCode = alipayResultAction(answer?.resultStatus) === 'cancel' ? WECHAT_CANCELLED : 0
      const { isCashierPending: cashierPending } = pay
      const action = classifyWechatPayResult({ orderNo, errCode, cashierPending })
      await confirmation.applyPayResultAction(orderNo, action)
    } catch (error) {
      if (mayHavePaid) {
        console.warn('[cw-store] what came of a payment is not known', error)
        pay.isNoticeOn = true
        return
      }
      if (orderNo) confirmation.forgetOrder(orderNo)
      refresh.showOrderError(error, ORDER_FAILED)
    } finally {
      // If another order has taken over, the flags belong to it and are left alone.
      if (!pay.orderNo || pay.orderNo === orderNo) {
        page.busyProductId.value = ''
        Object.assign(pay, { isCashierPending: false, isCreating: false })
      }
    }
  }

  return { startAppPay, chooseFromPaySheet, closePaySheet }
}
