import { detectPlatformRuntime } from '@/platform/bridge'
import { isDebugToolsEnabled } from '@/ui/input/debug-tools'

const SWITCH_KEY = 'cw_wechat_composer_log_v1'

type Fields = Record<string, string | number | boolean | null | undefined>

/** How the composer lies on the screen, in px. */
export interface ComposerSnapshot extends Fields {
  /** Between the message list and the composer. */
  gap?: number
  h?: number
  rectH?: number
  clip?: number
  kb?: number
  phase?: string
}

export function isComposerLogEnabled(): boolean {
  try {
    if (localStorage.getItem(SWITCH_KEY) === '1') return true
  } catch {
    // no storage, no switch
  }
  return detectPlatformRuntime().nativeShell && isDebugToolsEnabled()
}

/** One line a step, for a developer who watches how panels and keyboard trade places. */
export function logComposerLayout(event: string, snapshot: ComposerSnapshot = {}, extra: Fields = {}): void {
  if (!isComposerLogEnabled()) return
  const fields = Object.entries({ ...snapshot, ...extra }).flatMap(([name, value]) =>
    value === undefined || value === null || value === '' ? [] : [`${name}=${value}`],
  )
  console.info(['[cw-wechat-composer]', event, ...fields].join(' '))
}
