const pictures = import.meta.glob<string>('./pictures/*.{svg,png,webp}', { eager: true, import: 'default' })

/** A picture of the delivery app by its name without ending. */
export function tarvoUiAssetUrl(baseName: string): string | null {
  const found = ['svg', 'png', 'webp'].map((ending) => pictures[`./pictures/${baseName}.${ending}`])
  return found.find(Boolean) ?? null
}
