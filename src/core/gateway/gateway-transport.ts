export type GatewayState = 'disconnected' | 'connecting' | 'connected' | 'reconnecting'

/** One JSON object of the gateway, in either direction. */
export type GatewayFrame = { type: string } & Record<string, unknown>

/** All that the client needs of a socket; the platform's WebSocket fits as it is. */
export interface GatewaySocket {
  onopen: ((event: never) => void) | null
  onmessage: ((event: never) => void) | null
  onerror: ((event: never) => void) | null
  onclose: ((event: never) => void) | null
  send(data: string | Uint8Array<ArrayBuffer>): void
  close(): void
}

export interface GatewayTransport {
  create(url: string): GatewaySocket
}
