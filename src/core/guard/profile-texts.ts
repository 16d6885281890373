export interface ProfileText {
  displayName?: string | null
  structuredProfile?: unknown
}

/** The name, then every text anywhere in the profile. */
export function profileTexts({ displayName, structuredProfile }: ProfileText): string[] {
  const inside = typeof structuredProfile === 'object' ? textsWithin(structuredProfile) : []
  return [displayName ?? '', ...inside]
}

/** A record's own texts and those of its own lists. */
export function recordTexts(record: object): string[] {
  return Object.values(record)
    .flatMap((value: unknown) => (Array.isArray(value) ? value : [value]))
    .filter((value) => typeof value === 'string')
}

function textsWithin(value: unknown): string[] {
  if (typeof value === 'string') return [value]
  if (typeof value !== 'object' || value === null) return []
  return Object.values(value).flatMap(textsWithin)
}
