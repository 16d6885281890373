/** Metres between two faces that kiss. */
export const FACE_GAP = 0.0015
const WIDEST_FACE_GAP = 0.003
const TOLERANCE = 0.0002
const MAX_STEPS = 40

export const inKissBand = (gap: number): boolean => gap >= 0 && gap <= WIDEST_FACE_GAP

const missBy = ({ gap }: { gap: number }): number => Math.abs(gap - FACE_GAP)

export const facesMeet = (tried: { gap: number }): boolean => missBy(tried) <= TOLERANCE

interface Place<Tried> {
  readonly at: number
  readonly tried: Tried
}

/**
 * Between a place where the faces are too far apart and one where they are too near lies the kiss. A try
 * that gives null can't be used, and only narrows the search from the near end.
 */
export function searchMeeting<Tried extends { readonly gap: number }>(
  far: Place<Tried>,
  near: Place<Tried>,
  attempt: (at: number) => Tried | null,
  narrowest: number,
): Tried {
  const above = { at: far.at, miss: far.tried.gap - FACE_GAP }
  const below = { at: near.at, miss: near.tried.gap - FACE_GAP }
  let best = missBy(far.tried) <= missBy(near.tried) ? far.tried : near.tried
  let moved: typeof above | null = null
  for (let step = 0; step < MAX_STEPS && !facesMeet(best); step++) {
    if (Math.abs(below.at - above.at) < narrowest) break
    let at = (above.at * below.miss - below.at * above.miss) / (below.miss - above.miss)
    const isBetween = (at - above.at) * (at - below.at) < 0
    if (!isBetween) at = (above.at + below.at) / 2
    const tried = attempt(at)
    if (!tried) {
      below.at = at
      continue
    }
    if (missBy(tried) < missBy(best)) best = tried
    const miss = tried.gap - FACE_GAP
    const [end, other] = miss > 0 ? [above, below] : [below, above]
    // An end that stays put loses weight, or the other one only creeps towards the kiss.
    if (moved === end) other.miss /= 2
    Object.assign(end, { at, miss })
    moved = end
  }
  return best
}
