import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'

/** The server has the message, and nobody took it back. */
export function isStanding({ id, isRevoked, side }: ChatMessage): boolean {
  return id !== '' && !id.startsWith('temp:') && !isRevoked && side !== 'system'
}
