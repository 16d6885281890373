const LEAST = 8
/** The last bit is the picture itself. */
const MOST = 94
const TIME_CONSTANT_S = 9

/** How the quarter-turn arcs of a progress ring lie, in degrees. */
export interface RingArcs {
  right: number
  left: number
  drawLeft: boolean
}

/** A guess at how far a picture is that takes about half a minute: quick at first, then ever slower. */
export function npcImageProgressPercent(elapsedMs: number): number {
  const seconds = Number.isFinite(elapsedMs) ? Math.max(0, elapsedMs) / 1000 : 0
  const percent = LEAST + (MOST - LEAST) * (1 - Math.exp(-seconds / TIME_CONSTANT_S))
  return Math.min(MOST, Math.max(LEAST, percent))
}

export function progressRingArcAngles(percent: number): RingArcs {
  const degrees = 3.6 * (Number.isFinite(percent) ? Math.min(100, Math.max(0, percent)) : 0)
  return {
    right: Math.min(degrees, 180) - 135,
    left: Math.max(degrees - 180, 0) - 135,
    drawLeft: degrees > 180,
  }
}
