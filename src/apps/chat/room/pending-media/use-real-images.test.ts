/*
 * Follows a photo from the moment it is picked through upload, pending task and bubble. Uploading,
 * deleting and the task runner are faked, while the list of pending tasks is real. As the faked
 * runner does nothing, the tests move tasks on by hand with `patchPendingMediaTask`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { uploadImage } from '@/ui/media/upload-image'
import { deleteUploadedMedia } from '@/ui/media/upload-media'
import { setAuthSession } from '@/platform/auth-session-state'
import {
  clearPendingMediaTasks,
  patchPendingMediaTask,
  pendingMediaTasks,
  removePendingMediaTask,
} from '@/ui/pending-media/pending-media-tasks'
import { fakeWechat, openTestRoom } from '../sending/test-room'

vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => fakeWechat }))
// Keeps the real module and replaces only the mask. Vue is imported inside, because the factory is
// moved above the file's imports.
vi.mock('@/core/session/acting-identity', async (original) => {
  const { computed } = await import('vue')
  const of = (value: string) => computed(() => value)
  return {
    ...(await original<object>()),
    useEffectiveMask: () => ({
      characterId: of('c-me'),
      virtualAccountId: of('me'),
      displayName: of('小满'),
      avatarUrl: of(''),
    }),
  }
})
vi.mock('@/ui/media/upload-image', () => ({ uploadImage: vi.fn(), uploadVoiceFile: vi.fn() }))
vi.mock('@/ui/media/upload-media', () => ({ deleteUploadedMedia: vi.fn(async () => undefined) }))
vi.mock('@/ui/pending-media/pending-media-runner', () => ({ pumpPendingMediaTasks: vi.fn() }))

const file = new File(['x'], 'a.jpg')
/**
 * A timeout runs after the promise callbacks already queued, so the faked upload and what follows
 * it are done by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))
const uploaded = { objectKey: 'k', url: '/k.jpg' }

beforeEach(() => {
  vi.clearAllMocks()
  setAuthSession({ userId: 'u', accessToken: 'key' })
  clearPendingMediaTasks()
  vi.mocked(uploadImage).mockResolvedValue(uploaded)
})

test('a photo stays in its chat until it has arrived, and is found there again', async () => {
  const chat = openTestRoom()
  chat.onSendRealImage(file)
  // Checked before the upload settles: the bubble shows the local file through a blob URL.
  expect(chat.room.temps.value[0]?.metadata?.imageUrl).toMatch(/^blob:/)
  await settled()
  const [task] = pendingMediaTasks.value
  // Once uploaded, the task carries the final address, and its request id ends in the object key
  // 'k'.
  expect(task).toMatchObject({
    summaryRequestId: `${task?.finalClientEventId}:k`,
    target: { imageUrl: '/k.jpg', ctx: { peerCharacterId: 'c-ann' }, senderCharacterId: 'c-me' },
  })
  chat.leave()

  // The tasks outlive the room that made them: a new room on the same chat shows the photo again,
  // one on another chat doesn't.
  const again = openTestRoom()
  const other = openTestRoom('dm:me:bob')
  patchPendingMediaTask(task!.id, { status: 'failed', errorText: '电量不足，无法发表' })
  await settled()
  expect([again.shown(), other.shown()]).toEqual([[['', '电量不足，无法发表']], []])
  // Retrying puts the failed task back to 'summary_pending' and empties its error text.
  again.onRetry(task!.finalClientEventId)
  expect(pendingMediaTasks.value[0]).toMatchObject({ status: 'summary_pending', errorText: '' })
  removePendingMediaTask(task!.id)
  await settled()
  expect(again.shown()).toEqual([])
})

test('a photo taken back while it is uploaded leaves nothing behind', async () => {
  const chat = openTestRoom()
  chat.onSendRealImage(file)
  const { tempId } = chat.room.temps.value[0]!
  // Dropped while the upload is still running. When that ends, the uploaded file is deleted by its
  // key and no task is made.
  expect(chat.dropUnsentWechatImage(tempId)).toBe('dropped')
  await settled()
  expect(deleteUploadedMedia).toHaveBeenCalledWith('k')
  expect([chat.shown(), pendingMediaTasks.value]).toEqual([[], []])

  chat.onSendRealImage(file)
  await settled()
  // From 'sending' on the photo can't be taken back any more.
  patchPendingMediaTask(pendingMediaTasks.value[0]!.id, { status: 'sending' })
  expect(chat.dropUnsentWechatImage(chat.room.temps.value[0]!.tempId)).toBe('already-sending')
})

test('a photo whose upload failed is uploaded again', async () => {
  // Fails only once; the retry gets the result set in `beforeEach`.
  vi.mocked(uploadImage).mockRejectedValueOnce(new Error('offline'))
  const chat = openTestRoom()
  chat.onSendRealImage(file)
  await settled()
  expect(chat.shown()).toEqual([['', '图片发送失败']])
  chat.onRetry(chat.room.temps.value[0]!.tempId)
  await settled()
  // Still one bubble, pending again, and now with one task: the retry didn't add a second photo.
  expect([chat.shown(), pendingMediaTasks.value.length]).toEqual([[['', 'pending']], 1])
})

test('a photo on its way goes on when the user opens another chat', async () => {
  const chat = openTestRoom()
  chat.onSendRealImage(file)
  // Switches chats while the upload runs. The task keeps the chat in which the photo was picked,
  // and the chat now open shows nothing of it.
  chat.room.conversationId.value = 'dm:me:bob'
  await settled()
  expect(pendingMediaTasks.value).toMatchObject([{ target: { conversationLocalId: 'dm:me:ann' } }])
  expect(chat.shown()).toEqual([])
})
