import { isForPeople } from '@/core/error-texts'
import type { SpeechInputResult } from './speech-types'

const CODE = /^[a-z][\w:-]*$/i

/** What a failure of the phone's speech input is called; '' when it has no name. */
export function speechPluginErrorCode(error: unknown): string {
  if (!(error instanceof Error)) {
    const text = String(error ?? '').trim()
    return CODE.test(text) ? text : ''
  }
  const { name, message } = error
  if (name && name !== 'Error') return name
  return CODE.test(message.trim()) ? message.trim() : name
}

/** Why nothing came of an utterance. Browsers name only a code, or a line of English. */
export function speechFailureText(spoken: SpeechInputResult, fallback: string): string {
  const { errorCode = '', errorMessage = '' } = spoken
  if (isForPeople(errorMessage)) return errorMessage.trim()
  return /not-allowed|permission_denied/.test(errorCode) ? '需要麦克风权限才能发语音' : fallback
}

/** The installed phone app is older than the function. */
export function isPluginNotImplementedError(error: unknown): boolean {
  const { name = '', message = '' } = Object(error) as { name?: unknown; message?: unknown }
  return /not implemented|unimplemented/i.test(`${name} ${message}`)
}
