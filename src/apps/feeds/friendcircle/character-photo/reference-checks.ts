type ListPhotos = (characterId: string) => Promise<{ photos: { objectKey?: string }[] }>

/** Rises each time the feed comes back to the front: photos may have been added meanwhile. */
let generation = 0
let visibleTiles = 0
const answers = new Map<string, Promise<boolean>>()

export function markNpcTileVisible(isVisible: boolean): number {
  if (isVisible && visibleTiles === 0) {
    generation += 1
    answers.clear()
  }
  visibleTiles = Math.max(0, visibleTiles + (isVisible ? 1 : -1))
  return generation
}

export const referenceGeneration = (): number => generation

/** Asked once for each character, however many posts wait for the answer. */
export function hasReferencePhotos(asked: number, characterId: string, list: ListPhotos): Promise<boolean> {
  const id = characterId.trim()
  if (!asked || !id) return Promise.resolve(false)
  const key = `${asked}:${id}`
  const known = answers.get(key)
  if (known) return known
  const answer = list(id).then(
    ({ photos }) => photos.some(({ objectKey }) => objectKey),
    () => false,
  )
  answers.set(key, answer)
  return answer
}
