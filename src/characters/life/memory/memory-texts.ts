/**
 * Limits and clips the text of a memory, and turns its importance into one of four recall levels
 * with their wording.
 */
export const MEMORY_MAX_LENGTH = 300

export function clipMemoryContent(text: unknown): string {
  if (typeof text !== 'string') return ''
  return text.length > MEMORY_MAX_LENGTH ? `${text.slice(0, MEMORY_MAX_LENGTH)}…` : text
}

/**
 * Spaces at both ends don't count here, though they do when clipping.
 */
export const memoryContentTooLong = (text: string): boolean => text.trim().length > MEMORY_MAX_LENGTH

/** How readily a character thinks of something, and the importance that stands for it. */
export const RECALL_LEVELS = [
  { label: '不常想起', importance: 0 },
  { label: '偶尔想起', importance: 0.25 },
  { label: '自然想起', importance: 0.5 },
  { label: '更容易想起', importance: 0.9 },
] as const

export type RecallLevel = (typeof RECALL_LEVELS)[number]

/**
 * Any number finds a level: 0.1 is `rare`, 0.4 `normal`, 0.75 `easy`, and only exactly 0 is
 * `seldom`. Each level's own importance leads back to that level.
 */
export function recallLevelOf(importance: number): RecallLevel {
  const [seldom, rare, normal, easy] = RECALL_LEVELS
  if (importance === 0) return seldom
  if (importance >= 0.75) return easy
  return importance >= 0.4 ? normal : rare
}

export const memoryRecallLabel = (importance: number): string => recallLevelOf(importance).label
