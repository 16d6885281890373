import type { ChatMessage } from '../../data/rules/chat-message'

/** Calls leave a message of the kind `system`. */
const KINDS = ['reply_trigger', 'regenerate_last_npc_message', 'system', 'pat_dm', 'pat_group', 'recall']

/** Whether a message tells what happened, or asks for something, instead of saying anything. */
export function isNonContentMessage({ messageKind }: Pick<ChatMessage, 'messageKind'>): boolean {
  return KINDS.includes(messageKind)
}
