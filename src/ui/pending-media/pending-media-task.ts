import type { ChatSendContext } from '@/apps/chat/data/rules/send-context'
import type { FriendCircleMedia, PostVisibility } from '@/apps/feeds/friendcircle/data/friendcircle-records'

export type PendingMediaStatus = 'summary_pending' | 'summary_running' | 'sending' | 'failed'

interface MediaTask<Surface, Target> {
  id: string
  userId: string
  surface: Surface
  status: PendingMediaStatus
  /** The server makes one summary for each of these, however often it is asked. */
  summaryRequestId: string
  /** Of the message or the post itself. */
  finalClientEventId: string
  jobId: string | null
  objectKeys: string[]
  errorText: string
  sendingStartedAt: number | null
  createdAt: number
  updatedAt: number
  target: Target
}

export interface ChatPhotoTarget {
  conversationLocalId: string
  imageUrl: string
  objectKey: string
  ctx?: ChatSendContext
  senderCharacterId: string | null
  senderVirtualAccountId: string | null
  senderDisplayName: string | null
  senderAvatarUrl: string | null
}

export interface CirclePostTarget {
  body: string
  images: Pick<FriendCircleMedia, 'objectKey' | 'url' | 'mime'>[]
  visibilityMode: PostVisibility
  selectedFriendCharacterIds: string[]
  selectedFriendVirtualAccountIds: string[]
  authorDisplayName: string
  authorAvatarUrl: string | null
  authorCharacterId: string | null
  authorVirtualAccountId: string | null
}

export type ChatPhotoTask = MediaTask<'wechat', ChatPhotoTarget>
export type CirclePostTask = MediaTask<'friendcircle', CirclePostTarget>

/** Pictures that are sent once the server has put them into words, for the characters can't see them. */
export type PendingMediaTask = ChatPhotoTask | CirclePostTask

type Fresh = 'status' | 'jobId' | 'errorText' | 'sendingStartedAt'

/** As a task begins, and begins again. */
export const freshTask = (): Pick<PendingMediaTask, Fresh> => ({
  status: 'summary_pending',
  jobId: null,
  errorText: '',
  sendingStartedAt: null,
})
