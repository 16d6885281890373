/*
 * Describes the records that the app's requests return, and reads the one part without a fixed
 * shape, the body of a post. The interfaces are promises only: `x-api` casts answers to them
 * without checking. `postText` and `postImages` do check, and leave out whatever doesn't fit.
 */
import { isDictionary, listOf, textOf } from '@/platform/read-values'

export interface XPostImage {
  url: string
  w?: number
  h?: number
  mime?: string
}

interface BloggerFace {
  displayName: string
  avatarUrl?: string | null
}

export interface XPost {
  postId: string
  bloggerId: string
  blogger: BloggerFace
  /** A text, or an object of texts and images: see `postText` and `postImages`. */
  body: unknown
  /** Also where the next page begins. */
  createdAt: string
  likeCount: number
  likedByMe?: boolean
  favoriteCount: number
  favoritedByMe?: boolean
  repostCount: number
  commentCount: number
}

export interface XComment {
  commentId: string
  parentCommentId?: string | null
  bloggerId: string
  blogger: BloggerFace
  body: string
  createdAt: string
  isPostAuthor?: boolean
}

export interface XBlogger {
  bloggerId: string
  displayName: string
  bio: string
  avatarUrl?: string | null
  tags?: string[]
  followersCount: number
  followingCount: number
  isFollowing: boolean
}

export interface XTrendingTopic {
  topicId: string
  label: string
}

export interface XDmConversation {
  /** Empty until the first message. */
  dmConversationId: string
  peerBloggerId: string
  peerDisplayName: string | null
  peerAvatarUrl: string | null
  updatedAt: string
  lastMessageBody: string | null
  lastMessageSender: string | null
  lastMessageAt: string | null
  hasUnread: boolean
}

/**
 * `readWechatInviteResponse` accepts only `wechat_invite`.
 */
export type XDmMessageKind = 'text' | 'wechat_invite' | 'wechat_invite_ack'

/**
 * For an invitation just sent, `createdAt` may be the device's time, filled in when the answer had
 * none.
 */
export interface XDmMessage {
  dmMessageId: string
  dmConversationId: string
  senderBloggerId: string
  recipientBloggerId: string
  body: string
  messageKind: XDmMessageKind
  /** Of an invitation: whether it was accepted. */
  payload?: { state?: string }
  createdAt: string
  editedAt?: string | null
  senderDisplayName?: string | null
  senderAvatarUrl?: string | null
}

export function postText(body: unknown): string {
  if (typeof body === 'string') return body
  // A bare number is shown as its digits; null, arrays or other values that aren't dictionaries
  // give an empty text.
  if (!isDictionary(body)) return typeof body === 'number' ? String(body) : ''
  // A `text` wins over the blocks even when it is empty: `{ text: '', blocks: ['a'] }` gives an
  // empty text.
  if (typeof body.text === 'string') return body.text
  // Blocks may be objects with a text or plain values. Empty ones go before joining, so they leave
  // no blank lines.
  return listOf(body.blocks)
    .map((block) => (isDictionary(block) ? textOf(block.text) : String(block ?? '')))
    .filter(Boolean)
    .join('\n')
}

export function postImages(body: unknown): XPostImage[] {
  if (!isDictionary(body)) return []
  return listOf(body.images).flatMap((image) => {
    // An image without an address can't be shown, so it is skipped while the others stay.
    if (!isDictionary(image) || typeof image.url !== 'string' || !image.url) return []
    const { url, w, h, mime } = image
    // Sizes and type are copied only if they have the right type. Spreading `false` adds nothing,
    // so a width of `'9'` leaves no `w` key at all.
    return {
      url,
      ...(typeof w === 'number' && { w }),
      ...(typeof h === 'number' && { h }),
      ...(typeof mime === 'string' && { mime }),
    }
  })
}
