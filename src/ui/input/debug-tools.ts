import { ref } from 'vue'

const UNLOCKED_KEY = 'cw_debug_fab_unlocked_v1'

/** Set when the page is built; a release leaves it out. */
export function isDebugToolsEnabled(): boolean {
  return import.meta.env.VITE_DEBUG_TOOLS === '1'
}

function readUnlocked(): boolean {
  try {
    return localStorage.getItem(UNLOCKED_KEY) === '1'
  } catch {
    return false
  }
}

/** Whether the developer's floating button may show. */
export const debugFabUnlocked = ref(readUnlocked())
export const debugPanelOpen = ref(false)

/** True when this call unlocked the button. */
export function unlockDebugFab(): boolean {
  if (!isDebugToolsEnabled() || debugFabUnlocked.value) return false
  debugFabUnlocked.value = true
  try {
    localStorage.setItem(UNLOCKED_KEY, '1')
  } catch {
    // Without storage the button stays for this visit only.
  }
  return true
}

export interface DebugUnlockTapOptions {
  hits?: number
  gapMs?: number
  unlockToast?: string
}

/** Gives the handler of an unmarked place: enough quick taps on it unlock the button. */
export function createDebugUnlockTapCounter(options: DebugUnlockTapOptions = {}): () => void {
  const { hits = 7, gapMs = 800, unlockToast = '已显示开发者 DBG 浮窗' } = options
  let count = 0
  let lastTap = -Infinity
  return () => {
    if (!isDebugToolsEnabled()) return
    const now = performance.now()
    count = now - lastTap > gapMs ? 1 : count + 1
    lastTap = now
    if (count < hits) return
    count = 0
    if (unlockDebugFab()) window.__cw_toast?.(unlockToast)
  }
}
