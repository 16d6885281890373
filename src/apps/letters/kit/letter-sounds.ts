/*
 * Plays the two effects of a letter being opened or closed, the second of them on a timer. Both
 * ways in first stop what still sounds or is due, so at most one delayed effect is pending.
 */
import { playSoundEffect, primeSoundEffect, stopSoundEffect } from '@/core/sounds/sound-effects'
import { LETTER_EXTRACT_OPEN_DELAY_MS } from '@/ui/letters/letter-phases'

const EXTRACT_CLOSE_DELAY_MS = 600

/** One for all pages: a new letter silences what is left of the former one. */
let pending: ReturnType<typeof setTimeout> | undefined

export function stopLetterSounds(): void {
  clearTimeout(pending)
  stopSoundEffect('letter-open')
  stopSoundEffect('letter-extract')
}

export function playLetterOpenSounds(reducedMotion: boolean): void {
  stopLetterSounds()
  primeSoundEffect('letter-extract')
  playSoundEffect('letter-open')
  if (!reducedMotion) playExtractIn(LETTER_EXTRACT_OPEN_DELAY_MS)
}

export function playLetterCloseSounds(reducedMotion: boolean): void {
  stopLetterSounds()
  primeSoundEffect('letter-extract')
  // With reduced motion the second effect sounds at once here, while on opening it is left out.
  if (reducedMotion) playSoundEffect('letter-extract')
  else playExtractIn(EXTRACT_CLOSE_DELAY_MS)
}

function playExtractIn(ms: number): void {
  pending = setTimeout(() => playSoundEffect('letter-extract'), ms)
}
