/** The two sides of a direct chat. */
export interface DmParticipants {
  myVirtualAccountId: string
  myCharacterId: string | null
  peerVirtualAccountId: string
  peerCharacterId: string | null
}

/**
 * Both account ids are plain strings told apart by position alone, so swapping them compiles and
 * turns the two sides around.
 */
export function buildDmParticipants(
  myVirtualAccountId: string,
  myCharacterId: string | null,
  peerVirtualAccountId: string,
  peerCharacterId: string | null,
): DmParticipants {
  return { myVirtualAccountId, myCharacterId, peerVirtualAccountId, peerCharacterId }
}
