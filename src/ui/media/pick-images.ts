import { detectPlatformRuntime } from '@/platform/bridge'
import { showCwGlobalToast } from '../toast/global-toast'
import { checkPickCount, MAX_PICKED_IMAGES, wholeLimit } from './check-pick-count'
import { chooseFiles } from './choose-files'
import { imagePickErrorText } from './image-pick-error-text'
import { camera, isNativeMobileShell, readCameraFile } from './native-camera'
import { readNativeLibraryImages } from './native-media-picker'
import { finalizePickedImage, type FinalizeOptions } from './normalize-picked-image'
import { isPickerCancelError } from './picker-errors'

export interface ImagesPickOptions extends Omit<FinalizeOptions, 'skipNormalize'> {
  /** Offered by a browser's file dialog, `image/*` unless given. */
  accept?: string
  /** At most 14, whatever is asked for. */
  limit?: number
  /** More than the limit are cut off instead of refused. */
  truncateToLimit?: boolean
}

/** Several pictures of the user, ready to upload; an empty list when the user chose none. */
export async function pickImages(options: ImagesPickOptions = {}): Promise<File[]> {
  const limit = wholeLimit(options.limit, MAX_PICKED_IMAGES)
  if (!isNativeMobileShell()) {
    const files = await chooseFiles({ accept: options.accept?.trim() || 'image/*', multiple: true })
    return finalizeAll(withinLimit(files, limit, options), options)
  }
  try {
    const isAndroid = detectPlatformRuntime().platform === 'android'
    return await (isAndroid ? pickFromGallery : pickFromLibrary)(limit, options)
  } catch (error) {
    if (isPickerCancelError(error)) return []
    throw error
  }
}

async function pickFromGallery(limit: number, options: ImagesPickOptions): Promise<File[]> {
  const { results = [] } = await camera().chooseFromGallery({
    quality: 90,
    allowMultipleSelection: true,
    limit,
    includeMetadata: true,
  })
  const photos = withinLimit(results, limit, options)
  const files = await Promise.all(
    photos.map(({ webPath, uri, metadata }) => readCameraFile(webPath || uri, metadata?.format)),
  )
  return finalizeAll(files, options)
}

async function pickFromLibrary(limit: number, options: ImagesPickOptions): Promise<File[]> {
  return finalizeAll(withinLimit(await readNativeLibraryImages(limit), limit, options), options)
}

/** One after another, because each may hold a whole decoded photo. One that can't be read costs only itself. */
async function finalizeAll(picked: (File | null)[], options: ImagesPickOptions): Promise<File[]> {
  const files: File[] = []
  let failure: unknown = null
  for (const file of picked) {
    try {
      const ready = await finalizePickedImage(file, options)
      if (ready) files.push(ready)
    } catch (error) {
      failure = error
    }
  }
  if (failure === null) return files
  if (!files.length) throw failure
  showCwGlobalToast(imagePickErrorText(failure))
  return files
}

function withinLimit<Item>(files: Item[], limit: number, { truncateToLimit }: ImagesPickOptions): Item[] {
  const count = checkPickCount(files, limit, truncateToLimit === true)
  if (!count.ok) throw new Error(count.error)
  return count.files
}
