export type PostVisibility = 'public' | 'private' | 'selected'

export interface FriendCircleMedia {
  objectKey: string
  url: string
  mime?: string
  width?: number
  height?: number
}

export interface FriendCircleVisibleFriend {
  characterId: string
  virtualAccountId: string
  displayName: string
  avatarUrl?: string | null
}

export interface FriendCirclePost {
  postId: string
  /** Of the signal that made the post: the feed drops its local copy by it. */
  clientEventId?: string | null
  authorCharacterId: string
  authorVirtualAccountId: string
  authorCharacterType: string
  author: { displayName: string; characterName?: string; avatarUrl?: string | null }
  isMine: boolean
  /** The viewer may edit or delete the post and its comments. */
  canManage: boolean
  body: string
  media?: FriendCircleMedia[]
  visibilityMode?: PostVisibility
  /** Who may see a `selected` post; only its author is told. */
  visibleFriends?: FriendCircleVisibleFriend[]
  source?: string
  canRequestZhTranslation?: boolean
  zhTranslation?: string | null
  likedBy?: { characterId: string; displayName: string }[]
  likeCount?: number
  createdAt: string
  /** A character's own photo, which is made only when somebody looks at it. */
  imageStatus?: 'idle' | 'processing' | 'completed' | 'failed' | 'blocked'
  imageError?: string | null
  imageCaption?: string | null
  /** The making was lost. */
  imageStale?: boolean
}

export interface FriendCirclePostImageResult {
  status?: string
  item: FriendCirclePost | null
}

/** Of one character: absent means pictures, but none unasked. */
export interface FriendCircleImageSettings {
  imageEnabled?: boolean
  autoView?: boolean
}

export interface FriendCircleComment {
  commentId: string
  parentCommentId: string | null
  authorCharacterId: string
  author: { displayName: string }
  body: string
  createdAt: string
  source?: string
  canRequestZhTranslation?: boolean
  zhTranslation?: string | null
}

export interface FriendCircleFeedCursor {
  beforeCreatedAt: string
  beforePostId: string
}

export interface FriendCircleFeedRequest {
  limit?: number
  cursor?: FriendCircleFeedCursor | null
  scope?: 'all' | 'mine'
}

export interface FriendCircleFeedPage {
  items: FriendCirclePost[]
  nextCursor: FriendCircleFeedCursor | null
  hasMore: boolean
}

export interface FriendCircleFeedProfile {
  displayName: string
  avatarUrl?: string | null
  characterType?: string
}

/** Where nobody has a name. */
export const NAMELESS = 'Velmora'
export const POST_MAX_LENGTH = 1500
export const POST_MAX_IMAGES = 9
export const MOST_VISIBLE_FRIENDS = 12

export const authorNameOf = ({ author }: { author: { displayName?: string } }): string =>
  author.displayName?.trim() || NAMELESS
