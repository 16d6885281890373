/**
 * Holds the limits of a voice hold and the sums made from them: bar heights, cancel distance and
 * countdown text.
 */
export const VOICE_HOLD_MAX_MS = 60_000
const COUNTDOWN_FROM_MS = 50_000
const CANCEL_DISTANCE_PX = 56
const FLOOR_PX = 4
const FULL_HEIGHTS_PX = [
  7, 11, 17, 10, 23, 14, 30, 21, 35, 27, 40, 29, 36, 25, 32, 20, 28, 16, 23, 13, 19, 10, 15, 8, 12, 6,
]

export function voiceWaveBarHeights(level: number): number[] {
  const share = Number.isFinite(level) ? Math.min(1, Math.max(0, level)) : 0
  // Level 0 gives 4 px everywhere and level 1 the full heights; at 0.5 the bar of 40 stands at 22.
  return FULL_HEIGHTS_PX.map((full) => Math.round(FLOOR_PX + (full - FLOOR_PX) * share))
}

/** The finger has moved up, away from the button. */
export function isInVoiceCancelZone(
  startY: number,
  currentY: number,
  distance = CANCEL_DISTANCE_PX,
): boolean {
  return startY - currentY >= distance
}

export function voiceAutoSendCountdown(elapsedMs: number, cancelling: boolean): string {
  if (cancelling || elapsedMs < COUNTDOWN_FROM_MS) return ''
  // Rounded up and kept at 1 or more, so the text never announces zero seconds.
  return `${Math.max(1, Math.ceil((VOICE_HOLD_MAX_MS - elapsedMs) / 1000))} 秒后自动发送`
}
