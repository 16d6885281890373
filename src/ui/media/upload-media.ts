import { getAccessToken } from '@/core/session/access'
import { callApi } from '@/platform/call-api'
import { fileBaseName } from './file-base-name'
import { mediaFileExtension } from './media-file-extension'
import { sendForm, type SendFormOptions } from './send-form'

export interface UploadedMedia {
  /** How the server's other calls name the object. */
  objectKey: string
  /** Where it can be shown at once. */
  url: string
}

export type MediaPurpose = '' | 'user-image-lens'

/** The one way for a file to the server. `name` loses its extension and gets the one of `type`. */
export async function uploadMediaFile(
  file: Blob,
  name: string,
  type: string,
  purpose: MediaPurpose = '',
  options: SendFormOptions = {},
): Promise<UploadedMedia> {
  if (!getAccessToken()) throw new Error('尚未登录，无法上传')
  const form = new FormData()
  form.append('file', file, `${fileBaseName(name)}.${mediaFileExtension(type)}`)
  const query = purpose && `?purpose=${encodeURIComponent(purpose)}`
  const answer = await sendForm(`/v1/media/upload${query}`, form, options)
  if (!answer.ok) throw new Error(`upload_failed: ${answer.status} ${answer.text}`)
  const { objectKey, url } = Object(JSON.parse(answer.text)) as Partial<Record<string, unknown>>
  if (typeof objectKey !== 'string' || typeof url !== 'string') throw new Error('upload_invalid_response')
  return { objectKey, url }
}

/** For an object that was uploaded and then not used. One that is already gone counts as deleted. */
export async function deleteUploadedMedia(objectKey: string): Promise<void> {
  if (!getAccessToken()) throw new Error('尚未登录，无法删除上传文件')
  const { ok, status, text } = await callApi('/v1/media/object', { method: 'DELETE', body: { objectKey } })
  if (!ok && status !== 404) throw new Error(`delete_media_failed: ${status} ${text}`)
}
