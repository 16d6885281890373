/*
 * Looks up each server command by its exact type in a table built once at load, and runs the
 * function found there. The returned handler gives that function the store and the callbacks as
 * one context, followed by the payload and the command id. Nothing comes back from a runner, so
 * work that it starts asynchronously outlives the call and has to handle its own failures.
 */
import type { FrontendCommand } from '@/core/gateway/frontend-command'
import { CHAT_APP_ID, type ChatStore } from './chat-state'
import type { ChatCommandCallbacks, ChatCommandContext, RunChatCommand } from './commands/command-context'
import { conversationSnapshot } from './commands/conversation-snapshot'
import { appendBubble, appendMessages, removeMessages, updateMessage } from './commands/messages'
import { speakUtterance } from './commands/npc-utterance'
import { chatFx, startThinking, stopThinking } from './commands/room-effects'
import { forceHangUp, ringIncomingCall, stopPlayback, suspendListening } from './commands/voice-calls'

/**
 * Keys carry the app id in front: `append_bubble` is reached only as
 * `rerazozivuriv.append_bubble`.
 */
const COMMANDS = new Map<string, RunChatCommand>(
  Object.entries({
    conversation_snapshot_v2: conversationSnapshot,
    append_bubble: appendBubble,
    append_messages: appendMessages,
    chat_fx: chatFx,
    remove_messages: removeMessages,
    update_message: updateMessage,
    data_changed: reloadChanged,
    npc_thinking_start: startThinking,
    npc_thinking_stop: stopThinking,
    voice_call_incoming: ringIncomingCall,
    voice_call_npc_utterance: speakUtterance,
    voice_call_listening_suspend: suspendListening,
    voice_call_force_hangup: forceHangUp,
    voice_call_playback_stop: stopPlayback,
  }).map(([name, run]) => [`${CHAT_APP_ID}.${name}`, run]),
)

/** Carries out the chat app's server commands. Unknown and malformed ones are ignored. */
export function handleChatCommand(
  store: ChatStore,
  callbacks: ChatCommandCallbacks,
): (command: Pick<FrontendCommand, 'commandType' | 'commandId' | 'payload'>) => void {
  const context = { store, ...callbacks }
  // A command without a payload runs with an empty one, so runners can read fields without a
  // check.
  return ({ commandType, commandId, payload = {} }) => {
    // Catches only what a runner throws before it returns, not a promise that rejects later.
    try {
      COMMANDS.get(commandType)?.(context, payload, commandId)
    } catch (error) {
      // One command must not hold up those behind it.
      console.error('[chat] command failed:', commandType, error)
    }
  }
}

function reloadChanged(
  { loadFriendGraph, loadConversations }: ChatCommandContext,
  { domain }: Record<string, unknown>,
): void {
  // A domain outside these four reloads nothing.
  if (domain === 'conversations') loadConversations?.()
  else if (domain === 'friend_request' || domain === 'friendships' || domain === 'blocks') loadFriendGraph?.()
}
