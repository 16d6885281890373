import { identityHeaders } from '@/core/session/identity-headers'

export interface SendFormOptions {
  /** Ends the request; it then fails with an `AbortError`. */
  signal?: AbortSignal
  /** How much of the file has left the device, 0 to 100. */
  onProgress?: (percent: number) => void
}

interface FormAnswer {
  status: number
  statusText: string
  ok: boolean
  text: string
}

export async function sendForm(
  url: string,
  form: FormData,
  token: string,
  { signal, onProgress }: SendFormOptions = {},
): Promise<FormAnswer> {
  const headers = { Authorization: `Bearer ${token}` }
  if (onProgress) return sendWithProgress(url, form, headers, onProgress, signal)
  const response = await fetch(url, { method: 'POST', headers, body: form, signal })
  const { status, statusText, ok } = response
  return { status, statusText, ok, text: await response.text().catch(() => '') }
}

/** `fetch` doesn't say how far it is. This request also names who acts, which `fetch` does by itself. */
function sendWithProgress(
  url: string,
  form: FormData,
  headers: Record<string, string>,
  onProgress: (percent: number) => void,
  signal?: AbortSignal,
): Promise<FormAnswer> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) throw abortError()
    const request = new XMLHttpRequest()
    const abort = () => request.abort()
    request.open('POST', url)
    for (const [name, value] of Object.entries({ ...headers, ...identityHeaders() })) {
      request.setRequestHeader(name, value)
    }
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable) onProgress((loaded / total) * 100)
    }
    request.onload = () => {
      const { status, statusText, responseText: text } = request
      resolve({ status, statusText, ok: status >= 200 && status < 300, text })
    }
    request.onerror = () => reject(new TypeError('upload_network_error'))
    request.onabort = () => reject(abortError())
    request.onloadend = () => signal?.removeEventListener('abort', abort)
    signal?.addEventListener('abort', abort)
    request.send(form)
  })
}

const abortError = (): DOMException => new DOMException('upload_aborted', 'AbortError')
