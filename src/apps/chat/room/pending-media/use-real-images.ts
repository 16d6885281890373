/*
 * Sends image files from the device into the open conversation. A photo first shows in a bubble
 * through a local object URL, is uploaded, and then becomes a pending media task; from there the
 * task store drives the bubble through followTasks(). Before a task exists, the state lives in
 * this closure: the local files, the ids taken back during an upload, and whether the scope has
 * ended. Retrying and taking back therefore both look for a task first and fall back to that local
 * state.
 */
import { onScopeDispose, watch } from 'vue'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { getSessionUserId } from '@/core/session/access'
import { newClientId } from '@/platform/client-ids'
import { trimmedText } from '@/platform/read-values'
import { uploadImage } from '@/ui/media/upload-image'
import { deleteUploadedMedia, type UploadedMedia } from '@/ui/media/upload-media'
import { pumpPendingMediaTasks } from '@/ui/pending-media/pending-media-runner'
import { freshTask, type ChatPhotoTarget } from '@/ui/pending-media/pending-media-task'
import {
  activePendingMediaTasks,
  findPendingMediaTask,
  patchPendingMediaTask,
  pendingMediaTasks,
  removePendingMediaTask,
  upsertPendingMediaTask,
} from '@/ui/pending-media/pending-media-tasks'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { ChatSendContext } from '../../data/rules/send-context'
import type { TempBubble } from '../../data/rules/temp-bubble'
import type { RoomConversation } from '../contracts'
import type { TempBubbles } from '../sending/use-temp-bubbles'
import { mediaTaskIdOf } from './unsent-image'

const FAILED = '图片发送失败'

interface LocalPhoto {
  file: File
  url: string
}

