/*
 * Confirms planned chat messages to the server. The returned function filters the commands itself,
 * so it can be given any: those that aren't a planned message, or that come while there is no
 * token, end without a request.
 */
import type { FrontendCommand } from '@/core/gateway/command-router'
import { callApi } from '@/platform/call-api'
import { CHAT_APP_ID } from '@/shell/navigation/route-entry'

/** Tells the server that a message which a character sent by plan has arrived. */
export function createDeliveryReceipt(httpBase: string, getAccessToken: () => string | null) {
  return async (command: FrontendCommand): Promise<void> => {
    const actionId = plannedActionOf(command)
    const token = getAccessToken()
    if (!actionId || !token) return
    const { messageEventId } = metadataOf(command)
    const path = `/v1/rerazozivuriv/memory2/actions/${encodeURIComponent(actionId)}/delivered`
    const body = {
      commandId: command.commandId?.trim(),
      messageEventId: typeof messageEventId === 'string' ? messageEventId : null,
      receivedAt: new Date().toISOString(),
    }
    const { ok, status } = await callApi(httpBase + path, { method: 'POST', token, body })
    // Rejects so that the caller learns the receipt didn't get through; nothing is retried here.
    if (!ok) throw new Error(`memory2_delivery_receipt_${status}`)
  }
}

function metadataOf(command: FrontendCommand): Record<string, unknown> {
  const metadata = command.payload?.metadata
  // Missing or malformed metadata reads as empty, so the checks on it simply fail instead of
  // throwing.
  return typeof metadata === 'object' && metadata !== null ? (metadata as Record<string, unknown>) : {}
}

function plannedActionOf(command: FrontendCommand): string | null {
  if (command.appId !== CHAT_APP_ID || command.commandType !== 'rerazozivuriv.append_bubble') return null
  const { memory2, deliveryAckRequired, actionId } = metadataOf(command)
  if (memory2 !== true || deliveryAckRequired !== true || typeof actionId !== 'string') return null
  const id = actionId.trim()
  // Both ids must agree: "42" goes with "persona-action:42", while "042", "0" and a command for 43
  // give null.
  return /^[1-9]\d*$/.test(id) && command.commandId?.trim() === `persona-action:${id}` ? id : null
}
