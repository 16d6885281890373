/*
 * Asks the server for the pay mode where the platform isn't iOS, and derives from it which ways of
 * paying are open. Each load writes into one reactive object that the computed values read. Calls
 * that overlap share one load, and ensurePayMode waits for it before a purchase goes on.
 */
import { computed, reactive, ref } from 'vue'
import { isAndroidNativeShell, isNonIosPlatform } from '@/core/compliance/battery-store-access'
import { parsePositiveInteger } from '@/characters/data/number-text'
import { loadNativeAppInfo } from '@/platform/native-app-info'
import { isAlipayUsable, isWechatPayUsable } from '../data/app-pay-bridges'
import { getAndroidPayMode, normalizePayMode } from '../data/pay-mode'
import { isWechatAppPayEnabled } from '../data/pay-rules'

/** Which ways of paying the server has open outside the App Store. */
export function usePayMode() {
  const isAndroidShell = isAndroidNativeShell()
  const isNonIos = isNonIosPlatform()
  const mode = reactive(normalizePayMode(undefined))
  const versionCode = ref<number | null>(null)
  const hasFailed = ref(false)
  let isLoaded = !isNonIos
  let loading: Promise<void> | null = null

  const alipayOpen = computed(() => isAndroidShell && mode.androidAlipayAppPayEnabled && isAlipayUsable())
  const wechatOpen = computed(
    () =>
      isWechatPayUsable() &&
      isWechatAppPayEnabled({
        wechatAppPayEnabled: mode.androidWechatAppPayEnabled,
        minAndroidVersionCode: mode.androidWechatAppPayMinVersionCode,
        nativeAndroidVersionCode: versionCode.value,
      }),
  )
  // Any mode other than 'wechat_h5' leads to the guide. Before the first load this rests on what
  // normalizePayMode makes of undefined.
  const isGuideMode = computed(() => isNonIos && mode.androidPayMode !== 'wechat_h5')

  async function load(): Promise<void> {
    if (isAndroidShell) {
      const info = await loadNativeAppInfo().catch(() => null)
      // Needed before the request below, which sends it along. wechatOpen also holds it against
      // the server's minimum.
      versionCode.value = parsePositiveInteger(info?.nativeAppBuildNumber)
    }
    try {
      // Copied into the existing object, because the computed values are bound to it and wouldn't
      // see a new one.
      Object.assign(mode, await getAndroidPayMode(versionCode.value))
      hasFailed.value = false
    } catch {
      hasFailed.value = true
      // The phone app keeps what it knew; a browser has a guide to fall back on.
      if (!isAndroidShell) Object.assign(mode, normalizePayMode(undefined))
    }
    // Set after a failure too. From then on only hasFailed makes ensurePayMode load again, and
    // only in the phone app.
    isLoaded = true
  }

  function loadPayMode(): Promise<void> {
    if (!isNonIos) return Promise.resolve()
    // Whoever asks during a load gets the same promise. It is dropped at the end, so a later call
    // loads afresh.
    loading ??= load().finally(() => (loading = null))
    return loading
  }

  /** Before every purchase. In the phone app a failed load is tried again. */
  async function ensurePayMode(): Promise<void> {
    if (!isNonIos) return
    // The running load has to end first, since the flags below tell its outcome. If it failed in
    // the phone app, one more try follows.
    if (loading) await loading
    if (!isLoaded || (isAndroidShell && hasFailed.value)) await loadPayMode()
  }

  return { versionCode, hasFailed, alipayOpen, wechatOpen, isGuideMode, loadPayMode, ensurePayMode }
}

export type PayMode = ReturnType<typeof usePayMode>
