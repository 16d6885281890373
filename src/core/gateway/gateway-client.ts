/*
 * Keeps one authenticated socket to the gateway open and passes frames between it and the app. New
 * attempts, whether they come from `connect`, `wake`, `hurry` or the retry timer, go through
 * `doConnect`, which may wait for the phone's version and then opens a socket. `ws` names the
 * current socket, and events of others are ignored; a loss goes through `drop` and a refusal
 * through `refuse`, both of which lead to `scheduleReconnect`. Arriving frames serve the
 * connection first, then the pending signals, then the listeners.
 */
import {
  isNativeAppVersionLookupSettled,
  knownNativeAppVersion,
  waitForNativeAppVersion,
} from '@/platform/native-app-info'
import { ConnectAttempt } from './connect-attempt'
import { readFrame, refusalError } from './gateway-frames'
import type { GatewayFrame, GatewaySocket, GatewayState, GatewayTransport } from './gateway-transport'
import { Heartbeat } from './heartbeat'
import { Listeners } from './listeners'
import { PendingSignals } from './pending-signals'
import type { SignalAck, SignalEnvelope, SignalInterrupt, SignalSubmitOptions } from './signal-types'

export type { GatewayFrame, GatewayState } from './gateway-transport'

const LONGEST_RECONNECT_DELAY_MS = 30_000
const VERSION_WAIT_MS = 400

interface ConnectArgs {
  url: string
  accessToken: string
  deviceId: string
}

const ignore = () => undefined

/** The one realtime connection to the back end: it authenticates, proves itself alive and comes back. */
export class GatewayClient {
  private ws: GatewaySocket | null = null
  private attempt: ConnectAttempt | null = null
  private _state: GatewayState = 'disconnected'
  private _deviceId = ''
  private _reconnectAttempt = 0
  private reconnectTimer: ReturnType<typeof setTimeout> | undefined
  /**
   * Null before the first `connect` and after the session has ended, and then nothing reconnects
   * by itself.
   */
  private lastConnectArgs: ConnectArgs | null = null
  private connectPromise: Promise<void> | null = null
  /**
   * Goes up with each attempt and each `disconnect`, so that a version wait can tell that it was
   * overtaken.
   */
  private connectGeneration = 0
  private manualDisconnect = false
  /**
   * Why the client itself closed the socket, kept until the close event reaches `drop`.
   */
  private heldInterrupt: SignalInterrupt | null = null
  private rejectVersionWait: (error: Error) => void = ignore

  private readonly typeListeners = new Map<string, Listeners<[GatewayFrame]>>()
  private readonly stateListeners = new Listeners<[GatewayState]>()
  private readonly binaryListeners = new Listeners<[ArrayBuffer]>()
  private readonly heartbeat = new Heartbeat({
    ping: () => this.sendJsonFrame({ type: 'ping' }),
    closeStaleSocket: () => this.closeStaleSocket(),
  })
  private readonly signals = new PendingSignals(this)

  constructor(private readonly transport: GatewayTransport) {}

  get state(): GatewayState {
    return this._state
  }

  /** The device id given to the last socket. */
  get deviceId(): string {
    return this._deviceId
  }

  /** How many attempts in a row have failed. */
  get reconnectAttempt(): number {
    return this._reconnectAttempt
  }

  /** Resolves at the server's welcome. A rejection doesn't end the attempts in the background. */
  connect(url: string, accessToken: string, deviceId: string): Promise<void> {
    const args = { url, accessToken, deviceId }
    // While reconnecting, neither shortcut applies: the call starts at once and cuts the pause
    // short.
    if (sameArgs(args, this.lastConnectArgs)) {
      if (this._state === 'connected' && this.ws) return Promise.resolve()
      if (this._state === 'connecting' && this.connectPromise) return this.connectPromise
    }
    this.manualDisconnect = false
    this.lastConnectArgs = args
    const promise = this.startAfresh(args)
    const forget = () => {
      // By now a later call may have stored its own promise, which must stay.
      if (this.connectPromise === promise) this.connectPromise = null
    }
    this.connectPromise = promise
    // Both outcomes are handled, so this side branch raises no unhandled rejection; the caller
    // still gets one from `promise`.
    promise.then(forget, forget)
    return promise
  }

