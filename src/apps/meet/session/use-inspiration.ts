/*
 * Supplies suggested lines for a conversation and explains the cost once before first use. The
 * caller awaits `showFirstUseNotice` and then calls `request`; neither calls the other. The open
 * dialog is held at module level, so every user of the hook shares it, while the acknowledgement
 * lives in local storage.
 */
import { showBatteryInsufficientBanner } from '@/core/notices/global-action-banner'
import { useJianmian } from '@/core/root/use-jianmian'
import { LocalStorageAdapter } from '@/platform/storage'
import { useDialog } from '@/ui/dialog/use-dialog'

const SEEN_KEY = 'jianmian_inspiration_tip_ack_v1'
const storage = new LocalStorageAdapter()
let notice: Promise<void> | null = null

function isNoticeSeen(): boolean {
  try {
    return storage.getItem(SEEN_KEY) === '1'
  } catch {
    return false // told once more
  }
}

function markNoticeSeen(): void {
  try {
    storage.setItem(SEEN_KEY, '1')
  } catch {
    // Told once more next time.
  }
}

/** Three lines for whoever doesn't know what to say. */
export function useInspiration(closeWell: () => void) {
  const { actions } = useJianmian()
  const { alert } = useDialog()

  /** True when it had to be shown. */
  async function showFirstUseNotice(): Promise<boolean> {
    if (isNoticeSeen()) return false
    // A second call while the dialog is open waits on the same promise instead of opening another.
    notice ??= alert({
      title: 'Nimbrel灵感回复',
      message: 'Nimbrel是Velmora内置的app，可以根据当前内容生成灵感回复，每次生成消耗1个小电池',
      confirmText: '知道了',
    })
    await notice
    notice = null
    markNoticeSeen()
    return true
  }

  async function request(): Promise<void> {
    try {
      await actions.requestInspiration('open')
    } catch (error) {
      // `Object` turns null or undefined into an empty object, so the destructuring can't throw.
      const { code, message } = Object(error) as { code?: string; message?: string }
      if (!`${code} ${message}`.toLowerCase().includes('battery_insufficient')) return // the well says so
      showBatteryInsufficientBanner()
      closeWell()
    }
  }

  return { showFirstUseNotice, request }
}
