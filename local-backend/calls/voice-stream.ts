/*
 * Runs the two-way sound of a call. Incoming audio goes through `pcm` to the detector, and a
 * finished turn is announced with `awaiting_reply`; the answer comes back as an `npc_reply`
 * control, which `say` turns into sound and sends in pieces. `speaking` holds the one line being
 * played and decides how closely the detector listens. It stays set until the phone reports the
 * end, the user interrupts, another line replaces it or its timer runs out.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { text } from '../http'
import type { ServedStream, StreamReceiver } from '../streams'
import { callOf, namedCall } from './records'
import { SpeechDetector } from './speech-detector'
import { wordsForLength } from './unheard-words'
import { speakLine } from './voice'

const SAMPLE_RATE = 16_000
const PIECE = SAMPLE_RATE / 2
/** A phone that never says that it has finished. */
const PATIENCE_MS = 4000

type Message = Record<string, unknown>

/** The sound of one call: hears the user, says when they have finished, and speaks for the character. */
export function serveVoice(backend: Backend, stream: ServedStream): StreamReceiver {
  const { voiceCallId } = namedCall(backend, stream.userId, stream.metadata.voiceCallId)
  // A missing, zero or unreadable rate becomes 16,000; others are held between 8,000 and 48,000.
  // Detector, voice and acknowledgements all share the result.
  const sampleRate = Math.min(48_000, Math.max(8000, Number(stream.metadata.sampleRate) || SAMPLE_RATE))
  const detector = new SpeechDetector(sampleRate)
  const tell = (type: string, message: Message = {}) => stream.sendControl({ type, ...message })

  let isListening = true
  /** The phone writes down what it hears; otherwise only its length is known. */
  let phoneWrites = false
  let turns = 0
  let unacknowledged = 0
  let speaking: { generationId: string; turnId: string; timer: NodeJS.Timeout } | null = null

  // The ids made here are expected back with the reply, so that later messages about its playback
  // can be matched to this turn.
  function finishTurn(said: string): void {
    turns += 1
    const turn = { turnId: randomUUID() }
    const generationId = `reactive:${turn.turnId}`
    tell('final_transcript', { ...turn, generationId, text: said })
    tell('state', { state: 'thinking', generationId })
    tell('awaiting_reply', { ...turn, generationId, userText: said })
  }

  /** The phone is told apart: it still plays what it has. */
  function endSpeech(reason: string): void {
    if (!speaking) return
    const { generationId, turnId, timer } = speaking
    clearTimeout(timer)
    // Cleared along with the timer, so a late report about the same line finds nothing to end a
    // second time.
    speaking = null
    tell('playback_end', { turnId, generationId, reason })
    tell('state', { state: 'listening', generationId })
  }

  function say({ text: line, turnId, utteranceId, generationId, ...voice }: Message): void {
    endSpeech('superseded')
    const speech = { turnId: text(turnId) || text(utteranceId), generationId: text(generationId) }
    const words = text(line)
    const sound = speakLine(text(voice.ttsVoiceId), words, sampleRate, {
      speed: Number(voice.ttsSpeed) || 1,
      volume: Number(voice.ttsVolume ?? 1),
    })
    tell('state', { state: 'speaking', generationId: speech.generationId })
    tell('npc_text', { ...speech, text: words })
    tell('tts_start', speech)
    // `slice` copies, so each buffer holds just its own piece; a `subarray` would share the buffer
    // of the whole line.
    for (let at = 0; at < sound.length; at += PIECE) {
      stream.sendPcm(new Uint8Array(sound.slice(at, at + PIECE).buffer))
    }
    tell('tts_end', speech)
    const lasts = (sound.length / sampleRate) * 1000
    // All pieces are sent at once, well before they have been played. The timer therefore allows
    // the line's full length plus the patience: a line of 2 seconds is given up after 6.
    speaking = { ...speech, timer: setTimeout(() => endSpeech('completed'), lasts + PATIENCE_MS) }
  }

  function hear(samples: Int16Array): void {
    const change = detector.hear(samples, speaking !== null)
    if (change === 'started') {
      if (speaking) {
        const { generationId } = speaking
        tell('playback_stop', { generationId, reason: 'speaking_barge_final', state: 'speaking' })
        endSpeech('interrupted')
      }
      tell('partial_transcript', { text: '…' })
    } else if (change === 'ended') {
      // Read before the reset, which sets it to zero. The length includes the closing silence: one
      // second of sound and 800 ms of quiet give 1800, which picks from the middle group of
      // phrases.
      const { spokenMs } = detector
      detector.reset()
      if (!phoneWrites) finishTurn(wordsForLength(spokenMs, turns))
    }
  }

  // Starting afresh both ways keeps half-heard speech from before a pause from joining what comes
  // after it.
  const listen = (on: boolean) => {
    isListening = on
    detector.reset()
  }
  const controls: Record<string, (message: Message) => void> = {
    npc_reply: say,
    npc_speak: say,
    npc_speak_cancel: ({ generationId }) => {
      if (speaking?.generationId === text(generationId)) endSpeech('cancelled')
    },
    // Also before a word was said: then nothing is thought about any longer.
    interrupt: () => (speaking ? endSpeech('interrupted') : tell('state', { state: 'listening' })),
    asr_suspend: () => listen(false),
    asr_resume: () => listen(true),
    asr_listen_stop: () => listen(false),
    asr_listen_start: () => listen(true),
    phone_writes: ({ active }) => (phoneWrites = active === true),
    phone_heard: ({ text: said, isFinal }) => {
      if (!isListening || !text(said)) return
      if (isFinal === false) tell('partial_transcript', { text: text(said) })
      else finishTurn(text(said))
    },
    phone_played: ({ generationId, outcome }) => {
      if (speaking?.generationId === text(generationId)) endSpeech(text(outcome))
    },
    end: () => stream.close('hang_up'),
  }

  return {
    opened() {
      tell('session_ready', { sessionId: voiceCallId })
      tell('state', { state: 'listening' })
    },
    control(message) {
      const type = text(message.type)
      controls[type]?.(message)
      if (type.startsWith('asr_')) tell(`${type}_ack`)
    },
    pcm(audio) {
      // Two bytes make a sample, so this is true for the first piece and then after about each
      // second of audio. The call's sign of life is renewed at the same pace.
      if (unacknowledged === 0 || unacknowledged >= sampleRate * 2) {
        tell('pcm_uplink_ack', { bytes: unacknowledged + audio.length })
        unacknowledged = 0
        // Whoever is heard is there.
        const call = callOf(backend, stream.userId)
        if (call?.voiceCallId !== voiceCallId) return stream.close('call_ended')
        call.heardAt = Date.now()
      }
      unacknowledged += audio.length
      // The copy starts at offset 0, as a 16-bit view needs an even offset; the shift drops an odd
      // last byte.
      if (isListening) hear(new Int16Array(audio.slice().buffer, 0, audio.length >> 1))
    },
    closed: () => clearTimeout(speaking?.timer),
  }
}
