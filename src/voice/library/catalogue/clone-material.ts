/*
 * Uploads a recording, has the server prepare it, and describes it for the requests that make a
 * voice from it. Both answers pass through readCloneMaterial, which accepts them only with an
 * object key. Uploading goes through sendForm and does its own login check and error handling;
 * preparing leaves both to ttsRequest.
 */
import { CALL_LIMITS } from '@/platform/call-api'
import { isDictionary, trimmedText, type Dictionary } from '@/platform/read-values'
import { sendForm } from '@/ui/media/send-form'
import { requireLogin, ttsRequest } from './tts-request'
import { ttsVoiceErrorText } from './tts-voice-error-text'

/** A recording on the server that a voice can be made from. */
export interface CloneMaterial {
  objectKey: string
  filename: string
  mimeType: string
  size: number
  materialType: string
  /** What the file was when it was uploaded. */
  sourceMaterialType?: string
  prepared?: boolean
}

const UNNAMED = 'voice-material'
const UNKNOWN_TYPE = 'application/octet-stream'

/** Fails with a code: the page that uploads says it in its own words. */
export async function uploadCloneMaterial(
  file: File,
  onProgress?: (percent: number) => void,
): Promise<CloneMaterial> {
  requireLogin()
  const form = new FormData()
  form.append('file', file, file.name || UNNAMED)
  const path = '/v1/media/clone-material-upload'
  const { ok, status, statusText, text } = await sendForm(path, form, { onProgress }).catch(
    (error: unknown) => {
      // This covers requests that got no answer at all; a refusal with an HTTP status is handled
      // further down.
      const isAborted = error instanceof DOMException && error.name === 'AbortError'
      throw new Error(`clone_material_upload_${isAborted ? 'aborted' : 'network_error'}`)
    },
  )
  // A body that isn't JSON, such as a proxy's error page, becomes an empty object, and the status
  // then decides the error.
  const answer = parseAnswer(text)
  if (!ok) throw new Error(uploadFailure(answer, status, statusText))
  const material = readCloneMaterial(answer)
  if (!material) throw new Error('clone_material_upload_failed')
  onProgress?.(100)
  return material
}

function uploadFailure(answer: Dictionary, status: number, statusText: string): string {
  const [error, message] = [trimmedText(answer.error), trimmedText(answer.message)]
  // An error "too_long" with the message "60 s" gives "too_long:60 s".
  if (error) return message ? `${error}:${message}` : error
  const code = `clone_material_upload_http_${status}`
  // A 413 stays a bare code. Other statuses use the status text, or the code when that is empty,
  // as it is over HTTP/2.
  return status === 413 ? code : ttsVoiceErrorText(statusText || code)
}

export async function prepareCloneMaterialForDraft(material: CloneMaterial): Promise<CloneMaterial> {
  const { answer, fail } = await ttsRequest('/v1/media/clone-material-prepare', {
    method: 'POST',
    body: cloneMaterialFields(material),
    limitMs: CALL_LIMITS.model,
  })
  const prepared = readCloneMaterial(answer)
  // The request can succeed and still name no object key; fail then throws as it would for a
  // refusal.
  if (!prepared) return fail()
  const sourceMaterialType = trimmedText(answer.sourceMaterialType)
  return { ...prepared, sourceMaterialType, prepared: answer.prepared === true }
}

/** What each request says about the material. */
export function cloneMaterialFields({ objectKey, filename, mimeType, size }: CloneMaterial, file?: File) {
  // Empty values fall back to the file and then to a default, except the size, which stays
  // undefined without a file.
  return {
    objectKey,
    filename: filename || file?.name || UNNAMED,
    mimeType: mimeType || file?.type || UNKNOWN_TYPE,
    size: size || file?.size,
  }
}

export function readCloneMaterial(answer: Dictionary): CloneMaterial | null {
  const objectKey = trimmedText(answer.objectKey)
  if (!objectKey) return null
  return {
    objectKey,
    filename: trimmedText(answer.filename),
    mimeType: trimmedText(answer.mimeType),
    size: Number(answer.size) || 0,
    materialType: trimmedText(answer.materialType),
  }
}

function parseAnswer(text: string): Dictionary {
  try {
    const answer: unknown = JSON.parse(text)
    return isDictionary(answer) ? answer : {}
  } catch {
    return {}
  }
}
