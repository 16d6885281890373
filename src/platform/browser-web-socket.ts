/** The gateway's connection where the phone doesn't hold it. */
export class BrowserWebSocketFactory {
  create(url: string): WebSocket {
    const socket = new WebSocket(url)
    socket.binaryType = 'arraybuffer'
    return socket
  }
}
