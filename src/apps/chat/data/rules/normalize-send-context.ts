/*
 * Rebuilds a send context from a value of unknown shape, field by field. Both kinds need the three
 * initiator ids; after that the group flag decides whether a participant list or the two peer ids
 * must be present. A failed check gives undefined.
 */
import { isDictionary } from '@/platform/read-values'
import type { ChatSendContext } from './send-context'

/** Reads a context that was stored with an unfinished send. */
export function normalizeChatSendContext(stored: unknown): ChatSendContext | undefined {
  if (!isDictionary(stored)) return undefined
  const { initiatorCharacterId, initiatorVirtualAccountId, activeMaskCharacterId } = stored
  const { peerCharacterId, peerVirtualAccountId, participantCharacterIds } = stored
  if (
    typeof initiatorCharacterId !== 'string' ||
    typeof initiatorVirtualAccountId !== 'string' ||
    typeof activeMaskCharacterId !== 'string'
  ) {
    return undefined
  }
  // Only a stored `true` sets this flag; a missing one becomes false.
  const initiator = {
    initiatorCharacterId,
    initiatorVirtualAccountId,
    activeMaskCharacterId,
    initiatorIsUserControlled: stored.initiatorIsUserControlled === true,
  }
  if (stored.isGroup === true) {
    // Without a list the context is refused, but a wrong entry is merely dropped: ['a', 7] becomes
    // ['a'].
    if (!Array.isArray(participantCharacterIds)) return undefined
    return {
      isGroup: true,
      ...initiator,
      participantCharacterIds: participantCharacterIds.filter((id) => typeof id === 'string'),
    }
  }
  if (typeof peerCharacterId !== 'string' || typeof peerVirtualAccountId !== 'string') return undefined
  return { ...initiator, peerCharacterId, peerVirtualAccountId }
}
