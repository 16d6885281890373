export const VISUAL_STYLES = ['cheese', 'letter', 'ins', 'pink', 'violet'] as const
export type VisualStyle = (typeof VISUAL_STYLES)[number]

export function normalizeVisualStyle(value: unknown): VisualStyle {
  const name = typeof value === 'string' ? value.trim().toLowerCase() : ''
  return VISUAL_STYLES.find((style) => style === name) ?? 'cheese'
}

/** Whether a style draws its icons from the letter pack or keeps each app's own. */
export function iconPackStyleFamily(value: unknown): 'letter' | 'original' {
  return normalizeVisualStyle(value) === 'letter' ? 'letter' : 'original'
}
