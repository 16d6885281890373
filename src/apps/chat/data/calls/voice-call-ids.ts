import { fnv1a32 } from '../rules/fnv1a32'

/** Whose turn it is when the character speaks: an answer, or words of their own accord. */
export type DeliveryMode = 'reactive' | 'proactive'

interface Speech {
  deliveryMode: DeliveryMode
  sessionTurnId?: string
  utteranceId?: string
}

const EVENT_SEEDS = [2_166_136_261, 2_654_435_769, 2_246_822_507, 3_266_489_909]

/** Names one piece of the character's speech. */
export function voiceCallGenerationId({ deliveryMode, sessionTurnId, utteranceId }: Speech): string {
  if (deliveryMode === 'reactive') {
    const turnId = sessionTurnId?.trim()
    if (!turnId) throw codeError('turn_id_required', 'sessionTurnId required for reactive')
    return `reactive:${turnId}`
  }
  const id = utteranceId?.trim()
  if (!id) throw codeError('utterance_id_required', 'utteranceId required for proactive')
  return `proactive:${id}`
}

/** The same, refusing a given id that says something else. */
export function resolveVoiceCallGenerationId(explicitId: string | null | undefined, speech: Speech): string {
  const identity = voiceCallGenerationId(speech)
  const given = explicitId?.trim()
  if (!given || given === identity) return identity
  throw codeError('generation_mismatch', 'generationId does not match command identity')
}

/** The client event id of one step of a call: a step that is sent again is known to be the same. */
export function voiceCallEventId(kind: string, callId: string, extra = ''): string {
  const voiceCallId = callId.trim()
  if (!voiceCallId) throw codeError('voice_call_id_required', 'voice_call_id_required')
  const key = `voice-v2:${kind}:${voiceCallId}:${extra.trim()}`
  const digits = EVENT_SEEDS.map((seed) => fnv1a32(key, seed).toString(16).padStart(8, '0')).join('')
  const [a, b, c, d, e] = [[0, 8], [8, 12], [13, 16], [17, 20], [20]].map((span) => digits.slice(...span))
  return `${a}-${b}-5${c}-a${d}-${e}`
}

function codeError(code: string, message: string): Error & { code: string } {
  return Object.assign(new Error(message), { code })
}
