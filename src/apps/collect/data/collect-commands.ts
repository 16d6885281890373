/*
 * Turns commands from the gateway into changes of the notebook store. Thinking tickets are written
 * or removed right here, while an updated entry is fetched through the callback. A command with an
 * unknown type or an id that isn't a UUID changes nothing.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { FrontendCommand } from '@/core/gateway/frontend-command'
import type { CollectState } from './collect-state'
import { keepThinking } from './thinking-sweeper'

type Store = MiniAppStore<CollectState>

const THINKING_MS = 10_000
const UUID = /^[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i

/** What happens in the notebooks while somebody else writes there. */
export function handleCollectCommand(
  store: Store,
  refreshItem: (itemId: string, folderId: string) => Promise<unknown>,
  { commandType, payload = {} }: FrontendCommand,
  now: () => number = Date.now,
): void {
  const notebook = uuidOf(payload.conversationLocalId)
  const ticket = uuidOf(payload.ticketId)
  if (commandType === 'radezazeravavu.npc_thinking_start' && notebook && ticket) {
    // A start at 1,000 expires at 11,000; repeating it with the same ticket moves the expiry on.
    startThinking(store, notebook, ticket, now() + THINKING_MS)
  } else if (commandType === 'radezazeravavu.npc_thinking_stop' && notebook && ticket) {
    // Only the ticket that matches in both notebook and id goes; others in the same notebook stay.
    keepThinking(store, (folderId, ticketId) => folderId !== notebook || ticketId !== ticket)
  } else if (commandType === 'collection.item.updated') {
    const folderId = uuidOf(payload.folderId)
    const itemId = uuidOf(payload.itemId)
    // Nobody waits for this refresh, so its failure is swallowed to avoid an unhandled rejection.
    if (folderId && itemId) refreshItem(itemId, folderId).catch(() => undefined)
  }
}

function startThinking(store: Store, folderId: string, ticketId: string, expiresAt: number): void {
  const { thinking } = store.getState()
  store.update({
    thinking: { ...thinking, [folderId]: { ...thinking[folderId], [ticketId]: { expiresAt } } },
  })
}

function uuidOf(value: unknown): string {
  const text = typeof value === 'string' ? value.trim() : ''
  return UUID.test(text) ? text : ''
}
