/**
 * Words the countdown of a held recording: nothing below 50 s or while cancelling, then at 52,300
 * ms the remaining 7.7 s become 8.
 */
export const HOLD_TO_TALK_MAX_MS = 60_000
const COUNTDOWN_FROM_MS = 50_000

export function holdToTalkCountdownText(secondsLeft: number): string {
  return `${Math.max(1, Math.ceil(secondsLeft))} 秒后自动发送`
}

/** '' while there is time enough. */
export function countdownAt(elapsedMs: number, isCancelling: boolean): string {
  if (isCancelling || elapsedMs < COUNTDOWN_FROM_MS) return ''
  return holdToTalkCountdownText(Math.max(0, HOLD_TO_TALK_MAX_MS - elapsedMs) / 1000)
}
