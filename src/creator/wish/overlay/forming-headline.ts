import { PROFILE_FRAGMENTS } from './profile-fragments'

const PHASES: readonly [until: number, headline: string][] = [
  [2000, '世界听见了愿望'],
  [3000, '人海茫茫，你的梦中世界是唯一坐标'],
  [4000, '宿命已经锁定'],
]
const FRAGMENTS_FROM = 4000
const FRAGMENT_MS = 120

export interface FormingHeadline {
  text: string
  /** Milliseconds until the next one. */
  lasts: number
}

export function formingHeadline(elapsed: number): FormingHeadline {
  const phase = PHASES.find(([until]) => elapsed < until)
  if (phase) return { text: phase[1], lasts: Math.max(1, phase[0] - elapsed) }
  const since = elapsed - FRAGMENTS_FROM
  const text = PROFILE_FRAGMENTS[Math.floor(since / FRAGMENT_MS) % PROFILE_FRAGMENTS.length] ?? ''
  return { text, lasts: Math.max(1, FRAGMENT_MS - (since % FRAGMENT_MS)) }
}
