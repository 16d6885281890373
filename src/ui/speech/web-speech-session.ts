/*
 * Listens to one utterance with the browser's SpeechRecognition. start() hangs the handlers on a
 * new recogniser and keeps a promise of the result; the recogniser's events settle it, and
 * finish() and abort() only ask for the end and return that promise. Without a recogniser in the
 * browser, a fixed session takes its place that refuses to start and names the reason.
 */
import {
  cancelledSpeech,
  DEFAULT_SPEECH_LANGUAGE,
  type SpeechInputResult,
  type SpeechInputSession,
} from './speech-types'

interface WebSpeechRecognition {
  lang: string
  interimResults: boolean
  continuous: boolean
  onresult: ((event: Pick<SpeechRecognitionEvent, 'results'>) => void) | null
  onerror: ((event: { error?: string; message?: string }) => void) | null
  onend: (() => void) | null
  start(): void
  stop(): void
  abort(): void
}

type WebSpeechRecognitionConstructor = new () => WebSpeechRecognition

/** Silence and a microphone that is taken are no failure: nothing was said. */
const SILENT_ERRORS = ['no-speech', 'audio-capture']

export function getWebSpeechRecognition(): WebSpeechRecognitionConstructor | null {
  // The standard name goes before the prefixed one. Reflect.get gives undefined for a missing
  // global, where a bare name would throw.
  const found: unknown =
    Reflect.get(globalThis, 'SpeechRecognition') ?? Reflect.get(globalThis, 'webkitSpeechRecognition')
  return typeof found === 'function' ? (found as WebSpeechRecognitionConstructor) : null
}

export function isWebSpeechAvailable(): boolean {
  return getWebSpeechRecognition() !== null
}

export function createWebSpeechSession(language = DEFAULT_SPEECH_LANGUAGE): SpeechInputSession {
  const Recognition = getWebSpeechRecognition()
  return Recognition ? new WebSpeechSession(Recognition, language) : unsupportedSession
}

/**
 * Holds no state, so one object serves every caller.
 */
const unsupportedSession: SpeechInputSession = {
  start: async () => {
    throw new Error('speech_recognition_unsupported')
  },
  finish: async () => ({
    transcript: '',
    errorCode: 'unsupported',
    errorMessage: '当前浏览器不支持语音输入',
  }),
  abort: async () => cancelledSpeech(),
}

class WebSpeechSession implements SpeechInputSession {
  private recognition: WebSpeechRecognition | null = null
  private aborted = false
  private result: Promise<SpeechInputResult> = Promise.resolve({ transcript: '' })

  constructor(
    private readonly Recognition: WebSpeechRecognitionConstructor,
    private readonly language: string,
  ) {}

  async start(): Promise<void> {
    this.aborted = false
    // If the constructor or start() throws below, finish() then has an empty transcript to give
    // instead of an older result.
    this.result = Promise.resolve({ transcript: '' })
    const recognition = new this.Recognition()
    // Interim results bring words while the user still speaks; continuous keeps a pause from
    // ending the utterance.
    Object.assign(recognition, { lang: this.language, interimResults: true, continuous: true })
    // The handlers must be in place before start(), so that no event is missed. The promise is
    // stored only once start() has succeeded; otherwise finish() could wait for an end that never
    // comes.
    const result = this.listenTo(recognition)
    recognition.start()
    this.recognition = recognition
    this.result = result
  }

  async finish(): Promise<SpeechInputResult> {
    try {
      this.recognition?.stop()
    } catch {
      // It has stopped by itself; its end is still to be heard.
    }
    return this.result
  }

  async abort(): Promise<SpeechInputResult> {
    // Set before the recogniser is told, since its error may arrive during the call and settle()
    // reads this flag.
    this.aborted = true
    const { recognition } = this
    // With no recogniser running, no event would come to settle anything.
    if (!recognition) return cancelledSpeech()
    try {
      recognition.abort()
    } catch {
      recognition.stop()
    }
    return this.result
  }

  /** Whatever ends the listening first decides the result. */
  private listenTo(recognition: WebSpeechRecognition): Promise<SpeechInputResult> {
    let transcript = ''
    return new Promise((resolve) => {
      const settle = (failure: Partial<SpeechInputResult> = {}) => {
        // A recogniser that ends late must not clear the one of a newer start.
        if (this.recognition === recognition) this.recognition = null
        // A promise resolves once, so the onend that follows an onerror changes nothing. Words
        // heard before a failure stay in the result beside its error code.
        resolve(this.aborted ? cancelledSpeech() : { transcript: transcript.trim(), ...failure })
      }
      recognition.onresult = ({ results }) => {
        // An event repeats what earlier ones said, often in other words.
        transcript = Array.from(results, (each) => each[0]?.transcript ?? '').join('')
      }
      recognition.onerror = ({ error, message }) => {
        // An event without a code still counts as a failure, under 'unknown'.
        const errorCode = error || 'unknown'
        if (SILENT_ERRORS.includes(errorCode)) settle()
        else settle({ errorCode, errorMessage: message || errorCode })
      }
      recognition.onend = () => settle()
    })
  }
}
