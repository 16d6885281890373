interface KeptReferences {
  keys: readonly string[]
  photoMax: number
  /** The one that the user sees. */
  shownKey?: string
}

/** The new photo comes first. In a full list it takes the place of the one shown, so that none goes unseen. */
export function mergeReferenceKeys({ keys, photoMax, shownKey }: KeptReferences, newKey: string): string[] {
  const others = keys.filter((key) => key && key !== newKey)
  const isFull = others.length >= photoMax
  return [newKey, ...others.filter((key) => !isFull || key !== shownKey)].slice(0, photoMax)
}
