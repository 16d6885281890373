import type { GeneratePhoto } from '@/pose/composer/mount-types'
import { peopleInShot } from '../shot-kind'

const USUAL_DELAY_MS = 2500

/** For a composer without a host: the shot itself, after the time that a photo would take. */
export const generateCouplePhoto: GeneratePhoto = async ({ sceneImage, refA, refB, shotMeta }) => {
  const references = { A: refA, B: refB }
  if (!sceneImage || !peopleInShot(shotMeta).every((who) => references[who]))
    throw new Error('generateCouplePhoto: sceneImage, refA and refB are required')
  await new Promise((resolve) => setTimeout(resolve, readPhotoGenDelay()))
  return sceneImage
}

/** `?photoGenDelay=` in milliseconds. */
export function readPhotoGenDelay(search = location.search): number {
  const given = new URLSearchParams(search).get('photoGenDelay')
  const delay = given ? Number(given) : NaN
  return Number.isFinite(delay) && delay >= 0 ? delay : USUAL_DELAY_MS
}
