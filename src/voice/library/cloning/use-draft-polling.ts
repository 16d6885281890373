/*
 * Loads one draft again and again, a second after each answer or tolerated failure. stop raises
 * run, so whatever an older round still brings no longer matches its own number.
 */
import { onScopeDispose } from 'vue'
import { loadMyCloneMaterialDraft, type CloneMaterialDraft } from '../catalogue/clone-draft'

const INTERVAL_MS = 1000
const TOLERATED_FAILURES = 5

/** Asks for a draft until told to stop. Answers that come later are dropped. */
export function useDraftPolling(handlers: {
  onAnswer(draft: CloneMaterialDraft): void
  onGiveUp(error: unknown): void
}) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let run = 0
  let failures = 0

  function stop(): void {
    clearTimeout(timer)
    run += 1
    failures = 0
  }

  function start(draftId: string): void {
    stop()
    const own = run
    async function ask(): Promise<void> {
      try {
        const draft = await loadMyCloneMaterialDraft(draftId)
        if (own === run) handlers.onAnswer(draft)
      } catch (error) {
        if (own !== run) return
        failures += 1
        // The sixth failure since start or forgive ends it; a good answer doesn't reset the count.
        if (failures > TOLERATED_FAILURES) {
          stop()
          handlers.onGiveUp(error)
        }
      }
      // Checked again, as onAnswer may have called stop.
      if (own === run) timer = setTimeout(ask, INTERVAL_MS)
    }
    void ask()
  }

  onScopeDispose(stop)
  return { start, stop, forgive: () => void (failures = 0) }
}
