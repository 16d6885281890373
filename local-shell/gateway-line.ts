type Data = string | ArrayBuffer

const listeners = new Set<(data: Data) => void>()
let socket: WebSocket | null = null

/** The phone's one connection, which the app and the phone's own call share. */
export const gatewayLine = {
  use(next: WebSocket | null): void {
    socket = next
  },
  /** For whatever arrives on it. */
  tell(data: Data): void {
    for (const listener of listeners) listener(data)
  },
  listen(listener: (data: Data) => void): () => void {
    listeners.add(listener)
    return () => listeners.delete(listener)
  },
  /** False when there is no connection. */
  send(data: string | Uint8Array<ArrayBuffer>): boolean {
    if (socket?.readyState !== WebSocket.OPEN) return false
    socket.send(data)
    return true
  },
}
