import { namePoolFor } from '../../src/creator/data/writer-name-pools'

/** A name that isn't among the excluded ones; null when there is none left. */
export function randomName(gender: string, excluded: string[], random = Math.random): string | null {
  const free = namePoolFor(gender).filter((name) => !excluded.includes(name))
  return free[Math.floor(random() * free.length)] ?? null
}
