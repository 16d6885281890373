/*
 * Describes the phone's camera plugin and turns a photo it has stored into a `File`. The plugin
 * hands over addresses, not bytes, so each photo is fetched before use. A photo that is missing or
 * can't be fetched gives null instead of an error.
 */
import { detectPlatformRuntime, getPlugin } from '@/platform/bridge'

export interface CameraPlugin {
  getPhoto(options: {
    quality: number
    allowEditing: false
    resultType: 'uri'
    source: 'PROMPT' | 'CAMERA' | 'PHOTOS'
    promptLabelHeader: string
    promptLabelPhoto: string
    promptLabelPicture: string
    promptLabelCancel: string
  }): Promise<{ webPath?: string; format?: string }>
  chooseFromGallery(options: {
    quality: number
    allowMultipleSelection: true
    limit: number
    includeMetadata: true
  }): Promise<{ results?: GalleryPhoto[] }>
}

export interface GalleryPhoto {
  webPath?: string
  uri?: string
  metadata?: { format?: string }
}

/**
 * Formats taken from the plugin's word; any other, such as `jpg`, is named `image/jpeg`.
 */
const FORMATS = ['png', 'webp', 'heic', 'heif']
const EXTENSIONS = [...FORMATS, 'gif']

export function isNativeMobileShell(): boolean {
  const { nativeShell, platform } = detectPlatformRuntime()
  return nativeShell && platform !== 'web'
}

export function camera(): CameraPlugin {
  return getPlugin<CameraPlugin>('Camera')
}

/** The photo that the phone laid down under this address; null when it can't be read. */
export async function readCameraFile(path: string | undefined, format = ''): Promise<File | null> {
  if (!path) return null
  // A rejected fetch counts the same as a bad status.
  const response = await fetch(path).catch(() => null)
  if (!response?.ok) return null
  const blob = await response.blob()
  const named = `image/${FORMATS.find((each) => each === format.toLowerCase()) ?? 'jpeg'}`
  // The response's own image type wins over the plugin's format. With a blank type and the format
  // `HEIC`, the file becomes `capture.heic` of type `image/heic`; `image/jpeg` finds no entry and
  // ends in `jpg`.
  const type = blob.type.startsWith('image/') ? blob.type : named
  const extension = EXTENSIONS.find((each) => type === `image/${each}`) ?? 'jpg'
  return new File([blob], `capture.${extension}`, { type })
}
