import { detectPlatformRuntime } from '@/platform/bridge'
import { chooseFiles } from './choose-files'
import { promptImageSource } from './image-source-prompt'
import { camera, isNativeMobileShell, readCameraFile } from './native-camera'
import { finalizePickedImage, type FinalizeOptions } from './normalize-picked-image'
import { isPickerCancelError } from './picker-errors'

export interface ImagePickOptions extends FinalizeOptions {
  /** Offered by a browser's file dialog, `image/*` unless given. */
  accept?: string
  /** Without it the user chooses. */
  source?: 'prompt' | 'library' | 'camera'
}

const SOURCES = { prompt: 'PROMPT', library: 'PHOTOS', camera: 'CAMERA' } as const

/** One picture of the user, ready to upload; null when the user chose none. */
export async function pickImage(options: ImagePickOptions = {}): Promise<File | null> {
  if (!isNativeMobileShell()) {
    const [file] = await chooseFiles({ accept: options.accept?.trim() || 'image/*' })
    return finalizePickedImage(file, options)
  }
  try {
    return await finalizePickedImage(await takePhoto(options), options)
  } catch (error) {
    if (isPickerCancelError(error)) return null
    throw error
  }
}

async function takePhoto({ source = 'prompt', skipNormalize }: ImagePickOptions): Promise<File | null> {
  const isAndroid = detectPlatformRuntime().platform === 'android'
  let from = source
  // Only the iPhone's own question looks like the rest of its phone.
  if (isAndroid && source === 'prompt') {
    const choice = await promptImageSource()
    if (choice === null) return null
    from = choice === 'camera' ? 'camera' : 'library'
  }
  const { webPath, format } = await camera().getPhoto({
    quality: skipNormalize === true && !isAndroid ? 100 : 90,
    allowEditing: false,
    resultType: 'uri',
    source: SOURCES[from],
    promptLabelHeader: '选择图片来源',
    promptLabelPhoto: '从相册选择',
    promptLabelPicture: '拍照',
    promptLabelCancel: '取消',
  })
  return readCameraFile(webPath, format)
}
