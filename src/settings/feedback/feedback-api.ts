/*
 * Talks to the server about feedback: the page's settings, a check before sending, the sending
 * itself, the user's own list and the read mark. All but the page's settings go through
 * `feedbackFetch`, which throws when there is no session. Answers arrive as unknown and are shaped
 * by `fieldsOf`, `listOf` and `textOf`, so callers deal only with the types declared here.
 */
import { detectPlatformRuntime } from '@/platform/bridge'
import type { ApiCall } from '@/platform/call-api'
import { fieldsOf, listOf, textOf } from '@/platform/read-values'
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
  /**
   * Null when the server gives no number to go on from.
   */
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

/**
 * Starts the error text when a refusal has no words of its own: an empty 502 gives
 * 'feedback_http_502'.
 */
const FAILURE = 'feedback'

export const feedbackFetch = (path: string, call?: ApiCall): Promise<unknown> =>
  supportFetch(FAILURE, path, call)

export async function fetchFeedbackPageConfig(): Promise<FeedbackPageConfig> {
  // The settings sit one level down, under `config`. Visitors without a session may read them too,
  // so this goes round `feedbackFetch` and passes no token.
  const config = fieldsOf(
    fieldsOf(await openSupportFetch(FAILURE, '/v1/feedbacks/page-config', { token: null })).config,
  )
  return {
    enabled: config.enabled === true,
    reminderText: textOf(config.reminderText).trim() || DEFAULT_FEEDBACK_REMINDER,
  }
}

export async function precheckFeedback(content: string): Promise<FeedbackPrecheckResult> {
  const { hit, dialog } = fieldsOf(
    await feedbackFetch('/v1/feedbacks/precheck', { method: 'POST', body: { content } }),
  )
  // Without a dialog the key is left out, not filled with blanks. The form takes a hit without a
  // dialog as no objection, so the two have to come together to hold up a text.
  if (!dialog) return { hit: hit === true }
  const { title, body, primaryText, secondaryText } = fieldsOf(dialog)
  return {
    hit: hit === true,
    dialog: {
      title: textOf(title),
      body: textOf(body),
      primaryText: textOf(primaryText),
      secondaryText: textOf(secondaryText),
    },
  }
}

export async function submitFeedback(content: string, images: readonly UploadedMedia[]): Promise<void> {
  // Only the key and the address of each image are picked, so anything else an upload may carry is
  // not sent.
  const body = {
    content,
    images: images.map(({ objectKey, url }) => ({ objectKey, url })),
    clientPlatform: detectPlatformRuntime().platform,
  }
  await feedbackFetch('/v1/feedbacks', { method: 'POST', body, once: true })
}

export async function listMyFeedbacks(limit?: number, offset?: number): Promise<FeedbackListResult> {
  const answer = await feedbackFetch('/v1/feedbacks/me', { query: { limit, offset } })
  const { items, nextOffset } = fieldsOf(answer)
  return {
    items: listOf(items).map(toFeedbackItem),
    nextOffset: typeof nextOffset === 'number' ? nextOffset : null,
  }
}

export async function markFeedbackRepliesRead(): Promise<void> {
  // Names no ids: the call is about the user's replies as a whole.
  await feedbackFetch('/v1/feedbacks/me/replies/read', { method: 'POST' })
}

/**
 * The id may come as a number: 7 becomes '7', which lets the list use it as a string key.
 */
function toFeedbackItem(value: unknown): FeedbackItem {
  const { id, status, createdAt, content, images, developerReply } = fieldsOf(value)
  return {
    id: String(id),
    status: textOf(status),
    createdAt: textOf(createdAt),
    content: textOf(content),
    images: listOf(images).map((image) => {
      const { objectKey, url } = fieldsOf(image)
      return { objectKey: textOf(objectKey), url: textOf(url) }
    }),
    developerReply: textOf(developerReply),
  }
}
