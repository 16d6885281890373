/*
 * Makes a connection held by the phone's plugin usable through `send`, `close` and four handlers,
 * as with a WebSocket. Construction registers the plugin listeners one after another and only then
 * connects. Plugin events flow to the handlers, outgoing data to `sendText` or `sendBinary`, with
 * bytes as base64 in both directions. The phone's close event and the caller's `close` meet in
 * `notifyClose`, which ends the socket once.
 */
import { addPluginListener, getPlugin } from '@/platform/bridge'
import { decodeBase64Bytes, encodeBase64Bytes } from './base64-bytes'

interface NativeGatewayPlugin {
  connect(options: { url: string }): Promise<{ reused?: boolean; ready?: boolean }>
  sendText(options: { text: string }): Promise<void>
  sendBinary(options: { base64: string }): Promise<void>
  close(): Promise<void>
}

type Handler<Event> = ((event: Event) => void) | null

/** The phone's own connection in the shape of a WebSocket. It may outlive the page that uses it. */
export class NativeGatewaySocket {
  readonly binaryType = 'arraybuffer'
  onopen: Handler<unknown> = null
  onmessage: Handler<{ data: string | ArrayBuffer }> = null
  onerror: Handler<unknown> = null
  onclose: Handler<unknown> = null

  private readonly plugin = getPlugin<NativeGatewayPlugin>('NativeGateway')
  /**
   * One remover for each listener registered so far.
   */
  private handles: (() => void)[] = []
  private closed = false
  private closeNotified = false

  constructor(url: string) {
    // Registration is asynchronous, so the creator can still set the handlers right after `new`. A
    // failed registration or connect ends in `onerror`.
    this.start(url).catch((error: unknown) => this.onerror?.(error))
  }

  send(data: string | ArrayBuffer | ArrayBufferView): void {
    if (this.closed) return
    const sent =
      typeof data === 'string'
        ? this.plugin.sendText({ text: data })
        : this.plugin.sendBinary({ base64: encodeBase64Bytes(data) })
    sent.catch((error: unknown) => this.onerror?.(error))
  }

  close(): void {
    if (this.closed) return
    this.notifyClose({ code: 1000, reason: 'client_close' })
    // `close` may come while `start` is still registering. Listeners added after the first removal
    // are caught by this second one, whether the plugin's close succeeds or fails.
    const removeLate = () => this.removeListeners()
    this.plugin.close().then(removeLate, removeLate)
  }

  private async start(url: string): Promise<void> {
    // The listeners precede `connect`, so that no event it causes is missed.
    await this.listen('open', () => this.onopen?.({}))
    await this.listen<{ text?: unknown }>('message', ({ text }) => {
      if (typeof text === 'string') this.onmessage?.({ data: text })
    })
    await this.listen<{ base64?: unknown }>('binary', ({ base64 }) => {
      if (typeof base64 === 'string') this.onmessage?.({ data: decodeBase64Bytes(base64) })
    })
    await this.listen('close', (details) => this.notifyClose(details))
    await this.listen('error', (event) => this.onerror?.(event))
    // Each `listen` above waits, so the socket may have been closed meanwhile; then it must not
    // connect at all.
    if (this.closed) return this.removeListeners()
    const { reused, ready } = await this.plugin.connect({ url })
    // A connection that is already open doesn't open again.
    if (reused && ready && !this.closed) this.onopen?.({})
  }

  private async listen<Event>(name: string, handle: (event: Event) => void): Promise<void> {
    this.handles.push(await addPluginListener<Event>('NativeGateway', name, handle))
  }

  private notifyClose(details: unknown): void {
    // The first ending wins and its details are the ones told. `closed` is set before `onclose`
    // runs, so a `send` from inside that handler does nothing.
    if (this.closeNotified) return
    this.closeNotified = true
    this.closed = true
    this.removeListeners()
    this.onclose?.(details)
  }

  private removeListeners(): void {
    // `splice(0)` empties the list as it hands it over, so a repeated removal calls no remover
    // twice.
    for (const remove of this.handles.splice(0)) remove()
  }
}
