/*
 * Opens addresses outside the app and falls back to the clipboard and a toast when that fails.
 * openStoreUpdate finds its target from the entry's kind and the detected phone brand, then takes
 * one of three routes: the website through openOrCopy, an Android shop by direct navigation, or
 * the App Store.
 */
import { copyTextToClipboard } from '@/platform/copy-text-to-clipboard'
import { openExternalUrl } from '@/platform/external-links'
import { BRAND_WEBSITE_HOST } from '@/platform/operator-info'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { detectAndroidMarketBrand, resolveStoreUpdateAction, type StoreUpdateEntry } from './store-update'

async function copyInstead(url: string, label = ''): Promise<void> {
  const isCopied = await copyTextToClipboard(url)
  const copied = label ? `已复制 ${label}` : '已复制链接'
  showCwGlobalToast(isCopied ? `${copied}，请到浏览器打开` : '链接打不开，复制也失败了')
}

/** A link that the phone won't open can at least be pasted. */
export async function openOrCopy(url: string, label?: string): Promise<void> {
  if (!(await openExternalUrl(url))) await copyInstead(url, label)
}

/** False when the phone has no app for the address. */
function follow(url: string): boolean {
  try {
    location.assign(url)
    return true
  } catch {
    return false
  }
}

export async function openStoreUpdate({ kind }: StoreUpdateEntry): Promise<void> {
  const target = resolveStoreUpdateAction(kind, await detectAndroidMarketBrand())
  if (target.action === 'official_site') return openOrCopy(target.url, BRAND_WEBSITE_HOST)
  if (target.action === 'android_scheme') return void follow(target.url)
  // The itms address is tried only after the https one fails, and copying comes last. What gets
  // copied is the https address, since that one works in a browser.
  if (!(await openExternalUrl(target.httpsUrl)) && !follow(target.itmsUrl)) {
    await copyInstead(target.httpsUrl, 'App Store')
  }
}
