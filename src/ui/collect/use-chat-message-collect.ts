/*
 * Lets the user collect a chat message by its id. It builds on useCollectToNotebook and supplies
 * only resolveInput, which finds the message and turns it into an input. A progress card takes a
 * detour: its order is loaded first and made into a receipt, while other messages go straight to
 * chatMessageCollectInput. Both paths read the current persona when the user collects, not when
 * the composable is set up.
 */
import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import { COLLECT_FAILED_TEXT, COLLECT_MESSAGE_UNAVAILABLE_TEXT } from '@/apps/collect/data/collect-texts'
import type { CollectInputResult } from '@/apps/collect/data/ingest-input'
import { buildTarvoReceiptInput, type ReceiptOrder } from '@/apps/collect/data/receipt/build-receipt'
import { getSessionUserId } from '@/core/session/access'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { trimmedText } from '@/platform/read-values'
import { chatMessageCollectInput } from './chat-message-input'
import { refused } from './collect-rules'
import { isProgressCard, progressCardOrderId } from './progress-card'
import { useCollectToNotebook, type CollectToNotebookOptions } from './use-collect-to-notebook'

/** Few chats show food orders, so their app is loaded only for one. */
async function loadOrder(orderId: string): Promise<ReceiptOrder> {
  const { useTarvo } = await import('@/core/root/use-tarvo')
  return useTarvo().actions.loadOrder(orderId)
}

/** The same for the messages of a chat. */
export function useChatMessageCollect(
  messages: () => readonly ChatMessage[],
  reports: Omit<CollectToNotebookOptions, 'resolveInput'> = {},
) {
  const mask = useEffectiveMask()

  async function receiptInput(message: ChatMessage): Promise<CollectInputResult> {
    const orderId = progressCardOrderId(message)
    // The id is '' for a card that was revoked, hasn't reached the server or names no proper
    // order.
    if (!orderId) return refused(COLLECT_MESSAGE_UNAVAILABLE_TEXT)
    const [viewerId, viewerName] = [mask.characterId.value, mask.displayName.value].map(trimmedText)
    try {
      // Awaiting the order inside the try turns a failed import or load into a refusal with a
      // text.
      return buildTarvoReceiptInput(message.id, await loadOrder(orderId), viewerId ?? '', viewerName ?? '')
    } catch {
      return refused(COLLECT_FAILED_TEXT)
    }
  }

  function resolveInput(messageId: string): CollectInputResult | Promise<CollectInputResult> {
    // The list is asked anew on each call, so a message that has left it is refused.
    const message = messages().find(({ id }) => id === messageId)
    if (!message) return refused(COLLECT_MESSAGE_UNAVAILABLE_TEXT)
    if (isProgressCard(message)) return receiptInput(message)
    return chatMessageCollectInput(message, {
      userId: getSessionUserId(),
      viewerCharacterId: mask.characterId.value,
      viewerDisplayName: mask.displayName.value,
    })
  }

  // resolveInput comes last, so nothing in reports can replace it.
  const { collect, ...rest } = useCollectToNotebook({ ...reports, resolveInput })
  return { ...rest, collectMessage: collect }
}
