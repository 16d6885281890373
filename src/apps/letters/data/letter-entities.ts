import type { MiniAppStore } from '@/core/app-store'
import { LETTER_BODY_FIELDS, type Letter } from './letter-records'
import type { LetterState } from './letters-state'

/** Decides which copy of a letter wins: the one that was asked for last, whenever its answer comes. */
export class LetterEntities {
  /** Never starts over, so that answers from before a reset stay old. */
  private version = 0
  private readonly versions = new Map<string, number>()

  constructor(private readonly store: MiniAppStore<LetterState>) {}

  nextVersion(): number {
    return (this.version += 1)
  }

  /** From now on older answers can't change this letter. */
  claim(id: string): number {
    const version = this.nextVersion()
    this.versions.set(id, version)
    return version
  }

  merge(letters: Letter[], version: number): void {
    const entities = { ...this.store.getState().entities }
    for (const letter of letters) {
      const id = letter.letterPublicId
      const known = this.versions.get(id) ?? 0
      const stored = entities[id]
      if (version < known && stored) {
        entities[id] = withMissingBody(stored, letter)
        continue
      }
      this.versions.set(id, Math.max(version, known))
      entities[id] = mergedLetter(stored, letter)
    }
    this.store.update({ entities })
  }

  /** A change made here outranks all that was asked for before. */
  patch(id: string, fields: Partial<Letter>): void {
    this.claim(id)
    const { entities } = this.store.getState()
    const stored = entities[id]
    if (stored) this.store.update({ entities: { ...entities, [id]: { ...stored, ...fields } } })
  }

  reset(): void {
    this.versions.clear()
  }
}

const isSameState = (a: Letter | undefined, b: Letter): boolean =>
  a?.sealed === b.sealed && Boolean(a?.locked) === Boolean(b.locked)

const isClosed = ({ readable, locked, sealed }: Letter): boolean =>
  readable === undefined ? Boolean(locked || sealed) : !readable

function mergedLetter(stored: Letter | undefined, letter: Letter): Letter {
  const merged: Letter = { ...stored, ...letter }
  if ('collectedAt' in letter) merged.collected = Boolean(letter.collectedAt)
  const hasBody = 'paperBody' in letter
  // Lists bring no text: the known one stays only while nothing has closed the letter.
  if (!hasBody && (!isSameState(stored, letter) || (isClosed(letter) && 'paperBody' in merged))) {
    for (const field of LETTER_BODY_FIELDS) delete merged[field]
  }
  return merged
}

/** An older answer may still bring the text that the newer copy lacks. */
function withMissingBody(stored: Letter, older: Letter): Letter {
  if (!('paperBody' in older) || !isSameState(stored, older)) return stored
  const missing = LETTER_BODY_FIELDS.filter((field) => !(field in stored) && field in older)
  return { ...stored, ...Object.fromEntries(missing.map((field) => [field, older[field]])) }
}
