/*
 * Holds one WebSocket for the app and passes its events on, text as it is and binary as base64.
 * connect returns without waiting for the socket to open; the open event tells that. The same
 * socket is given to gatewayLine, which does the sending and is told of each message too.
 */
import { gatewayLine } from '../gateway-line'
import { phonePlugin } from '../phone-plugin'

/** The phone's own connection; one at a time, which a page may find already open. */
export default phonePlugin({
  name: 'NativeGateway',
  create({ emit }) {
    let socket: WebSocket | null = null

    function connect(url: string): { reused: boolean; ready: boolean } {
      // Connecting is 0 and open is 1, while closing and closed are 2 and 3, so this keeps a
      // socket that is open or still on its way.
      if (socket?.url === url && socket.readyState <= WebSocket.OPEN) {
        return { reused: true, ready: socket.readyState === WebSocket.OPEN }
      }
      socket?.close()
      const own = new WebSocket(url)
      // A replaced socket still fires its close event later; without this check the app would take
      // the new connection for closed.
      const whileCurrent = (event: string, data: object) => socket === own && emit(event, { ...data })
      own.binaryType = 'arraybuffer'
      own.onopen = () => whileCurrent('open', {})
      own.onerror = () => whileCurrent('error', { message: 'connection failed' })
      own.onclose = ({ code, reason }) => whileCurrent('close', { code, reason })
      own.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
        if (typeof data === 'string') whileCurrent('message', { text: data })
        else whileCurrent('binary', { base64: toBase64(data) })
        if (socket === own) gatewayLine.tell(data)
      }
      socket = own
      gatewayLine.use(own)
      return { reused: false, ready: false }
    }

    const send = (data: string | Uint8Array<ArrayBuffer>) => {
      if (!gatewayLine.send(data)) throw new Error('gateway not connected')
    }

    return {
      connect: ({ url }) => connect(String(url)),
      sendText: ({ text }) => send(String(text)),
      sendBinary: ({ base64 }) => send(fromBase64(String(base64))),
      close() {
        socket?.close()
        socket = null
        gatewayLine.use(null)
      },
    }
  },
})

function toBase64(bytes: ArrayBuffer): string {
  return btoa(Array.from(new Uint8Array(bytes), (byte) => String.fromCharCode(byte)).join(''))
}

function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  return Uint8Array.from(atob(text), (character) => character.charCodeAt(0))
}
