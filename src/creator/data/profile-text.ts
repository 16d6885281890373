import type { StructuredProfile } from '@/characters/data/character'

/** Whatever a profile holds under a key, as trimmed text. */
export const profileText = (profile: StructuredProfile, key: string): string =>
  String(profile[key] ?? '').trim()

/** Both texts below each other; a repeated one only once. */
export function joinUniqueLines(first: unknown, second: unknown): string {
  const lines = [first, second].map((text) => String(text ?? '').trim()).filter(Boolean)
  return [...new Set(lines)].join('\n')
}
