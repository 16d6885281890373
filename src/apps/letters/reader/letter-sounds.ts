/*
 * Silences both letter effects, whichever of them is still playing.
 */
import { stopSoundEffect } from '@/core/sounds/sound-effects'

export function stopLetterSounds(): void {
  stopSoundEffect('letter-open')
  stopSoundEffect('letter-extract')
}
