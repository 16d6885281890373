import { detectPlatformRuntime, getPlugin, isPluginAvailable, type PlatformRuntime } from './bridge'

interface OpenExternalUrlPlugin {
  open(options: { url: string }): Promise<unknown>
}

export interface ExternalWindow {
  /** Answers whether the address was one that may be opened. */
  load(url: string): boolean
  close(): void
}

/** Hands a link to the phone or the browser; false when it isn't https or couldn't be handed on. */
export async function openExternalUrl(url: string): Promise<boolean> {
  const address = httpsAddress(url)
  if (!address) return false
  const { nativeShell, platform } = detectPlatformRuntime()
  if (nativeShell && platform !== 'web' && isPluginAvailable('OpenExternalUrl')) {
    return getPlugin<OpenExternalUrlPlugin>('OpenExternalUrl')
      .open({ url: address })
      .then(
        () => true,
        () => false,
      )
  }
  // An Android web view doesn't open windows.
  if (nativeShell && platform === 'android') return false
  return openExternalWindow()?.load(address) ?? false
}

/** Whether a link that must first be fetched needs its window beforehand, while the tap still counts. */
export function externalUrlOpenTiming({
  nativeShell,
  platform,
}: PlatformRuntime): 'open_after_fetch' | 'preopen_window' {
  return nativeShell && platform !== 'web' ? 'open_after_fetch' : 'preopen_window'
}

/** An empty window for a link to come, or null when the browser refuses. */
export function openExternalWindow(): ExternalWindow | null {
  const opened = window.open('', '_blank')
  if (!opened) return null
  // A browser doesn't return a window that it opens without opener, so the tie is cut here.
  opened.opener = null
  return {
    load(url) {
      const address = httpsAddress(url)
      if (address) followWithoutReferrer(opened.document, address)
      return address !== ''
    },
    close: () => opened.close(),
  }
}

function followWithoutReferrer(page: Document, address: string): void {
  const link = page.createElement('a')
  link.href = address
  link.referrerPolicy = 'no-referrer'
  page.body.append(link)
  link.click()
}

function httpsAddress(url: string): string {
  const address = url.trim()
  return /^https:\/\/./i.test(address) ? address : ''
}
