/*
 * Decides how speech is recognised and reads or changes that choice on the phone. Without the
 * plugin the browser's recognition is used in hold mode. Functions that only some Android apps
 * have go through `askAndroid`, where each caller says what a missing function means: an error, or
 * the answer 'unsupported'.
 */
import { trimmedText } from '@/platform/read-values'
import {
  filledText,
  hasAndroidSpeechPlugin,
  isNativeSpeechPluginAvailable,
  nativeSpeech,
} from './native-speech-plugin'
import { isPluginNotImplementedError } from './speech-errors'
import { DEFAULT_SPEECH_LANGUAGE, type SpeechInputMode, type SpeechInputResult } from './speech-types'
import { isWebSpeechAvailable } from './web-speech-session'

export interface SpeechInputModeInfo {
  available: boolean
  inputMode: SpeechInputMode
  systemActivityAvailable: boolean
}

export function supportsHoldToTalk(mode: SpeechInputMode): boolean {
  return mode !== 'system_activity'
}

export async function resolveSpeechInputMode(): Promise<SpeechInputModeInfo> {
  if (!isNativeSpeechPluginAvailable()) {
    return { available: isWebSpeechAvailable(), inputMode: 'hold', systemActivityAvailable: false }
  }
  const answer = await nativeSpeech().isAvailable()
  const isAndroid = hasAndroidSpeechPlugin()
  const systemActivityAvailable = isAndroid && answer?.systemActivityAvailable === true
  // The phone's mode counts only if it is offered here. An Android answer of 'system_activity'
  // without `systemActivityAvailable` ends as 'hold', and so does every mode named by another
  // platform.
  const offered: SpeechInputMode[] = [
    ...(isAndroid ? (['cloud_file'] as const) : []),
    ...(systemActivityAvailable ? (['system_activity'] as const) : []),
  ]
  return {
    available: answer?.available === true,
    inputMode: offered.find((mode) => mode === answer?.inputMode) ?? 'hold',
    systemActivityAvailable,
  }
}

/** The answer of a function that some Android phones have; elsewhere `missing` takes its place. */
async function askAndroid<Result>(ask: () => Promise<Result>, missing: () => Result): Promise<Result> {
  // `missing` stands in both when there is no Android plugin and when the installed app lacks the
  // function. Other failures are rethrown, so a real error isn't mistaken for an old app.
  if (!hasAndroidSpeechPlugin()) return missing()
  try {
    return await ask()
  } catch (error) {
    if (isPluginNotImplementedError(error)) return missing()
    throw error
  }
}

/**
 * Returns a function, so the error is thrown only when `askAndroid` calls it. Its `never` result
 * fits any `Result`.
 */
const refuse = (code: string) => (): never => {
  throw new Error(code)
}

/** Opens the phone's own recognition screen. */
export function recognizeSpeechWithSystemActivity(
  language = DEFAULT_SPEECH_LANGUAGE,
): Promise<SpeechInputResult> {
  return askAndroid(async () => {
    // An absent answer is read as an empty one: an empty transcript that wasn't cancelled.
    const answer = (await nativeSpeech().recognizeWithSystemActivity({ lang: language })) ?? {}
    return {
      transcript: trimmedText(answer.transcript),
      durationMs: typeof answer.durationMs === 'number' ? answer.durationMs : undefined,
      cancelled: answer.cancelled === true,
      errorCode: filledText(answer.errorCode),
      errorMessage: filledText(answer.errorMessage),
    }
  }, refuse('speech_system_activity_unavailable'))
}

/** From now on this phone records, and the server recognises. */
export async function persistCloudFileSpeechMode(): Promise<void> {
  const answer = await askAndroid(
    () => nativeSpeech().setSpeechMode({ cachedMode: 'cloud_file' }),
    refuse('speech_mode_persist_unsupported'),
  )
  // The phone must name the new mode in its answer; a call that merely resolves doesn't prove that
  // it was stored.
  if (answer?.inputMode !== 'cloud_file') throw new Error('speech_mode_persist_failed')
}

/** Whether the user has chosen recognition by the server. */
export function readSpeechCloudOptIn(): Promise<boolean | 'unsupported'> {
  return askAndroid<boolean | 'unsupported'>(
    async () => {
      const chosen = (await nativeSpeech().getSpeechMode())?.userCloudOptIn
      // A missing or non-boolean choice is not read as false, which would claim that the user had
      // declined.
      return typeof chosen === 'boolean' ? chosen : 'unsupported'
    },
    () => 'unsupported',
  )
}

export function updateSpeechCloudOptIn(enabled: boolean): Promise<'ok' | 'unsupported'> {
  return askAndroid<'ok' | 'unsupported'>(
    async () => {
      const answer = await nativeSpeech().setSpeechUserCloudOptIn({ enabled })
      // Compares with the requested value, so switching off succeeds only when the phone answers
      // `false`, not when the field is absent.
      return answer?.userCloudOptIn === enabled ? 'ok' : 'unsupported'
    },
    () => 'unsupported',
  )
}
