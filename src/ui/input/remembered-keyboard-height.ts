import { SessionStorageAdapter } from '@/platform/storage'

const storage = new SessionStorageAdapter()
const keyOf = (pageName: string): string => `cw:form-keyboard-inset:${pageName}`

/** The height the keyboard had on this page in this session, 0 when unknown or unreadable. */
export function recallKeyboardHeight(pageName: string): number {
  try {
    const height = Number(storage.getItem(keyOf(pageName)))
    return height > 0 && Number.isFinite(height) ? height : 0
  } catch {
    return 0
  }
}

export function rememberKeyboardHeight(pageName: string, height: number): void {
  try {
    storage.setItem(keyOf(pageName), String(Math.round(height)))
  } catch {
    // A full or closed store only costs the head start on the next visit.
  }
}

export function forgetKeyboardHeight(pageName: string): void {
  try {
    storage.removeItem(keyOf(pageName))
  } catch {
    // Nothing was stored then.
  }
}
