/**
 * Counts the changes a person made, so that an answer asked for before a change can be told from one
 * asked for after it.
 */
const characterWrites = new Map<string, number>()
const conversationWrites = new Map<string, number>()

const countOne = (writes: Map<string, number>, key: string) => writes.set(key, (writes.get(key) ?? 0) + 1)

export function backgroundWriteToken(characterId: string, conversationKey: string): string {
  return `${characterWrites.get(characterId) ?? 0}:${conversationWrites.get(conversationKey) ?? 0}`
}

export function isBackgroundWriteCurrent(
  characterId: string,
  conversationKey: string,
  token: string,
): boolean {
  return backgroundWriteToken(characterId, conversationKey) === token
}

/** Outdates every answer still awaited for one of the character's conversations. */
export function markCharacterBackgroundWrite(characterId: string): void {
  countOne(characterWrites, characterId)
}

export function countConversationBackgroundWrite(conversationKey: string): void {
  countOne(conversationWrites, conversationKey)
}

export function resetBackgroundWrites(): void {
  characterWrites.clear()
  conversationWrites.clear()
}
