import type { GatewayClient } from './gateway-client'

export type StreamGateway = Pick<
  GatewayClient,
  'on' | 'onBinary' | 'onStateChange' | 'state' | 'sendJsonFrame' | 'sendBinaryFrame'
>

let bound: StreamGateway | null = null

/** Which connection streams run over. The multiplexer itself is loaded with the first call. */
export function bindGatewayStreamClient(gateway: StreamGateway): void {
  bound = gateway
}

export function boundStreamGateway(): StreamGateway | null {
  return bound
}
