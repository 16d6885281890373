/*
 * Gives pictures and recordings a name and a type before `uploadMediaFile` sends them. A file's
 * own name and type come first, and the fallbacks fill in when they are empty. The extension in a
 * name doesn't matter, since it is replaced by the one of the type.
 */
import { getAccessToken } from '@/core/session/access'
import type { SendFormOptions } from './send-form'
import { uploadMediaFile, type UploadedMedia } from './upload-media'

export function uploadImage(
  file: File,
  fallbackName = 'image',
  options?: SendFormOptions,
): Promise<UploadedMedia> {
  return uploadMediaFile(file, file.name || fallbackName, file.type || 'image/jpeg', '', options)
}

/** A sample photo of the user's own image lens. */
export function uploadLensImage(file: File, fallbackName = 'lens'): Promise<UploadedMedia> {
  return uploadMediaFile(file, file.name || fallbackName, file.type || 'image/jpeg', 'user-image-lens')
}

export function uploadVoiceFile(
  recording: Blob,
  name = 'wechat-voice',
  type = recording.type || 'audio/x-caf',
): Promise<UploadedMedia> {
  return uploadMediaFile(recording, name, type)
}

/** For JSON calls that go with an upload. */
export function uploadJsonAuthHeaders(): Record<'Authorization' | 'Content-Type', string> {
  const token = getAccessToken()
  // Stops here, so that no header is built without a token.
  if (!token) throw new Error('尚未登录，无法上传图片')
  return { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' }
}
