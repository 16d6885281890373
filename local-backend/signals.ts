import type { Backend, SignalHandler } from './context'
import { ApiFailure, isRecord, text } from './http'
import type { Once } from './once'

/** Runs each signal once: a repeated client event id gets the first answer again and has no effect. */
export class Signals {
  constructor(
    private readonly backend: Backend,
    private readonly handlers: Map<string, SignalHandler>,
    private readonly once: Once,
  ) {}

  /** The fields of the ack, the same whichever way the signal came. */
  async submit(userId: string, envelope: unknown): Promise<Record<string, unknown>> {
    try {
      const ack = await this.submitOnce(userId, envelope)
      // The app forgets a signal with its answer, so the answer must not know more than the file.
      await this.backend.state.written()
      return ack
    } catch (error) {
      if (!(error instanceof ApiFailure)) throw error
      const { status, code, message, extra } = error
      throw new ApiFailure(status, code, message, { ...extra, type: 'error', code })
    }
  }

  private async submitOnce(userId: string, envelope: unknown): Promise<Record<string, unknown>> {
    if (!isRecord(envelope)) throw new ApiFailure(400, 'invalid_envelope')
    if (envelope.userId !== userId) throw new ApiFailure(403, 'forbidden_user')
    const clientEventId = text(envelope.clientEventId)
    if (!clientEventId) throw new ApiFailure(400, 'client_event_id_required')

    const work = () => this.run(userId, clientEventId, envelope)
    const { answer, isRepeat } = await this.once.run(`${userId}:${clientEventId}`, work)
    return isRepeat ? { ...answer, deduped: true } : answer
  }

  private async run(userId: string, clientEventId: string, envelope: Record<string, unknown>) {
    const handler = this.handlers.get(text(envelope.kind))
    if (!handler) throw new ApiFailure(400, 'unknown_signal_kind', `No handler for "${text(envelope.kind)}"`)
    const payload = isRecord(envelope.payload) ? envelope.payload : {}
    return {
      ok: true,
      clientEventId,
      factId: clientEventId,
      ...(await handler({ userId, clientEventId, envelope, payload })),
    }
  }
}
