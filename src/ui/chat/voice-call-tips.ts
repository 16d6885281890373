/*
 * Shows a voice call tip in a dialog until local storage marks it as seen. Complete texts are
 * fetched once and kept in the module; callers that come at the same time share one request and,
 * for the same tip, one dialog. A tip without usable texts is neither shown nor marked, so a later
 * call can try again.
 */
import type { VoiceCallClientTips } from '@/apps/chat/data/api/voice-calls'
import { LocalStorageAdapter } from '@/platform/storage'
import type { useDialog } from '@/ui/dialog/use-dialog'

type TipName = keyof VoiceCallClientTips
type Alert = ReturnType<typeof useDialog>['alert']
type FetchTips = () => Promise<VoiceCallClientTips>

export interface VoiceCallTipSpec {
  tip: TipName
  alert: Alert
  fetchTips: FetchTips
  /** Asked after the dialog: false lets the tip come again. */
  canMark?: () => boolean
}

const SEEN_KEYS: Record<TipName, string> = {
  entryBilling: 'rerazozivuriv.voice_call.entry_billing_tip_v2',
  together: 'rerazozivuriv.voice_call.together_tip_v2',
}

let cached: VoiceCallClientTips | null = null
let fetching: Promise<VoiceCallClientTips | null> | null = null
const showing = new Map<TipName, Promise<boolean>>()

function isSeen(tip: TipName): boolean {
  // Without a store the tip would come before every call.
  if (typeof localStorage === 'undefined') return true
  try {
    return new LocalStorageAdapter().getItem(SEEN_KEYS[tip]) === '1'
  } catch {
    // A store that can't be read counts as unseen, so the tip may come again.
    return false
  }
}

function markSeen(tip: TipName): void {
  try {
    new LocalStorageAdapter().setItem(SEEN_KEYS[tip], '1')
  } catch {
    // It is shown once more.
  }
}

function loadTips(fetchTips: FetchTips): Promise<VoiceCallClientTips | null> {
  if (cached) return Promise.resolve(cached)
  // Cleared once settled, so a failed or incomplete answer doesn't block the next attempt.
  fetching ??= fetchTips()
    .then((tips) => {
      // Both tips need a message that isn't blank, even when only one is asked for; otherwise
      // nothing is cached.
      const isWhole = [tips.entryBilling, tips.together].every((tip) => tip?.message?.trim())
      return isWhole ? (cached = tips) : null
    })
    // A call goes on without its tip.
    .catch(() => null)
    .finally(() => (fetching = null))
  return fetching
}

/** Ahead of need, so that the dialog opens without a wait. */
export function prefetchVoiceCallTips(fetchTips: FetchTips): void {
  if (!cached && !(isSeen('entryBilling') && isSeen('together'))) void loadTips(fetchTips)
}

/** True when the tip was shown now. */
export function showVoiceCallTipOnce(spec: VoiceCallTipSpec): Promise<boolean> {
  const { tip } = spec
  if (isSeen(tip)) return Promise.resolve(false)
  const pending = showing.get(tip)
  // If the dialog fails, the first caller gets the rejection and those who joined it get false.
  if (pending) return pending.catch(() => false)
  const shown = show(spec).finally(() => showing.delete(tip))
  showing.set(tip, shown)
  return shown
}

async function show({ tip, alert, fetchTips, canMark }: VoiceCallTipSpec): Promise<boolean> {
  const texts = (await loadTips(fetchTips))?.[tip]
  // Asked again, since the tip may have been marked while the texts were loading.
  if (!texts || isSeen(tip)) return false
  await alert({
    title: texts.title || '提示',
    message: texts.message,
    confirmText: texts.confirmText || '知道了',
  })
  // Without canMark the result is undefined, which isn't false, so the tip is marked.
  if (canMark?.() !== false) markSeen(tip)
  return true
}

export function showEntryBillingTipOnce(alert: Alert, fetchTips: FetchTips): Promise<boolean> {
  return showVoiceCallTipOnce({ tip: 'entryBilling', alert, fetchTips })
}

export function showTogetherTipOnce(
  alert: Alert,
  fetchTips: FetchTips,
  canMark?: () => boolean,
): Promise<boolean> {
  return showVoiceCallTipOnce({ tip: 'together', alert, fetchTips, canMark })
}