/** Photos from the user's phone: shown at once, uploaded, and then carried on by their media tasks. */
export function useRealImages(
  room: RoomConversation,
  bubbles: TempBubbles,
  resolveContext: () => Promise<ChatSendContext | null>,
  closeComposerAccessory: () => void,
) {
  const mask = useEffectiveMask()
  // By temp id. An entry stays until release(), so that a failed upload can start again from the
  // same file.
  const photos = new Map<string, LocalPhoto>()
  // Photos removed while their upload had no task yet. upload() reads an id with delete(), so a
  // mark is used up by the upload that finds it.
  const takenBack = new Set<string>()
  let isGone = false

  function release(tempId: string): void {
    const photo = photos.get(tempId)
    if (photo) URL.revokeObjectURL(photo.url)
    photos.delete(tempId)
  }

  // A failed delete is swallowed, so callers may await this inside a catch block or not wait at
  // all.
  const discard = (objectKey: string): Promise<void> => deleteUploadedMedia(objectKey).catch(() => undefined)

  function queue(tempId: string, userId: string, target: ChatPhotoTarget): void {
    const { objectKey, senderCharacterId, senderVirtualAccountId } = target
    // Thrown before the store is touched. In upload() it lands in the catch block, which deletes
    // the uploaded object and lets the bubble fail.
    if (!userId || !senderCharacterId || !senderVirtualAccountId) {
      throw new Error('media_task_identity_missing')
    }
    const now = Date.now()
    // The fields after freshTask() override its defaults. Temp id "t1" gives the task "wechat:t1",
    // and finalClientEventId keeps the bare "t1", by which followTasks() finds the bubble again.
    upsertPendingMediaTask({
      ...freshTask(),
      id: `wechat:${tempId}`,
      userId,
      surface: 'wechat',
      summaryRequestId: `${tempId}:${objectKey}`,
      finalClientEventId: tempId,
      objectKeys: [objectKey],
      createdAt: now,
      updatedAt: now,
      target,
    })
    void pumpPendingMediaTasks()
  }

  function fail(tempId: string, localUrl: string): void {
    const temp = bubbles.find(tempId)
    // The user is elsewhere, where the photo has no bubble.
    if (!temp || isGone) return showCwGlobalToast(FAILED)
    // The uploaded address may already be in the bubble when queue() throws, and that object has
    // been discarded, so the picture goes back to the local file.
    bubbles.patch(tempId, { metadata: { ...temp.metadata, imageUrl: localUrl } })
    bubbles.fail(tempId, FAILED)
  }

  /** Whom it goes to and who sends it is settled now, wherever the user is when the upload ends. */
  async function upload(tempId: string, { file, url: localUrl }: LocalPhoto): Promise<void> {
    const userId = getSessionUserId()
    const conversationLocalId = room.conversationId.value
    const sender = {
      senderCharacterId: mask.characterId.value,
      senderVirtualAccountId: mask.virtualAccountId.value,
      senderDisplayName: mask.displayName.value,
      senderAvatarUrl: mask.avatarUrl.value,
    }
    // Runs alongside the upload. The catch is attached at once, because a rejection during the
    // upload would otherwise go unhandled; a context that can't be had becomes undefined and
    // doesn't stop the photo.
    const context = resolveContext().catch(() => null)
    let uploaded: UploadedMedia | null = null
    try {
      uploaded = await uploadImage(file, 'wechat-image')
      const { objectKey, url: imageUrl } = uploaded
      const ctx = (await context) ?? undefined
      // Checked after the last await before queueing. From here to queue() nothing yields, so a
      // photo is taken back either through this mark or through its stored task, never between the
      // two.
      if (takenBack.delete(tempId)) return await discard(objectKey)
      const metadata = { ...bubbles.find(tempId)?.metadata, imageUrl, objectKey }
      bubbles.patch(tempId, { metadata })
      queue(tempId, userId, { conversationLocalId, imageUrl, objectKey, ctx, ...sender })
    } catch {
      // Set only when the upload itself succeeded and a later step threw; no task will use the
      // object then.
      if (uploaded) await discard(uploaded.objectKey)
      // A photo that was taken back fails silently, and its mark is cleared on this path too.
      if (!takenBack.delete(tempId)) fail(tempId, localUrl)
    }
  }

  /** After a restart, too, every photo on its way has its bubble, and loses it when it has arrived. */
  function followTasks(): void {
    const tasks = activePendingMediaTasks()
      .filter((task) => task.surface === 'wechat')
      .filter(({ target }) => target.conversationLocalId === room.conversationId.value)
    const ids = new Set(tasks.map(({ id }) => id))
    // A bubble without a task id is still uploading or failed before it had a task, so it stays.
    // One whose task is no longer active in this conversation goes.
    bubbles.dropWhere(({ metadata }) => {
      const taskId = trimmedText(metadata?.pendingMediaTaskId)
      return taskId !== '' && !ids.has(taskId)
    })
    // The filters above made a new array, so reversing it in place leaves the store's order alone.
    for (const { id, finalClientEventId: tempId, target, createdAt, ...task } of tasks.reverse()) {
      const { imageUrl, objectKey } = target
      const hasFailed = task.status === 'failed'
      const shown = {
        status: hasFailed ? 'failed' : 'pending',
        errorText: hasFailed ? task.errorText || FAILED : '',
        metadata: { imageUrl, objectKey, aiMediaImage: true, pendingMediaTaskId: id },
      } as const
      // In the session that sent the photo the bubble is already there and only takes on the
      // task's state; otherwise it is rebuilt from what the task stored, with its original time
      // and sender.
      if (bubbles.find(tempId)) bubbles.patch(tempId, shown)
      else {
        bubbles.add(tempId, '', {
          ...shown,
          messageKind: 'image',
          createdAt: new Date(createdAt).toISOString(),
          senderCharacterId: target.senderCharacterId,
          senderDisplayName: target.senderDisplayName,
          senderAvatarUrl: target.senderAvatarUrl,
        })
      }
    }
  }
  watch([room.conversationId, pendingMediaTasks], followTasks, { immediate: true })
  // Running uploads aren't cancelled: they can still queue their task, and a failure then shows as
  // a toast, since the local URLs are revoked here.
  onScopeDispose(() => {
    isGone = true
    for (const tempId of photos.keys()) release(tempId)
  })

  return {
    onSendRealImage(file: File): void {
      if (room.isReadOnly.value || !room.conversationId.value || room.quoteTarget.value) return
      closeComposerAccessory()
      const tempId = newClientId()
      const photo = { file, url: URL.createObjectURL(file) }
      photos.set(tempId, photo)
      bubbles.add(tempId, '', {
        messageKind: 'image',
        metadata: { imageUrl: photo.url, aiMediaImage: true },
      })
      void upload(tempId, photo)
    },

    retryRealImage(temp: TempBubble): void {
      const taskId = mediaTaskIdOf(temp)
      const photo = photos.get(temp.tempId)
      if (findPendingMediaTask(taskId)) {
        // The image is already uploaded once a task exists, so only the task starts over. Without
        // one, the local file is uploaded again, and with neither the bubble can only fail.
        patchPendingMediaTask(taskId, freshTask())
        void pumpPendingMediaTasks()
      } else if (photo) void upload(temp.tempId, photo)
      else bubbles.fail(temp.tempId, FAILED)
    },

    dropUnsentWechatImage(tempId: string): 'missing' | 'already-sending' | 'dropped' {
      const temp = bubbles.find(tempId)
      if (temp?.messageKind !== 'image' || !temp.metadata?.aiMediaImage) return 'missing'
      const task = findPendingMediaTask(mediaTaskIdOf(temp))
      // Tested before anything is removed, so a refusal leaves bubble, task and file as they were.
      if (task?.status === 'sending') return 'already-sending'
      // Read before the task and bubble go. When it is empty, no finished upload is known here,
      // and a running one discards its own object.
      const uploadedKey = task?.objectKeys[0] || trimmedText(temp.metadata.objectKey)
      if (task) removePendingMediaTask(task.id)
      // Its upload, if it still runs, finds out by itself.
      else if (temp.status === 'pending') takenBack.add(tempId)
      bubbles.remove(tempId)
      release(tempId)
      if (uploadedKey) void discard(uploadedKey)
      return 'dropped'
    },

    /** A photo whose bubble is still there may have to be sent again. */
    releaseOrphanedPhotos(): void {
      // Deleting the current entry while walking a Map's keys is well defined, so release() may be
      // called inside the loop.
      for (const tempId of photos.keys()) if (!bubbles.find(tempId)) release(tempId)
    },
  }
}
