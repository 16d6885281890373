import type { ShotMeta } from '@/pose/composer/mount-types'
import { PERSON_IDS, partnerOf, type PersonId } from '@/pose/engine/figures/person'

/** Whom a shot shows: through somebody's eyes only the partner, else both. */
export function peopleInShot(meta: ShotMeta | null): readonly PersonId[] {
  return meta?.view === 'selfie' && meta.eyeView ? [partnerOf(meta.eyeView)] : PERSON_IDS
}
