/*
 * Shows, copies and redeems the offer code of one coupon. The code is read from the server on
 * demand and held in memory; a change of coupon, a hidden page or the end of the scope clears it.
 * Every view and every redemption takes a signal from `begin`, and after each wait it stops if
 * that signal was aborted. Viewing comes first, since copying and redeeming need a code that is
 * already there.
 */
import { onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { copyTextToClipboard } from '@/platform/copy-text-to-clipboard'
import {
  getOfferCodeRedemptionSupport,
  redeemAppleOfferCode,
  type OfferCodeRedemptionSupport,
} from '@/store/data/apple-offer-codes'
import { useLatest } from '@/ui/loading/use-latest'
import { getAppleOfferCodeSecret } from './apple-coupon-api'
import type { AppleOfferCodeCoupon, AppleOfferCodeSecret } from './apple-coupon-records'

export const SUPPORT_TEXTS = {
  ios_16_3_required: '系统兑换入口需要 iOS 16.3 或更高版本；可复制码，在支持的 Apple 设备手工兑换。',
  app_upgrade_required: '请升级Velmora App 后使用系统入口；也可复制码，在支持的 Apple 设备手工兑换。',
  unsupported_platform: '当前平台没有 Apple 系统入口。可复制码，在支持的 Apple 设备手工兑换。',
}

interface CodeOwner {
  coupon: Readonly<Ref<AppleOfferCodeCoupon | null>>
  isBusy: Readonly<Ref<boolean>>
  isAvailable: Readonly<Ref<boolean>>
  errorText: Ref<string>
}

/** The code is here only while its coupon is looked at. What was begun before is dropped with it. */
export function useOfferCode({ coupon, isBusy, isAvailable, errorText }: CodeOwner) {
  const begin = useLatest()
  const secret = shallowRef<AppleOfferCodeSecret | null>(null)
  const isLoadingCode = ref(false)
  const isOpening = ref(false)
  const copyText = ref('')
  const redemptionText = ref('')
  // Stands until the bridge has been asked for the first time, so nothing is taken as supported
  // before that.
  const support = shallowRef<OfferCodeRedemptionSupport>({
    supported: false,
    reason: 'app_upgrade_required',
  })
  // One operation at a time, and none while the page is hidden or the owner is busy with the
  // coupon itself.
  const mayBegin = () =>
    !document.hidden && !isLoadingCode.value && !isOpening.value && !isBusy.value && isAvailable.value

  function reset(): AbortSignal {
    secret.value = null
    copyText.value = ''
    redemptionText.value = ''
    // An operation that finds itself aborted returns without touching these flags, so they have to
    // be put down here.
    isLoadingCode.value = false
    isOpening.value = false
    return begin()
  }
  const resetWhenHidden = () => void (document.hidden && reset())
  // 'sync' clears the code in the same moment the coupon changes. With the default flush the old
  // code could be read beside the new coupon for a while.
  watch(coupon, reset, { flush: 'sync' })
  document.addEventListener('visibilitychange', resetWhenHidden)
  onScopeDispose(() => {
    document.removeEventListener('visibilitychange', resetWhenHidden)
    secret.value = null
  })

  async function readSecretOf(owner: AppleOfferCodeCoupon): Promise<AppleOfferCodeSecret> {
    const read = await getAppleOfferCodeSecret(owner.id)
    const { codeId, productId, environment, validUntil } = read
    // Product and environment must match within the same allowed entry. If only 'a' in 'SANDBOX'
    // is allowed, 'a' from another environment is turned down.
    const isForOwner =
      codeId === owner.codeId &&
      productId === owner.selectedProductId &&
      owner.allowedProducts.some((each) => each.productId === productId && each.environment === environment)
    if (!isForOwner || Date.now() >= Date.parse(validUntil)) throw new Error('apple_offer_code_mismatch')
    return read
  }

  async function view(): Promise<void> {
    const owner = coupon.value
    if (!mayBegin() || !owner?.codeId) return
    // `reset` puts `isLoadingCode` down, so it has to run before the flag is raised.
    const signal = reset()
    isLoadingCode.value = true
    errorText.value = ''
    try {
      const read = await readSecretOf(owner)
      // Whoever aborted this read has already reset the state, and a newer read may own the flags
      // by now, so nothing is written here.
      if (signal.aborted) return
      secret.value = read
      const answer = await getOfferCodeRedemptionSupport()
      if (signal.aborted) return
      support.value = answer
    } catch {
      if (signal.aborted) return
      errorText.value = '优惠码暂不可查看，请刷新券详情后重试'
    }
    isLoadingCode.value = false
  }

  async function copy(): Promise<void> {
    if (document.hidden || !secret.value || isLoadingCode.value || isOpening.value) return
    const { code, validUntil } = secret.value
    // The code may have run out while it stood on the screen, so its time is checked again at the
    // moment of copying.
    if (Date.now() >= Date.parse(validUntil)) {
      reset()
      errorText.value = '优惠码已到期，请刷新详情'
      return
    }
    const shown = secret.value
    const isCopied = await copyTextToClipboard(code)
    // Compares the object, not the text: if the code was dropped or read anew during the copying,
    // the message would belong to something no longer shown.
    if (secret.value === shown) copyText.value = isCopied ? '已复制优惠码' : '复制未完成，请重试'
  }

  /** The App Store asks for the code in its own sheet. */
  async function redeem(): Promise<void> {
    const owner = coupon.value
    if (!mayBegin() || !owner || !secret.value) return
    // Takes a new signal without a `reset`, so the code stays visible while support is checked. If
    // there is none, the user still needs it for copying.
    const signal = begin()
    isOpening.value = true
    redemptionText.value = ''
    try {
      const text = await openAppStore(owner, signal)
      if (signal.aborted) return
      redemptionText.value = text
    } catch {
      if (signal.aborted) return
      redemptionText.value = '系统入口暂不可用，请复制码后在支持的 Apple 设备操作'
    }
    isOpening.value = false
  }

  async function openAppStore(owner: AppleOfferCodeCoupon, signal: AbortSignal): Promise<string> {
    const answer = await getOfferCodeRedemptionSupport()
    if (signal.aborted) return ''
    support.value = answer
    if (!answer.supported) return SUPPORT_TEXTS[answer.reason]
    // The code is read once more right before the sheet opens, and the old one is gone meanwhile.
    // If that read fails, no code is left on the screen.
    secret.value = null
    const read = await readSecretOf(owner)
    if (signal.aborted) return ''
    secret.value = read
    // Passes the signal on as a question, so the redemption can also stop between its own steps.
    const { status } = await redeemAppleOfferCode(() => !signal.aborted)
    return status === 'UI_PRESENTED'
      ? 'Apple 兑换页面已打开，请按页面提示完成操作。'
      : '已收到 Apple 交易，核验通过后将发放权益。'
  }

  return { secret, support, isLoadingCode, isOpening, copyText, redemptionText, view, copy, redeem }
}
