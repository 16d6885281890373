/*
 * Connects the message menu to unsent photos. tempIdOf() finds the message and weighs it together
 * with its task's status, giving null when there is nothing to take back; takeBack() asks the user
 * first and then leaves the removal to dropUnsentWechatImage().
 */
import { useDialog } from '@/ui/dialog/use-dialog'
import { findPendingMediaTask } from '@/ui/pending-media/pending-media-tasks'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { FoundMessage } from '../blocks/use-message-blocks'
import type { useRealImages } from './use-real-images'
import { mediaTaskIdOf, unsentImageTempIdOf } from './unsent-image'

export type UnsentImages = ReturnType<typeof useUnsentImages>

/** For the message menu: a photo that is still on its way can be taken back, and nothing else. */
export function useUnsentImages(
  findMessage: (messageId: string) => FoundMessage | null,
  { dropUnsentWechatImage }: Pick<ReturnType<typeof useRealImages>, 'dropUnsentWechatImage'>,
) {
  const { confirmDanger } = useDialog()

  return {
    tempIdOf(messageId: string | null): string | null {
      const bubble = messageId ? findMessage(messageId)?.message : undefined
      return bubble ? unsentImageTempIdOf(bubble, findPendingMediaTask(mediaTaskIdOf(bubble))?.status) : null
    },
    async takeBack(tempId: string): Promise<void> {
      if (!(await confirmDanger({ title: '删除这张图片？', confirmText: '删除' }))) return
      // Sending may have begun while the dialog was open, so the answer is judged now. A photo
      // that is missing by then needs no message.
      if (dropUnsentWechatImage(tempId) === 'already-sending') showCwGlobalToast('这张图片已经发出')
    },
  }
}
