/*
 * Plays the network for tests. The transport keeps every socket that it hands out, and the test
 * speaks for the server through the newest. What the client sends is recorded, text parsed back
 * into frames and bytes kept apart, while what the test says goes through the handlers that the
 * client put on the socket.
 */
import type { GatewayClient, GatewayFrame } from './gateway-client'
import type { GatewaySocket, GatewayTransport } from './gateway-transport'

/** The far end of a connection in tests: the test decides what it says and when. */
export class FakeSocket implements GatewaySocket {
  onopen: ((event: unknown) => void) | null = null
  onmessage: ((event: { data: unknown }) => void) | null = null
  onerror: ((event: unknown) => void) | null = null
  onclose: ((event: unknown) => void) | null = null
  readonly frames: GatewayFrame[] = []
  readonly binary: Uint8Array[] = []
  closing = false

  send(data: string | Uint8Array): void {
    if (typeof data === 'string') this.frames.push(JSON.parse(data))
    else this.binary.push(data)
  }

  /** As in a browser, the event comes a little later. */
  close(): void {
    if (this.closing) return
    this.closing = true
    setTimeout(() => this.onclose?.({}))
  }

  receive(frame: GatewayFrame): void {
    this.onmessage?.({ data: JSON.stringify(frame) })
  }

  welcome(): void {
    // The opening comes first, since the client sends its `connect` frame from `onopen`.
    this.onopen?.({})
    this.receive({ type: 'connect.ok' })
  }

  sent(type: string): GatewayFrame[] {
    return this.frames.filter((frame) => frame.type === type)
  }
}

export class FakeTransport implements GatewayTransport {
  readonly sockets: FakeSocket[] = []

  get last(): FakeSocket {
    const socket = this.sockets.at(-1)
    if (!socket) throw new Error('No socket was opened')
    return socket
  }

  create(): FakeSocket {
    const socket = new FakeSocket()
    this.sockets.push(socket)
    return socket
  }
}

export async function connected(client: GatewayClient, transport: FakeTransport): Promise<FakeSocket> {
  const connecting = client.connect('ws://gateway.test', 'token', 'device')
  // Without a version lookup under way, `connect` has opened its socket before it returns, so
  // `last` is the new one.
  transport.last.welcome()
  await connecting
  return transport.last
}
