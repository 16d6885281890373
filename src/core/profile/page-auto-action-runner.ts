import { forgetOnUserChange } from '@/core/session/access'
import { ensurePageAutoActionSettingsLoaded, usePageAutoActionSettings } from './page-auto-actions'

export interface PageAutoAction {
  triggerKey: string
  /** Tells apart what may happen for each of several things, such as characters. */
  dedupeKey?: string
  when?: () => boolean
  run: () => unknown
}

const running = new Set<string>()
const lastRuns = new Map<string, number>()
forgetOnUserChange(() => lastRuns.clear())

/** Does what a page may do by itself, if the user allows it and it wasn't done just now. True when it ran. */
async function maybeRun({ triggerKey, dedupeKey, when, run }: PageAutoAction): Promise<boolean> {
  await ensurePageAutoActionSettingsLoaded()
  const { enabled, triggers } = usePageAutoActionSettings()
  if (!enabled.value || when?.() === false) return false
  const trigger = triggers.value.find((each) => each.triggerKey === triggerKey)
  if (!trigger?.enabled) return false
  const key = dedupeKey?.trim() || triggerKey
  if (running.has(key) || Date.now() - (lastRuns.get(key) ?? 0) < trigger.cooldownSec * 1000) return false
  running.add(key)
  lastRuns.set(key, Date.now())
  try {
    await run()
  } finally {
    running.delete(key)
  }
  return true
}

export function usePageAutoActionRunner() {
  return { maybeRun }
}
