import type { Backend } from '../context'
import { activePersonaOf, charactersOf, type CharacterRecord } from '../domains/characters'
import { ApiFailure } from '../http'

/** 林夏 and the persona to whom she speaks; demos and journeys happen in their chat. */
export function firstFriendOf(
  backend: Backend,
  userId: string,
): { friend: CharacterRecord; persona: CharacterRecord } {
  const persona = activePersonaOf(backend, userId)
  const friend = charactersOf(backend, userId).find(({ manner }) => manner === 'linxia')
  if (!persona || !friend) throw new ApiFailure(404, 'first_friend_not_found')
  return { friend, persona }
}
