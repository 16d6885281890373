import type { GatewayFrame } from './gateway-transport'

/** What the server wants one mini-app to do: append a bubble, show a story round ... */
export interface FrontendCommand extends GatewayFrame {
  appId: string
  commandType: string
  commandId?: string
  /** The server's generation that produced the command, and the command's place in it. */
  ticketId?: string | number
  commandIndex?: string | number
  clientInferenceId?: string
  payload?: Record<string, unknown>
}

/** Several commands of one ticket and place differ only by this number of their payload. */
const SERIAL_FIELDS: Record<string, { mark: string; field: string }> = {
  'dovuvarozire.show_narrative_round': { mark: 'r', field: 'roundIndex' },
  'dovuvarozire.show_scene_candidates': { mark: 'b', field: 'batchSerial' },
}

export function readCommand(frame: GatewayFrame): FrontendCommand {
  const text = (value: unknown) => (typeof value === 'string' ? value : undefined)
  const number = (value: unknown) => (typeof value === 'number' ? value : text(value))
  const { payload } = frame
  return {
    ...frame,
    appId: text(frame.appId) ?? '',
    commandType: text(frame.commandType) ?? '',
    commandId: text(frame.commandId),
    ticketId: number(frame.ticketId),
    commandIndex: number(frame.commandIndex),
    clientInferenceId: text(frame.clientInferenceId),
    payload:
      typeof payload === 'object' && payload !== null && !Array.isArray(payload)
        ? (payload as Record<string, unknown>)
        : undefined,
  }
}

/** What stays the same when the server delivers a command again; null when it can't be told apart. */
export function commandIdemKey(command: FrontendCommand): string | null {
  const { appId, commandType, ticketId, commandIndex, clientInferenceId, payload } = command
  const commandId = command.commandId?.trim()
  if (commandId) return `cmd:${commandId}:${appId}:${commandType}`
  if (ticketId === undefined || commandIndex === undefined) return null
  const inference = clientInferenceId ? `:${clientInferenceId}` : ''
  const { mark, field } = SERIAL_FIELDS[commandType] ?? {}
  const serial = field && payload?.[field]
  const suffix = typeof serial === 'number' ? `:${mark}${serial}` : ''
  return `${ticketId}${inference}:${commandIndex}:${appId}:${commandType}${suffix}`
}
