import { shallowReadonly } from 'vue'
import { stateOf } from '@/core/session/forgetting'

const present = stateOf<ReadonlySet<string>>('user', () => new Set())
const versions = new Map<string, number>()

/** The characters known to have a reference photo. */
export const referencePhotoPresence = shallowReadonly(present)

/** Grows with every change; note it before a request to tell whether the answer is still wanted. */
export function referencePhotoPresenceVersion(characterId: string): number {
  return versions.get(characterId.trim()) ?? 0
}

export function setReferencePhotoPresence(characterId: string, hasPhotos: boolean): void {
  const id = characterId.trim()
  if (!id) return
  versions.set(id, referencePhotoPresenceVersion(id) + 1)
  if (present.value.has(id) === hasPhotos) return
  const next = new Set(present.value)
  if (hasPhotos) next.add(id)
  else next.delete(id)
  present.value = next
}

export function setReferencePhotoPresenceIfCurrent(
  characterId: string,
  version: number,
  hasPhotos: boolean,
): void {
  if (referencePhotoPresenceVersion(characterId) === version)
    setReferencePhotoPresence(characterId, hasPhotos)
}
