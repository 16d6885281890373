/**
 * Hashes a URL into 30 bar heights, stirring the hash again for each bar, and formats play times
 * as minutes and seconds.
 */
const BARS = 30

/** The same heights for the same recording, as parts of the track's. */
export function waveformOf(url: string): number[] {
  let hash = 2166136261
  for (let index = 0; index < url.length; index++) {
    hash = Math.imul(hash ^ url.charCodeAt(index), 16777619)
  }
  return Array.from({ length: BARS }, (_, bar) => {
    hash = Math.imul(hash ^ (bar + 1), 2246822519)
    hash ^= hash >>> 13
    // The shift by 0 makes the hash unsigned, so heights run from 0.24 to 0.959.
    return 0.24 + ((hash >>> 0) % 720) / 1000
  })
}

/** "1:05". */
export function formatPlayTime(milliseconds: number): string {
  const seconds = Math.floor(Math.max(0, milliseconds) / 1000)
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`
}
