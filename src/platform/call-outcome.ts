/**
 * What became of a call that failed. `refused`: the server said no, and nothing happened. `unanswered`: nobody
 * knows; it may have happened, and whoever asks again sends the same id.
 */
export type CallOutcome = 'refused' | 'unanswered'

export const UNANSWERED_TEXTS = {
  offline: '网络错误，请重试',
  late: '处理时间过长，请重试',
}

/** The server gave no answer: the line was down, or it took longer than the call allows. */
export class UnansweredError extends Error {
  override readonly name = 'UnansweredError'
  readonly outcome = 'unanswered'

  constructor(
    readonly reason: keyof typeof UNANSWERED_TEXTS,
    cause?: unknown,
  ) {
    super(UNANSWERED_TEXTS[reason], { cause })
  }
}

/** A server in trouble (5xx) or one that grew tired of waiting (408) hasn't said no. */
export function outcomeOfStatus(status: unknown): CallOutcome {
  const isRefusal = typeof status === 'number' && status >= 400 && status < 500 && status !== 408
  return isRefusal ? 'refused' : 'unanswered'
}

/** Whatever doesn't tell counts as unanswered: asking again under one id is harmless, paying twice isn't. */
export function callOutcome(error: unknown): CallOutcome {
  const { outcome, status } = Object(error) as { outcome?: unknown; status?: unknown }
  return outcome === 'refused' || outcome === 'unanswered' ? outcome : outcomeOfStatus(status)
}
