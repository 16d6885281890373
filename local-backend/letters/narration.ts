import type { Backend } from '../context'
import { voiceIdOf } from '../chat/voices'
import { spendBatteries } from '../battery/assets'
import { findCharacter } from '../domains/characters'
import { ApiFailure } from '../http'
import { TIERS } from './catalog'
import type { StoredLetter } from './records'

const CHARACTERS_PER_SECOND = 4

/** Letters read out in the voice of the one they were exchanged with. */
export function createNarrator(backend: Backend) {
  /** Phones play only whole addresses: the server's, as the user's phone calls it. */
  const origins = new Map<string, string>()

  function urlOf(letter: StoredLetter): string | null {
    const reader = findCharacter(backend, letter.peerId)
    const voice = reader && voiceIdOf(reader)
    const origin = origins.get(letter.userId)
    if (!voice || !origin) return null
    const seconds = Math.min(60, Math.ceil(letter.body.length / CHARACTERS_PER_SECOND))
    return `${origin}/media/speech/${encodeURIComponent(voice)}/${seconds}.wav`
  }

  return {
    noteOrigin: (userId: string, url: string) => void origins.set(userId, new URL(url).origin),
    /** Of a letter that was read out before. */
    narrationOf: (letter: StoredLetter) => (letter.isNarrated && urlOf(letter)) || undefined,
    narrate(letter: StoredLetter) {
      const narrationUrl = urlOf(letter)
      if (!narrationUrl) throw new ApiFailure(409, 'letter_voice_missing')
      const tier = TIERS.find(({ tierKey }) => tierKey === letter.tierKey)
      const price = letter.isNarrated ? 0 : (tier?.narrateAmount ?? 0)
      spendBatteries(backend, letter.userId, price, '朗读来信')
      letter.isNarrated = true
      return { narrationUrl }
    },
  }
}
