import type { ApiAnswer } from '@/platform/call-api'
import { textOf } from '@/platform/read-values'

/** Says what the server says, whether that is JSON, plain text or only a status. */
export function failedAnswer({
  status,
  statusText,
  text,
  json,
  fields,
}: ApiAnswer): Error & { status: number } {
  const words = json === undefined ? text : textOf(fields.message) || textOf(fields.error)
  return Object.assign(new Error(words || `${status} ${statusText}`), { status })
}
