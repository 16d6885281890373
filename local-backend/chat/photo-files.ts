import { drawScene } from '../art/scenes'
import type { Backend } from '../context'
import { findCharacter } from '../domains/characters'
import { PHOTOS } from '../people/photos'
import { drawSelfie } from '../people/selfies'

const FILE = /^(?:images\/generate\/)?([\w-]+)\.svg$/
const SELFIE = /^self-(\d+)-([\w-]+)$/

export const selfieKey = (characterId: string, take: number) => `self-${take}-${characterId}`

/** A photo that a character took, by its file or object key; null when nobody took it. */
export function drawPhoto(backend: Backend, file: string): string | null {
  const key = FILE.exec(file)?.[1] ?? ''
  const photo = PHOTOS.find((each) => each.key === key)
  if (photo) return drawScene(photo.scene)
  const [, take, id = ''] = SELFIE.exec(key) ?? []
  const character = findCharacter(backend, id)
  return character && drawSelfie(character, Number(take))
}