  /** The app came to the front, or a signal needs the connection. */
  wake(): void {
    if (this.manualDisconnect || !this.lastConnectArgs) return
    if (this._state === 'connected') return this.heartbeat.sendHeartbeatProbe()
    if (this._state === 'connecting' || this.reconnectTimer !== undefined) return
    this.startAfresh(this.lastConnectArgs).catch(ignore)
  }

  /** The line is back, or the user asks to try again: then nobody sits out the pause between two attempts. */
  hurry(): void {
    if (this.reconnectTimer === undefined || !this.lastConnectArgs) return this.wake()
    // The count starts again too: after a failure here the next pause is one second, not the
    // longer one it had reached.
    this.startAfresh(this.lastConnectArgs).catch(ignore)
  }

  /** Stays away until the next `connect`. */
  disconnect(): void {
    this.manualDisconnect = true
    this.connectGeneration += 1
    // Ends a version wait now instead of letting it run out its 400 ms.
    this.rejectVersionWait(new Error('WebSocket disconnected'))
    this.heldInterrupt = null
    this.cancelReconnect()
    this.signals.cancelResubmit()
    this.abandonSocket('WebSocket disconnected')
    this.connectPromise = null
    this.signals.rejectAllPending(new Error('ws_disconnected'))
    this.setState('disconnected')
  }

  /** The type "*" hears every frame, after the listeners of its own type. */
  on(type: string, handler: (frame: GatewayFrame) => void): () => void {
    const listeners = this.typeListeners.get(type) ?? new Listeners()
    this.typeListeners.set(type, listeners)
    return listeners.add(handler)
  }

  onStateChange(handler: (state: GatewayState) => void): () => void {
    return this.stateListeners.add(handler)
  }

  onBinary(handler: (bytes: ArrayBuffer) => void): () => void {
    return this.binaryListeners.add(handler)
  }

  sendJsonFrame(frame: GatewayFrame): boolean {
    return this.send(() => JSON.stringify(frame))
  }

  sendBinaryFrame(bytes: Uint8Array<ArrayBuffer>): boolean {
    return this.send(() => bytes)
  }

  requestEdgeResume(): boolean {
    return this.sendJsonFrame({ type: 'edge.resume' })
  }

  submitSignal(envelope: SignalEnvelope, options?: SignalSubmitOptions): Promise<SignalAck> {
    return this.signals.submitSignal(envelope, options)
  }

  finishPendingSignal(clientEventId: string, result: SignalAck): void {
    this.signals.finishPendingSignal(clientEventId, result)
  }

  resendHeldSignal(clientEventId: string): boolean {
    const isHeld = this.signals.resendHeldSignal(clientEventId)
    // Without this the signal could sit out a pause of up to 30 seconds.
    if (isHeld && this._state === 'reconnecting') this.hurry()
    return isHeld
  }

  private startAfresh(args: ConnectArgs): Promise<void> {
    this._reconnectAttempt = 0
    this.cancelReconnect()
    return this.doConnect(args)
  }

  private doConnect(args: ConnectArgs): Promise<void> {
    const generation = ++this.connectGeneration
    const version = knownNativeAppVersion().trim()
    // A lookup that has ended without a version isn't waited for; the frame then carries an empty
    // one.
    if (version || isNativeAppVersionLookupSettled()) return this.openSocket(args, version)
    this.announceAttempt()
    return this.waitForVersion(generation).then((found) => this.openSocket(args, found))
  }

