/**
 * Gets a picture to the user by the first way that works: the system's share sheet, a new tab on
 * iOS, or a download link. Object URLs made on the way are revoked later by timers, because the
 * browser may still be reading them.
 */
const SHOT_NAME = '梦女合照-1080x1920.png'
const LINK_MS = 1000
const TAB_MS = 60_000

type ShowToast = (text: string) => void

export function downloadBlob(blob: Blob, fileName = 'couple-selfie-1080x1920.png'): void {
  const url = URL.createObjectURL(blob)
  const link = document.createElement('a')
  link.href = url
  link.download = fileName
  document.body.append(link)
  link.click()
  link.remove()
  // The click only starts the download; revoking at once could cut it off.
  setTimeout(() => URL.revokeObjectURL(url), LINK_MS)
}

/**
 * A coarse pointer is required as well, so a desktop browser that can share files still gets a
 * download.
 */
const canShare = (file: File): boolean =>
  typeof navigator.share === 'function' &&
  navigator.canShare?.({ files: [file] }) === true &&
  matchMedia('(pointer: coarse)').matches

/** Hands the file to the phone's own sheet. `cancelled` is the user's word, `failed` the phone's. */
export async function shareFile(
  file: File,
  title: string,
): Promise<'shared' | 'cancelled' | 'failed' | 'unusable'> {
  if (!canShare(file)) return 'unusable'
  try {
    await navigator.share({ files: [file], title })
    return 'shared'
  } catch (error) {
    // Browsers reject with `AbortError` when the user closes the sheet.
    return error instanceof Error && error.name === 'AbortError' ? 'cancelled' : 'failed'
  }
}

/**
 * An iPad asking for desktop pages reports `MacIntel`; its several touch points tell it from a
 * Mac.
 */
const isIos = (): boolean =>
  /iPad|iPhone|iPod/.test(navigator.userAgent) ||
  (navigator.platform === 'MacIntel' && navigator.maxTouchPoints > 1)

function openInTab(blob: Blob): boolean {
  const url = URL.createObjectURL(blob)
  // `window.open` gives null when the tab is blocked. The URL is then freed at once and the caller
  // goes on to the download.
  const isOpen = window.open(url, '_blank') !== null
  if (isOpen) setTimeout(() => URL.revokeObjectURL(url), TAB_MS)
  else URL.revokeObjectURL(url)
  return isOpen
}

/** Puts a picture into the user's hands, by whichever way this device has. */
export async function shareOrDownload(blob: Blob, showToast: ShowToast, fileName = SHOT_NAME): Promise<void> {
  const file = new File([blob], fileName, { type: blob.type || 'image/png' })
  const outcome = await shareFile(file, '梦女合照')
  // A cancelled share must not end in a download; `failed` and `unusable` both carry on below.
  if (outcome === 'cancelled') return
  if (outcome === 'shared') return showToast('已打开系统保存 / 分享')
  if (isIos() && openInTab(blob)) return showToast('已打开图片，长按即可保存')
  downloadBlob(blob, fileName)
  showToast('已保存 1080 × 1920 PNG')
}
