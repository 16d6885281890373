/*
 * Decides who listens to an utterance: the phone's speech plugin where there is one, otherwise the
 * browser's recogniser. Preparing concerns the plugin alone, and its state is shared by the whole
 * module, not kept per session.
 */
import { isNativeSpeechPluginAvailable, nativeSpeech } from './native-speech-plugin'
import { NativeSpeechSession, type SpeechInputOptions } from './native-speech-session'
import { DEFAULT_SPEECH_LANGUAGE, type SpeechInputSession } from './speech-types'
import { createWebSpeechSession, isWebSpeechAvailable } from './web-speech-session'

export function isSpeechInputAvailable(): boolean {
  return isNativeSpeechPluginAvailable() || isWebSpeechAvailable()
}

/** For one utterance; the next one needs another. */
export function createSpeechInputSession(
  language = DEFAULT_SPEECH_LANGUAGE,
  options: SpeechInputOptions = {},
): SpeechInputSession {
  // The options go to the phone's session only; in a browser onLevel is not called.
  return isNativeSpeechPluginAvailable()
    ? new NativeSpeechSession(language, options)
    : createWebSpeechSession(language)
}

let preparedLanguage = ''
let preparing = false

/** Loads the phone's recogniser ahead of the first word. */
export async function prepareSpeechInput(language = DEFAULT_SPEECH_LANGUAGE): Promise<void> {
  // A call during a running preparation returns at once, without waiting for it.
  if (!isNativeSpeechPluginAvailable() || preparing || preparedLanguage === language) return
  preparing = true
  try {
    await nativeSpeech().prepare({ lang: language })
    preparedLanguage = language
  } catch {
    preparedLanguage = '' // the next time tries again
  } finally {
    preparing = false
  }
}