  private async waitForVersion(generation: number): Promise<string> {
    const version = await new Promise<string>((resolve, reject) => {
      this.rejectVersionWait = reject
      waitForNativeAppVersion(VERSION_WAIT_MS).then(resolve, reject)
    })
    // If `connect` ran as generation 4 and then again as 5, the wait of 4 ends here without
    // opening a socket.
    if (generation === this.connectGeneration) return version.trim()
    throw new Error(this.manualDisconnect ? 'WebSocket disconnected' : 'WebSocket connection replaced')
  }

  private openSocket(args: ConnectArgs, nativeAppVersion: string): Promise<void> {
    this.cancelReconnect()
    // The former attempt is marked as dropped first, so its end can't schedule a retry beside this
    // one.
    this.abandonSocket('WebSocket connection replaced')
    this._deviceId = args.deviceId
    this.announceAttempt()
    const attempt = new ConnectAttempt(() => this.giveUpSocket(attempt, 'WebSocket connection timeout'))
    this.attempt = attempt
    try {
      this.bindSocket(this.transport.create(args.url), attempt, {
        type: 'connect',
        accessToken: args.accessToken,
        deviceId: args.deviceId,
        protocolVersion: 1,
        nativeAppVersion,
      })
    } catch {
      // A transport that throws counts as a lost socket: the promise rejects and a retry is
      // scheduled.
      this.drop(attempt, 'WebSocket connection failed')
    }
    return attempt.promise
  }

  /** Events of a socket that is no longer the current one mean nothing. */
  private bindSocket(ws: GatewaySocket, attempt: ConnectAttempt, connectFrame: GatewayFrame): void {
    this.ws = ws
    const whileCurrent =
      <Event>(handle: (event: Event) => void) =>
      (event: Event) => {
        if (this.ws === ws) handle(event)
      }
    // Goes straight to the socket, since `send` refuses everything before the state is
    // `connected`.
    ws.onopen = whileCurrent(() => ws.send(JSON.stringify(connectFrame)))
    ws.onerror = whileCurrent(() => this.giveUpSocket(attempt, 'WebSocket connection failed'))
    ws.onclose = whileCurrent(() => {
      // Cleared before the drop, while the state may still be `connected`, so that nothing can be
      // sent on the closed socket.
      this.ws = null
      this.drop(attempt, 'WebSocket connection closed')
    })
    // Reading a Blob takes time, so its bytes are checked again on arrival and are lost if the
    // socket was replaced meanwhile.
    const emitBytes = whileCurrent((bytes: ArrayBuffer) => this.binaryListeners.emit(bytes))
    ws.onmessage = whileCurrent(({ data }: { data: unknown }) => {
      if (typeof data === 'string') this.receive(readFrame(data), attempt)
      else if (data instanceof Blob) void data.arrayBuffer().then(emitBytes)
      else emitBytes(data as ArrayBuffer)
    })
  }

  private receive(frame: GatewayFrame | null, attempt: ConnectAttempt): void {
    if (!frame) return
    // The order decides who gets a frame: an error without an id concerns the connection, one with
    // an id is offered to the signals, and listeners see only what nobody took.
    if (frame.type === 'connect.ok') this.welcome(attempt)
    else if (frame.type === 'pong') this.heartbeat.pong()
    else if (frame.type === 'error' && !frame.id) this.refuse(frame, attempt)
    else if (!this.signals.takeAnswer(frame)) {
      this.typeListeners.get(frame.type)?.emit(frame)
      this.typeListeners.get('*')?.emit(frame)
    }
  }

  private welcome(attempt: ConnectAttempt): void {
    this._reconnectAttempt = 0
    // Comes before the heartbeat and the resubmission, whose frames `send` would refuse in any
    // other state.
    this.setState('connected')
    this.heartbeat.start()
    this.signals.schedulePendingSignalResubmit()
    attempt.settle()
  }

