import { detectPlatformRuntime } from '@/platform/bridge'
import type { UploadedMedia } from '@/ui/media/upload-media'
import { openSupportFetch, supportFetch } from './support-fetch'

export interface FeedbackItem {
  id: string
  /** `replied`, `closed`; anything else still waits. */
  status: string
  createdAt: string
  content: string
  images: UploadedMedia[]
  developerReply: string
}

export interface FeedbackListResult {
  items: FeedbackItem[]
  nextOffset: number | null
}

export interface FeedbackPrecheckResult {
  hit: boolean
  dialog?: { title?: string; body?: string; primaryText?: string; secondaryText?: string }
}

export interface FeedbackPageConfig {
  enabled: boolean
  reminderText: string
}

export const FEEDBACK_PAGE_SIZE = 20
export const DEFAULT_FEEDBACK_REMINDER =
  '欢迎大家许愿和反馈问题，每一条都将在24小时内回复，让我们一起打造这个家吧～'

const FAILURE = 'feedback'

export const feedbackFetch = (path: string, init?: RequestInit): Promise<unknown> =>
  supportFetch(FAILURE, path, init)

const post = (path: string, body: object): Promise<unknown> =>
  feedbackFetch(path, { method: 'POST', body: JSON.stringify(body) })

const record = (value: unknown): Record<string, unknown> => Object(value) as Record<string, unknown>
const text = (value: unknown): string => (typeof value === 'string' ? value : '')
const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

export async function fetchFeedbackPageConfig(): Promise<FeedbackPageConfig> {
  const config = record(record(await openSupportFetch(FAILURE, '/v1/feedbacks/page-config')).config)
  return {
    enabled: config.enabled === true,
    reminderText: text(config.reminderText).trim() || DEFAULT_FEEDBACK_REMINDER,
  }
}

export async function precheckFeedback(content: string): Promise<FeedbackPrecheckResult> {
  const { hit, dialog } = record(await post('/v1/feedbacks/precheck', { content }))
  if (!dialog) return { hit: hit === true }
  const { title, body, primaryText, secondaryText } = record(dialog)
  return {
    hit: hit === true,
    dialog: {
      title: text(title),
      body: text(body),
      primaryText: text(primaryText),
      secondaryText: text(secondaryText),
    },
  }
}

export async function submitFeedback(content: string, images: readonly UploadedMedia[]): Promise<void> {
  await post('/v1/feedbacks', {
    content,
    images: images.map(({ objectKey, url }) => ({ objectKey, url })),
    clientPlatform: detectPlatformRuntime().platform,
  })
}

export async function listMyFeedbacks(limit?: number, offset?: number): Promise<FeedbackListResult> {
  const query = new URLSearchParams()
  if (limit !== undefined) query.set('limit', String(limit))
  if (offset !== undefined) query.set('offset', String(offset))
  const suffix = query.size ? `?${query}` : ''
  const { items, nextOffset } = record(await feedbackFetch(`/v1/feedbacks/me${suffix}`))
  return {
    items: list(items).map(toFeedbackItem),
    nextOffset: typeof nextOffset === 'number' ? nextOffset : null,
  }
}

export async function markFeedbackRepliesRead(): Promise<void> {
  await feedbackFetch('/v1/feedbacks/me/replies/read', { method: 'POST' })
}

function toFeedbackItem(value: unknown): FeedbackItem {
  const { id, status, createdAt, content, images, developerReply } = record(value)
  return {
    id: String(id),
    status: text(status),
    createdAt: text(createdAt),
    content: text(content),
    images: list(images).map((image) => {
      const { objectKey, url } = record(image)
      return { objectKey: text(objectKey), url: text(url) }
    }),
    developerReply: text(developerReply),
  }
}
