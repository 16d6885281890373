import { friendlyErrorText } from '@/core/error-texts'

/** What went wrong, in the server's words where these are words and not a code. */
export function failureText(error: unknown, fallback: string): string {
  const message = error instanceof Error ? error.message.trim() : ''
  return message && !/^[\w.: -]*$/.test(message) ? message : friendlyErrorText(error, { fallback })
}
