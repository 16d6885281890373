import { detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'
import { isMediaPickerCancelError } from './picker-errors'

/** A file that the phone has copied for the app. */
export interface PickedFile {
  path?: string
  size?: number
  filename?: string
  mimeType?: string
}

interface FileChunk {
  base64?: string
  length?: number
  eof?: boolean
  filename?: string
  mimeType?: string
}

export interface MediaPickerPlugin {
  pickImagesFromLibrary(options: { limit: number }): Promise<{ files?: PickedFile[] }>
  pickAudioFile(): Promise<PickedFile>
  pickVideoFromLibrary(): Promise<PickedFile>
  /** Older apps don't know it. */
  pickVideoAudioForVoiceClone(): Promise<PickedFile>
  readTempFileChunk(options: { path: string; offset: number; length: number }): Promise<FileChunk>
  deleteTempFile(options: { path: string }): Promise<void>
}

export interface ReadFileOptions {
  /** A larger file is refused before anything of it is read. */
  maxBytes?: number
  /** What that refusal says. */
  tooLargeError?: string
}

/** Keeps each message over the bridge small. */
const CHUNK_BYTES = 4 * 1024 * 1024

export function mediaPicker(): MediaPickerPlugin {
  return getPlugin<MediaPickerPlugin>('NativeMediaPicker')
}

export function isNativeMediaPickerAvailable(): boolean {
  return detectPlatformRuntime().nativeShell && isPluginAvailable('NativeMediaPicker')
}

/** Fetches a picked file piece by piece and has the phone's copy deleted. */
export async function readNativeTempFile(
  picked: PickedFile,
  defaultName: string,
  defaultType: string,
  { maxBytes, tooLargeError = 'media_picker_file_too_large' }: ReadFileOptions = {},
): Promise<File | null> {
  const { path } = picked
  if (typeof path !== 'string') return null
  try {
    if (maxBytes && Number(picked.size) > maxBytes) throw new Error(tooLargeError)
    return await readChunks(path, {
      name: picked.filename?.trim() || defaultName,
      type: picked.mimeType?.trim() || defaultType,
    })
  } finally {
    mediaPicker()
      .deleteTempFile({ path })
      .catch((error: unknown) => console.debug('[cw-media] temporary file stays', error))
  }
}

async function readChunks(path: string, { name, type }: { name: string; type: string }): Promise<File> {
  const parts: Uint8Array<ArrayBuffer>[] = []
  for (let offset = 0, isLast = false; !isLast;) {
    const chunk = await mediaPicker().readTempFileChunk({ path, offset, length: CHUNK_BYTES })
    const bytes = bytesOf(chunk.base64 ?? '')
    isLast = chunk.eof === true
    if (!bytes.length && !isLast) throw new Error('media_picker_file_read_failed')
    parts.push(bytes)
    name = chunk.filename?.trim() || name
    type = chunk.mimeType?.trim() || type
    offset += typeof chunk.length === 'number' ? chunk.length : bytes.length
  }
  return new File(parts, name, { type })
}

/** A plain loop, because four million characters pass through it. */
function bytesOf(base64: string): Uint8Array<ArrayBuffer> {
  const text = atob(base64)
  const bytes = new Uint8Array(text.length)
  for (let at = 0; at < text.length; at++) bytes[at] = text.charCodeAt(at)
  return bytes
}

/** Photos of the phone's library; an empty list when the user chose none. */
export async function readNativeLibraryImages(limit: number): Promise<File[]> {
  try {
    const { files: picked = [] } = await mediaPicker().pickImagesFromLibrary({ limit })
    const files: File[] = []
    for (const each of picked) {
      const file = await readNativeTempFile(each, 'image', 'application/octet-stream').catch(unlessCancelled)
      if (file) files.push(file)
    }
    if (picked.length && !files.length) throw new Error('media_picker_read_failed')
    return files
  } catch (error) {
    if (isMediaPickerCancelError(error)) return []
    throw error
  }
}

function unlessCancelled(error: unknown): null {
  if (isMediaPickerCancelError(error)) throw error
  return null
}
