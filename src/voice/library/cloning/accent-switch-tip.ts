/*
 * Shows a dialog and, once it is closed, marks it as seen in local storage. Callers that come
 * while it is open wait for the same dialog.
 */
import { LocalStorageAdapter } from '@/platform/storage'
import { useDialog } from '@/ui/dialog/use-dialog'

const KEY = 'voice_clone_accent_switch_tip_ack_v1'
let open: Promise<void> | null = null

/** Tells once on each device what another accent does. */
export async function showAccentSwitchTipOnce(): Promise<void> {
  if (open) return open
  if (wasSeen()) return
  // No await comes before this, so two calls can't open two dialogs.
  open = useDialog().alert({ title: '切换后，角色说话会带有当地音色', confirmText: '知道了' })
  await open
  open = null
  rememberSeen()
}

function wasSeen(): boolean {
  try {
    return new LocalStorageAdapter().getItem(KEY) === '1'
  } catch {
    return false // It is told again.
  }
}

function rememberSeen(): void {
  try {
    new LocalStorageAdapter().setItem(KEY, '1')
  } catch (error) {
    console.debug('[cw-voice] tip not remembered', error)
  }
}
