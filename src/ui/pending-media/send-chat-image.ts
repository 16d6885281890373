import { useWechat } from '@/core/root/use-wechat'
import type { ChatPhotoTask } from './pending-media-task'
import { findPendingMediaTask, patchPendingMediaTask, removePendingMediaTask } from './pending-media-tasks'

const CONFIRM_LIMIT_MS = 30_000
const CONFIRM_PAUSE_MS = 1500

/** Submits the message once; after that, and after a restart, it only waits to see it stored. */
export async function sendChatImageFromTask(
  task: ChatPhotoTask,
  summary: string,
  runLater: (delayMs: number) => void,
): Promise<void> {
  const { id, finalClientEventId, target } = task
  const { conversationLocalId, imageUrl, ctx } = target
  const wechat = useWechat()
  let startedAt = task.sendingStartedAt
  let messageId: string | undefined
  if (task.status !== 'sending') {
    // The user has taken the photo back while it was put into words.
    if (!findPendingMediaTask(id)) return
    patchPendingMediaTask(id, { status: 'sending' })
    const ack = await wechat.sendImageMessage(conversationLocalId, summary, imageUrl, ctx, finalClientEventId)
    messageId = ack.messageId
    startedAt = Date.now()
    patchPendingMediaTask(id, { sendingStartedAt: startedAt })
  }
  const stored = await wechat.confirmSentMessage(conversationLocalId, finalClientEventId, messageId)
  wechat.refreshMessagesBestEffort(conversationLocalId)
  if (stored) return removePendingMediaTask(id)
  if (startedAt !== null && Date.now() - startedAt > CONFIRM_LIMIT_MS) {
    throw new Error('wechat_image_confirm_timeout')
  }
  patchPendingMediaTask(id, { status: 'sending', sendingStartedAt: startedAt ?? Date.now() })
  runLater(CONFIRM_PAUSE_MS)
}
