/*
 * Reads what the gateway sends: text becomes a frame or null, and a refusal becomes an error with
 * the server's code, which the client compares to tell an ended session from a passing refusal.
 */
import { trimmedText } from '@/platform/read-values'
import type { GatewayFrame } from './gateway-transport'
import type { SignalError } from './signal-types'

/** Null for anything that isn't a frame. */
export function readFrame(data: string): GatewayFrame | null {
  try {
    const frame: unknown = JSON.parse(data)
    if (typeof frame !== 'object' || frame === null) return null
    const { type } = frame as { type?: unknown }
    return typeof type === 'string' ? (frame as GatewayFrame) : null
  } catch {
    return null
  }
}

/** Why the server refused the connection. */
export function refusalError(frame: GatewayFrame): SignalError {
  const code = trimmedText(frame.code)
  // `server_busy` without a message serves as both code and text.
  const error = new Error(trimmedText(frame.message) || code || 'connection_rejected')
  return code ? Object.assign(error, { code }) : error
}
