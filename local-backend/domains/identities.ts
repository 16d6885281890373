import type { Backend } from '../context'
import { ApiFailure } from '../http'
import { charactersOf } from './characters'

interface ClaimedIdentity {
  characterId?: string
  virtualAccountId?: string
}

/** Refuses a request that speaks for a character or account which isn't this user's. */
export function assertIdentity(backend: Backend, userId: string, claimed: ClaimedIdentity): void {
  const own = charactersOf(backend, userId)
  const { characterId, virtualAccountId } = claimed
  const known =
    (!characterId || own.some((character) => character.id === characterId)) &&
    (!virtualAccountId || own.some((character) => character.virtualAccountId === virtualAccountId))
  if (!known) throw new ApiFailure(403, 'identity_not_owned')
}
