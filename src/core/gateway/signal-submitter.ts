/*
 * Wraps a user action in an envelope with the current identity and sends it over the gateway, with
 * HTTP as a second way after a delay. `submit` first settles the event id, then builds the
 * envelope, then asks the fallback whether this signal may use HTTP at all. Identity and providers
 * are read when the envelope is built, so a later change affects later signals and not one already
 * under way. Both ways send the same envelope and therefore the same `clientEventId`.
 */
import { toClientSurfaceHeader } from '@/platform/api-origin'
import { newClientId } from '@/platform/client-ids'
import { createSendIds } from '@/platform/send-ids'
import type { GatewayClient, GatewayFrame } from './gateway-client'
import type { SignalAck, SignalEnvelope, SignalSubmitOptions } from './signal-types'

export interface SignalHttpFallback {
  /** Null when this signal may only go over the gateway. */
  delayMsFor(envelope: SignalEnvelope): number | null
  post(envelope: SignalEnvelope): Promise<SignalAck>
}

type TextProvider = () => string | null | undefined

/** Every signal of every mini-app passes here and gets the identity under which it is sent. */
export class SignalSubmitter {
  private _userId: string
  private _deviceId: string
  private _clientSurface: 'native' | 'web' = 'web'
  private actingProvider?: TextProvider
  private virtualAccountProvider?: TextProvider
  private runtimeTimezoneProvider?: TextProvider
  private httpFallback?: SignalHttpFallback
  private readonly ids = createSendIds()

  constructor(
    private readonly wsClient: Pick<
      GatewayClient,
      'on' | 'submitSignal' | 'finishPendingSignal' | 'resendHeldSignal'
    >,
    userId: string,
    deviceId: string,
  ) {
    this._userId = userId
    this._deviceId = deviceId
  }

  get userId(): string {
    return this._userId
  }

  get deviceId(): string {
    return this._deviceId
  }

  setIdentity(userId: string, deviceId: string): void {
    this._userId = userId
    this._deviceId = deviceId
  }

  /**
   * The device id stays, since only the user is gone.
   */
  clearIdentity(): void {
    this._userId = ''
  }

  setClientSurface(surface: 'native' | 'web'): void {
    this._clientSurface = surface
  }

  setActingCharacterIdProvider(provider: TextProvider): void {
    this.actingProvider = provider
  }

  setVirtualAccountIdProvider(provider: TextProvider): void {
    this.virtualAccountProvider = provider
  }

  setRuntimeTimezoneProvider(provider: TextProvider): void {
    this.runtimeTimezoneProvider = provider
  }

  setHttpFallback(fallback: SignalHttpFallback): void {
    this.httpFallback = fallback
  }

  buildEnvelope(
    appId: string,
    kind: string,
    payload: object,
    clientEventId: string = newClientId(),
  ): SignalEnvelope {
    const timeZone = this.runtimeTimezoneProvider?.()?.trim()
    const actingCharacterId = this.actingProvider?.()
    const virtualAccountId = this.virtualAccountProvider?.()?.trim()
    // Spreading an empty or missing value adds nothing, so an unknown field is absent instead of
    // empty: a time zone of " " trims to "" and leaves no `runtimeContext`.
    return {
      clientEventId,
      userId: this._userId,
      deviceId: this._deviceId,
      appId,
      kind,
      payload,
      emittedAt: new Date().toISOString(),
      clientSurface: toClientSurfaceHeader(this._clientSurface),
      ...(timeZone && { runtimeContext: { timeZone } }),
      ...(actingCharacterId && { actingCharacterId }),
      ...(virtualAccountId && { virtualAccountId }),
    }
  }

  submit(
    appId: string,
    kind: string,
    payload: object,
    clientEventId?: string,
    options: SignalSubmitOptions = {},
  ): Promise<SignalAck> {
    if (options.once && !clientEventId) {
      // All that makes two signals the same. Another user, character, account or payload gives
      // other content and so another id, even for the same kind.
      const content = [
        this._userId,
        this.actingProvider?.(),
        this.virtualAccountProvider?.(),
        appId,
        kind,
        payload,
        options.once,
      ]
      // The inner call brings an id, so it skips this branch and goes on to send.
      return this.ids.send(content, (id) => this.submit(appId, kind, payload, id, options))
    }
    const envelope = this.buildEnvelope(appId, kind, payload, clientEventId)
    const delayMs = this.httpFallback?.delayMsFor(envelope) ?? null
    // The comparison is with null because a delay of 0 is still a valid fallback, one that posts
    // without waiting.
    if (!this.httpFallback || delayMs === null) return this.wsClient.submitSignal(envelope, options)
    return this.submitWithHttpFallback(envelope, options, this.httpFallback, delayMs)
  }

  on(type: string, handler: (frame: GatewayFrame) => void): () => void {
    return this.wsClient.on(type, handler)
  }

  resendHeldSignal(clientEventId: string): boolean {
    return this.wsClient.resendHeldSignal(clientEventId)
  }

  /** The first success wins; only when both ways failed does the caller get an error, the gateway's. */
  private async submitWithHttpFallback(
    envelope: SignalEnvelope,
    options: SignalSubmitOptions,
    fallback: SignalHttpFallback,
    delayMs: number,
  ): Promise<SignalAck> {
    // The gateway starts first and keeps running while HTTP is tried; its promise is needed again
    // below for its error.
    const gateway = this.wsClient.submitSignal(envelope, options)
    let timer: ReturnType<typeof setTimeout> | undefined
    let settled = false
    const http = new Promise<SignalAck>((resolve, reject) => {
      timer = setTimeout(() => fallback.post(envelope).then(resolve, reject), delayMs)
    }).then((result) => {
      // Everyone else who waits for the same signal has their answer too.
      if (!settled) this.wsClient.finishPendingSignal(envelope.clientEventId, result)
      return result
    })
    try {
      // A gateway error alone does not end the wait: with a delay of 3000 ms, a failure at 0 ms
      // still leaves HTTP its turn.
      return await Promise.any([gateway, http])
    } catch {
      // Here both have failed. `Promise.any` throws an `AggregateError`, so awaiting the gateway
      // again rethrows its own error for the caller.
      return await gateway
    } finally {
      settled = true
      // If the gateway answered within the delay, this keeps the post from being made.
      clearTimeout(timer)
    }
  }
}
