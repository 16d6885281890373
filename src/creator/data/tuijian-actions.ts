import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { SignalAck } from '@/core/gateway/signal-types'

/** What is wished for: a sentence with pictures, or somebody like one of the templates. */
export type WishPayload =
  | { mode: 'sentence'; wishText: string; imageObjectKeys: string[] }
  | { mode: 'template'; sourceTemplateId: string }

/** What the server writes for whoever makes a character. The same id again asks for the same thing. */
export class TuijianActions {
  constructor(private readonly signal: Pick<SignalSubmitter, 'submit'>) {}

  createAiCharacterDraft(answers: Record<string, unknown>, clientEventId: string): Promise<SignalAck> {
    return this.ask('ai_character_draft_request', { answers }, clientEventId)
  }

  createWishCharacterDraft(wish: WishPayload, clientEventId: string): Promise<SignalAck> {
    return this.ask('wish_character_draft_request', wish, clientEventId)
  }

  createWriterDetailCompletion(snapshot: object, clientEventId?: string): Promise<SignalAck> {
    return this.ask('writer_detail_completion_request', snapshot, clientEventId)
  }

  private ask(kind: string, payload: object, clientEventId?: string): Promise<SignalAck> {
    const options = { mode: 'resilient', once: true } as const
    return this.signal.submit('tuijian', `tuijian.${kind}`, payload, clientEventId, options)
  }
}
