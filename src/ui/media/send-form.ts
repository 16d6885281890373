/*
 * Posts a form to the server and gives back the status and text, whatever the status is. Without a
 * progress callback it goes through `callApi`; with one it uses an `XMLHttpRequest` that is set up
 * with the same upload limit and the common headers. In that request, only a lost connection, a
 * timeout or an abort rejects.
 */
import { apiUrl } from '@/platform/api-origin'
import { callApi, CALL_LIMITS, commonCallHeaders, type ApiAnswer } from '@/platform/call-api'
import { UnansweredError } from '@/platform/call-outcome'

export interface SendFormOptions {
  /** Ends the request; it then fails with an `AbortError`. */
  signal?: AbortSignal
  /** How much of the file has left the device, 0 to 100. */
  onProgress?: (percent: number) => void
}

type FormAnswer = Pick<ApiAnswer, 'ok' | 'status' | 'statusText' | 'text'>

export function sendForm(
  path: string,
  form: FormData,
  { signal, onProgress }: SendFormOptions = {},
): Promise<FormAnswer> {
  if (onProgress) return sendWithProgress(path, form, onProgress, signal)
  return callApi(path, { method: 'POST', body: form, signal, limitMs: CALL_LIMITS.upload })
}

/** `fetch` doesn't say how far it is. */
function sendWithProgress(
  path: string,
  form: FormData,
  onProgress: (percent: number) => void,
  signal?: AbortSignal,
): Promise<FormAnswer> {
  return new Promise((resolve, reject) => {
    // A throw inside the executor rejects the promise, so a signal that was aborted earlier sends
    // nothing.
    if (signal?.aborted) throw abortError()
    const request = new XMLHttpRequest()
    const abort = () => request.abort()
    request.open('POST', apiUrl(path))
    request.timeout = CALL_LIMITS.upload
    for (const [name, value] of Object.entries(commonCallHeaders())) request.setRequestHeader(name, value)
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      // 512 of 2048 bytes gives 25. Without a known total there is nothing to divide by, so no
      // progress is told.
      if (lengthComputable) onProgress((loaded / total) * 100)
    }
    request.onload = () => {
      const { status, statusText, responseText: text } = request
      resolve({ status, statusText, ok: status >= 200 && status < 300, text })
    }
    request.onerror = () => reject(new UnansweredError('offline'))
    request.ontimeout = () => reject(new UnansweredError('late'))
    request.onabort = () => reject(abortError())
    // Follows load, error, timeout and abort alike, so a signal that outlives this request doesn't
    // keep its listener.
    request.onloadend = () => signal?.removeEventListener('abort', abort)
    signal?.addEventListener('abort', abort)
    request.send(form)
  })
}

const abortError = (): DOMException => new DOMException('upload_aborted', 'AbortError')