  /** A session that has ended is never tried again; what else the server refuses may pass. */
  private refuse(frame: GatewayFrame, attempt: ConnectAttempt): void {
    const error = refusalError(frame)
    this.heartbeat.stop()
    this.cancelReconnect()
    if (error.code === 'session_invalid') {
      // Without arguments `scheduleReconnect` below stays at `disconnected` instead of starting a
      // timer.
      this.lastConnectArgs = null
      this.signals.cancelResubmit()
      this.signals.rejectAllPending(error)
    }
    // The socket's close event no longer counts after this, so the refusal schedules one retry and
    // not two.
    this.forgetSocket()
    this.setState('disconnected')
    this.scheduleReconnect()
    // A listener that disconnects has the last word.
    this.typeListeners.get('connect.rejected')?.emit(frame)
    attempt.settle(error)
  }

  private giveUpSocket(attempt: ConnectAttempt, message: string): void {
    closeQuietly(this.ws)
    this.drop(attempt, message)
  }

  private closeStaleSocket(): void {
    // Only notes the reason and closes; the close event then brings it to `drop`, which hands it
    // to the signals in place of `socket_close`.
    this.heldInterrupt ??= 'heartbeat_timeout'
    closeQuietly(this.ws)
  }

  /** A socket may report its end twice (an error, then the close); only the first counts. */
  private drop(attempt: ConnectAttempt, message: string): void {
    this.heartbeat.stop()
    if (attempt.dropped) return
    attempt.dropped = true
    this.signals.handleRecoverableDisconnect(this.heldInterrupt ?? 'socket_close')
    this.heldInterrupt = null
    this.scheduleReconnect()
    attempt.settle(new Error(message))
  }

  private scheduleReconnect(): void {
    const args = this.lastConnectArgs
    if (!args) return this.setState('disconnected')
    this.cancelReconnect()
    this._reconnectAttempt += 1
    // Failures 1 to 5 wait 1, 2, 4, 8 and 16 seconds; the sixth would wait 32 and gets 30.
    const delay = Math.min(1000 * 2 ** (this._reconnectAttempt - 1), LONGEST_RECONNECT_DELAY_MS)
    this.reconnectTimer = setTimeout(() => {
      // A timer id left here would make `wake` take the running attempt for a pause.
      this.reconnectTimer = undefined
      this.doConnect(args).catch(ignore)
    }, delay)
    this.setState('reconnecting')
  }

  private cancelReconnect(): void {
    clearTimeout(this.reconnectTimer)
    this.reconnectTimer = undefined
  }

  /** Ends the socket and its attempt without a drop: nothing reconnects, no signal is given up. */
  private abandonSocket(message: string): void {
    this.heartbeat.stop()
    if (this.attempt) this.attempt.dropped = true
    this.attempt?.settle(new Error(message))
    this.forgetSocket()
  }

  private forgetSocket(): void {
    const former = this.ws
    // Cleared before closing, so that even an event fired during `close` is ignored.
    this.ws = null
    closeQuietly(former)
  }

  /**
   * The frame is built inside the `try`, so one that can't be turned into JSON gives false, just
   * as a socket that throws does. False means not sent; nothing is queued here.
   */
  private send(data: () => string | Uint8Array<ArrayBuffer>): boolean {
    if (!this.ws || this._state !== 'connected') return false
    try {
      this.ws.send(data())
      return true
    } catch {
      return false
    }
  }

  private announceAttempt(): void {
    // The count stays above zero until a welcome or a fresh start, so retries show as
    // `reconnecting`.
    this.setState(this._reconnectAttempt > 0 ? 'reconnecting' : 'connecting')
  }

  private setState(state: GatewayState): void {
    if (state === this._state) return
    this._state = state
    this.stateListeners.emit(state)
  }
}

function sameArgs(args: ConnectArgs, last: ConnectArgs | null): boolean {
  return args.url === last?.url && args.accessToken === last.accessToken && args.deviceId === last.deviceId
}

function closeQuietly(ws: GatewaySocket | null): void {
  try {
    ws?.close()
  } catch {
    // It is gone either way.
  }
}
