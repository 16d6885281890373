import { ensureWechatLayoutHistory } from './history-entries'

/** Longest wait for the browser to report the jump back. */
const JUMP_REPORT_MS = 500
/** How long a late report of the jump is still recognised. */
const LATE_REPORT_MS = 1000

interface HistoryRepair {
  routeKey: string
  /** What the history held before the jump. */
  historyState: unknown
  repaired: boolean
}

let pendingHistoryRepair: HistoryRepair | null = null

/**
 * Goes back over the pages between a chat and its conversation list, then writes the entries of both anew. The
 * browser may report the jump late or never, so the history is watched as well; whoever sees it first repairs it.
 */
export function jumpBackToChatList(routeKey: string, steps: number): void {
  pendingHistoryRepair = { routeKey, historyState: history.state, repaired: false }
  history.go(-steps)
  watchHistoryRepair(pendingHistoryRepair)
}

function watchHistoryRepair(repair: HistoryRepair): void {
  const start = performance.now()
  const check = (): void => {
    if (pendingHistoryRepair !== repair || repair.repaired) return
    if (history.state === repair.historyState && performance.now() - start < JUMP_REPORT_MS) {
      requestAnimationFrame(check)
      return
    }
    repair.repaired = true
    ensureWechatLayoutHistory(repair.routeKey)
    setTimeout(() => {
      if (pendingHistoryRepair === repair) pendingHistoryRepair = null
    }, LATE_REPORT_MS)
  }
  requestAnimationFrame(check)
}

/** Whether the history event only reported such a jump. A step back that the reader asked for goes on. */
export function settleHistoryRepair(backWasInFlight: boolean): boolean {
  const repair = pendingHistoryRepair
  pendingHistoryRepair = null
  if (!repair || backWasInFlight) return false
  if (!repair.repaired) ensureWechatLayoutHistory(repair.routeKey)
  return true
}
