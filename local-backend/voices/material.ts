/*
 * Takes in the recordings from which voices are cloned and checks them before use. storeMaterial
 * judges a file by its bytes and returns the object key under which it is stored; the later steps
 * start from that key and first have it checked against the user.
 */
import fs from 'node:fs'
import type { Backend } from '../context'
import { fileOf, ownMediaKey, storeMedia } from '../domains/media'
import { ApiFailure } from '../http'
import { mediaTypeOf, mimeOfName } from '../media-type'

const MAX_VIDEO_BYTES = 130 * 1024 * 1024
const MAX_AUDIO_BYTES = 20 * 1024 * 1024
const LEAST_SECONDS = 10

/**
 * Whatever is not video counts as audio; storeMaterial has refused other types before it asks.
 */
const kindOf = (mime: string) => (mime.startsWith('video/') ? 'video' : 'audio')

export function storeMaterial(backend: Backend, userId: string, file: File, bytes: Uint8Array) {
  const { mime } = mediaTypeOf(bytes)
  if (!/^(audio|video)\//.test(mime)) throw new ApiFailure(415, 'unsupported_clone_material')
  const materialType = kindOf(mime)
  const limit = materialType === 'video' ? MAX_VIDEO_BYTES : MAX_AUDIO_BYTES
  if (bytes.length > limit) throw new ApiFailure(413, `clone_${materialType}_too_large`)
  const objectKey = storeMedia(backend, userId, bytes)
  return { objectKey, filename: file.name, mimeType: mime, size: bytes.length, materialType }
}

export function requireMaterial(backend: Backend, userId: string, objectKey: unknown): string {
  try {
    return ownMediaKey(backend, userId, objectKey)
  } catch (error) {
    // Only a 404 gets the code for lost material; other errors pass through unchanged.
    if (!(error instanceof ApiFailure) || error.status !== 404) throw error
    throw new ApiFailure(404, 'clone_material_object_missing', '声音素材已失效')
  }
}

/** Looks whether there is enough to hear. The sound of a video stays where it is. */
export function prepareMaterial(backend: Backend, userId: string, body: Record<string, unknown>) {
  const objectKey = requireMaterial(backend, userId, body.objectKey)
  const bytes = fs.readFileSync(fileOf(backend, objectKey))
  const mimeType = mimeOfName(objectKey)
  const sourceMaterialType = kindOf(mimeType)
  // 'soun' marks a sound track in MP4 and QuickTime files. It is searched for in the raw bytes,
  // without parsing the container.
  if (sourceMaterialType === 'video' && !bytes.includes('soun')) {
    throw new ApiFailure(400, 'video_no_audio_track')
  }
  // A plain WAV header takes 44 bytes and holds the byte rate at offset 28, so the quotient is the
  // length in seconds. At 32,000 bytes a second, a file of 320,044 bytes gives exactly 10 and
  // passes.
  if (mimeType === 'audio/wav' && (bytes.length - 44) / bytes.readUInt32LE(28) < LEAST_SECONDS) {
    throw new ApiFailure(400, 'voice_audio_too_short')
  }
  return {
    objectKey,
    filename: body.filename,
    mimeType,
    size: bytes.length,
    materialType: 'audio',
    sourceMaterialType,
    prepared: true,
  }
}
