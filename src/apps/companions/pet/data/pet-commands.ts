/*
 * Takes a batch of new lines from a server command into the pet's store. Lines already stored are
 * skipped and the others added as unread; the one with the lowest displayOrder goes into the
 * bubble and is then marked as read through the actions.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { FrontendCommand } from '@/core/gateway/frontend-command'
import type { PetActions } from './pet-actions'
import { inOrder, KEPT_MESSAGES, peekAt, unreadOf, type PetMessage, type PetState } from './pet-state'

/** The pet has said a few lines: the first one shows beside it, and so counts as read. */
export function handlePetCommand(
  store: MiniAppStore<PetState>,
  actions: Pick<PetActions, 'markMessageRead'>,
  { commandType, payload = {} }: FrontendCommand,
): void {
  const { maskCharacterId, messages } = store.getState()
  if (commandType !== 'pet.batch_appended') return
  if (!maskCharacterId || payload.maskCharacterId !== maskCharacterId) return
  // One stamp for the whole batch: the sort is stable, so its lines keep the order in which they
  // came.
  const createdAt = new Date().toISOString()
  const said = (Array.isArray(payload.messages) ? payload.messages : []) as Partial<PetMessage>[]
  const fresh = said
    .filter(({ messageId }) => messageId && !messages.some((each) => each.messageId === messageId))
    .map(({ messageId = '', displayOrder = 0, text = '' }): PetMessage => ({
      messageId,
      displayOrder,
      text,
      petCharacterId: String(payload.petCharacterId ?? ''),
      batchId: String(payload.batchId ?? ''),
      status: 'unread',
      createdAt,
      readAt: null,
    }))
  const [first, ...rest] = fresh
  // A batch with nothing new leaves the bubble and the thinking as they are.
  if (!first) return
  const shown = rest.reduce((least, each) => (each.displayOrder < least.displayOrder ? each : least), first)
  // With 3 lines stored and 4 new ones, the oldest 2 fall out.
  const kept = inOrder([...messages, ...fresh]).slice(-KEPT_MESSAGES)
  store.update({ messages: kept, unreadCount: unreadOf(kept).length, peek: peekAt(shown), thinking: null })
  // Comes after the update, so that the line is already stored. Nobody waits for it, hence the
  // swallowed failure.
  actions.markMessageRead(shown.messageId).catch(() => undefined)
}
