/*
 * Picks one image within the size limits, hands it to the composer's send function, and turns an
 * error from either step into a toast.
 */
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImage } from '@/ui/media/pick-image'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { TailScroll } from '../contracts'
import type { RoomComposer } from '../use-room-composer'

const LIMITS = { targetBytes: 2 * 1024 * 1024, maxEdge: 2048 }

/** One photo from the phone's album or camera goes straight into the chat. */
export async function sendPickedPhoto(
  source: 'library' | 'camera',
  { onSendRealImage, platform }: Pick<RoomComposer, 'onSendRealImage' | 'platform'>,
  { followingTail }: Pick<TailScroll, 'followingTail'>,
): Promise<void> {
  try {
    const photo = await pickImage({ source, ...LIMITS })
    // Without a picked photo there is nothing to send and nothing to report.
    if (!photo) return
    // Set before sending, so that it already holds when the new bubble is added.
    if (platform.isAndroidIme) followingTail.value = true
    onSendRealImage(photo)
  } catch (error) {
    showCwGlobalToast(imagePickErrorText(error, '图片无法读取，请换一张图片'))
  }
}
