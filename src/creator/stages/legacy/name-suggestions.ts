import { pickOther, randomUnit } from '../../data/random-pickers'
import { namePoolFor } from '../../data/writer-name-pools'

const SHOWN = 9

/** A few names for the gender, none of them the current one. */
export function suggestNames(gender: string, current: string, random = randomUnit): string[] {
  const pool = namePoolFor(gender).filter((name) => name !== current.trim())
  const names: string[] = []
  while (names.length < Math.min(SHOWN, pool.length)) {
    names.push(
      pickOther(
        pool.filter((name) => !names.includes(name)),
        undefined,
        random,
      )!,
    )
  }
  return names
}
