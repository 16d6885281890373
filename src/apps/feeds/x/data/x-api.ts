/*
 * Makes the app's requests under `/v1/x/`. `ask` sends one and throws when it is refused; `call`
 * gives back the parsed fields under a type that the caller names but nobody checks. The exported
 * functions supply path and label and pick out what they need. Lists pass through `listOf`, and
 * the invitation is read from the raw text with checks of its own.
 */
import { assertTextsSendable } from '@/core/guard/save-guards'
import { isForPeople } from '@/core/error-texts'
import { callApi, type ApiAnswer, type ApiCall } from '@/platform/call-api'
import { readWechatInviteResponse } from './read-wechat-invite'
import type {
  XBlogger,
  XComment,
  XDmConversation,
  XDmMessage,
  XPost,
  XPostImage,
  XTrendingTopic,
} from './x-records'

export const X_PAGE_SIZE = 20

type Query = ApiCall['query']

/**
 * Thrown by `ask` for a refusal. `fetchMyBlogger` tells it from other errors by its `status`.
 */
export interface XRequestError extends Error {
  status: number
  /** What the server said. */
  reason?: string
}

interface Request extends Pick<ApiCall, 'method' | 'query' | 'body' | 'once'> {
  /** Begins the message of a refusal. */
  label: string
}

async function ask(path: string, { label, query = {}, ...request }: Request): Promise<ApiAnswer> {
  // Only empty strings are taken out here; an undefined value goes on to `callApi`.
  const given = Object.fromEntries(Object.entries(query).filter(([, value]) => value !== ''))
  const answer = await callApi(`/v1/x/${path}`, { ...request, query: given })
  const { ok, status, text, fields } = answer
  if (ok) return answer
  // The one may be a code, and the other its words.
  const said = [fields.error, fields.message].filter((each) => typeof each === 'string')
  // The first text meant for people wins, else the first text of either field; with neither,
  // `reason` is undefined. The status and the raw answer stand in the error's message, as in
  // `fetch_post_failed: 404 ...`.
  const reason = said.find(isForPeople) ?? said[0]
  throw Object.assign(new Error(`${label}_failed: ${status} ${text}`), { status, reason }) as XRequestError
}

/** One request of the app; an answer that isn't JSON counts as empty. */
const call = async <Answer>(path: string, request: Request): Promise<Answer> =>
  (await ask(path, request)).fields as Answer

/**
 * Anything but an array becomes an empty list, so callers can loop without checking.
 */
const listOf = <Item>(items: Item[] | undefined): Item[] => (Array.isArray(items) ? items : [])
/**
 * Keeps an id within one segment of the path: `a/b` becomes `a%2Fb`.
 */
const id = encodeURIComponent

/** Posts come newest first; the next page begins before the last one's time. */
async function postPage(path: string, label: string, query: Query = {}): Promise<XPost[]> {
  // The caller's query is spread last, so its limit replaces the default. A limit given explicitly
  // as undefined would replace it too.
  const answer = await call<{ posts?: XPost[] }>(path, { label, query: { limit: X_PAGE_SIZE, ...query } })
  return listOf(answer.posts)
}

/**
 * For the next page, callers pass the `createdAt` of the last post they hold as `before`.
 */
export const fetchTimeline = (query: { limit?: number; before?: string; feed?: 'following' } = {}) =>
  postPage('timeline', 'fetch_timeline', query)
export const fetchBloggerPosts = (bloggerId: string, before?: string) =>
  postPage(`bloggers/${id(bloggerId)}/posts`, 'fetch_blogger_posts', { before })
export const fetchTopicPosts = (topicId: string, before?: string) =>
  postPage(`topics/${id(topicId)}/posts`, 'fetch_topic_posts', { before })
export const fetchSearchPosts = (searchId: string, before?: string) =>
  postPage(`search/sessions/${id(searchId)}/posts`, 'fetch_search_posts', { before })

/**
 * Undefined when the answer holds no post; a refusal throws instead.
 */
export async function fetchPost(postId: string): Promise<XPost | undefined> {
  return (await call<{ post?: XPost }>(`posts/${id(postId)}`, { label: 'fetch_post' })).post
}

/**
 * The server's answer is dropped, so whoever wants to show the new post has to fetch it.
 */
export async function createPost(post: { text: string; images?: XPostImage[] }): Promise<void> {
  await call('posts', { label: 'create_post', method: 'POST', body: post, once: true })
}

export async function deletePost(postId: string): Promise<void> {
  await call(`posts/${id(postId)}`, { label: 'delete_post', method: 'DELETE' })
}

/** Likes it, or no longer. */
export const toggleLike = (postId: string) =>
  call<{ liked: boolean; likeCount: number }>(`posts/${id(postId)}/like`, {
    label: 'like_post',
    method: 'POST',
  })

export const toggleFavorite = (postId: string) =>
  call<{ favorited: boolean; favoriteCount: number }>(`posts/${id(postId)}/favorite`, {
    label: 'favorite_post',
    method: 'POST',
  })

export async function fetchComments(postId: string): Promise<XComment[]> {
  // One request for up to 100 comments; unlike the posts, they have no further pages here.
  const request = { label: 'fetch_comments', query: { limit: 100 } }
  return listOf((await call<{ comments?: XComment[] }>(`posts/${id(postId)}/comments`, request)).comments)
}

/**
 * The parent has to be stated, even if it is null. Both fields of the answer are optional, so
 * callers must cope without the new comment.
 */
export const createComment = (postId: string, comment: { body: string; parentCommentId: string | null }) =>
  call<{ comment?: XComment; commentCount?: number }>(`posts/${id(postId)}/comments`, {
    label: 'create_comment',
    method: 'POST',
    body: comment,
    once: true,
  })

export async function fetchTrending(): Promise<XTrendingTopic[]> {
  return listOf((await call<{ topics?: XTrendingTopic[] }>('trending', { label: 'fetch_trending' })).topics)
}

export async function fetchBlogger(bloggerId: string): Promise<XBlogger | null> {
  // An answer without a blogger gives null, but a refusal throws, unlike in `fetchMyBlogger`.
  const { blogger } = await call<{ blogger?: XBlogger }>(`bloggers/${id(bloggerId)}`, {
    label: 'fetch_blogger',
  })
  return blogger ?? null
}

export async function setFollowing(bloggerId: string, follow: boolean): Promise<void> {
  // Following names the blogger in the body, unfollowing in the path.
  if (follow) await call('follows', { label: 'follow', method: 'POST', body: { bloggerId } })
  else await call(`follows/${id(bloggerId)}`, { label: 'unfollow', method: 'DELETE' })
}

/** The account of the identity that the user acts as; null when there is none. */
export async function fetchMyBlogger(): Promise<XBlogger | null> {
  try {
    return (await call<{ blogger?: XBlogger }>('me/blogger', { label: 'fetch_me' })).blogger ?? null
  } catch (error) {
    // A refusal carries a `status` and counts as having no account. Errors without one, such as a
    // bug in this code, go on to the caller.
    if (error instanceof Error && 'status' in error) return null
    throw error
  }
}

/**
 * For the picture, null is a value of its own and differs from leaving the field out.
 */
export async function updateMyProfile(changes: {
  displayName?: string
  bio?: string
  avatarUrl?: string | null
}): Promise<void> {
  await call('me/profile', { label: 'update_me_profile', method: 'PATCH', body: changes })
}

interface DmConversations {
  conversations: XDmConversation[]
  meBloggerId: string
}

export async function fetchDmConversations(
  query: { before?: string; limit?: number; peerBloggerId?: string } = {},
): Promise<DmConversations> {
  const answer = await call<DmConversations>('dm/conversations', { label: 'fetch_dm_conversations', query })
  // Only the list is made certain; `meBloggerId` is passed on as it came.
  return { ...answer, conversations: listOf(answer.conversations) }
}

/**
 * Pages run the other way than for conversations: `after` asks for what follows, where those take
 * `before`.
 */
export async function fetchDmMessages(
  conversationId: string,
  query: { after?: string; limit?: number } = {},
): Promise<{ messages: XDmMessage[]; meBloggerId: string }> {
  const path = `dm/conversations/${id(conversationId)}/messages`
  const answer = await call<{ messages: XDmMessage[]; meBloggerId: string }>(path, {
    label: 'fetch_dm_messages',
    query,
  })
  return { ...answer, messages: listOf(answer.messages) }
}

export async function sendDm(message: { peerBloggerId: string; body: string }): Promise<XDmMessage> {
  // Runs before the request, so a text that it rejects by throwing is never sent.
  assertTextsSendable(message.body)
  // `as const` is needed because the object is built apart from the call; otherwise `method` would
  // widen to a plain string.
  const request = { label: 'send_dm', method: 'POST' as const, body: message, once: true }
  return (await call<{ message: XDmMessage }>('dm/messages', request)).message
}

export async function editDm(messageId: string, body: string): Promise<void> {
  assertTextsSendable(body)
  await call(`dm/messages/${id(messageId)}`, { label: 'edit_dm', method: 'PATCH', body: { body } })
}

export async function deleteDm(messageId: string): Promise<void> {
  await call(`dm/messages/${id(messageId)}`, { label: 'delete_dm', method: 'DELETE' })
}

/** Asks a blogger to become a friend in the chat app. */
export async function requestWechatInvite(
  conversationId: string,
  clientEventId?: string,
): Promise<XDmMessage> {
  // Uses `ask` rather than `call`, because the reader needs the raw text to check it and to quote
  // it in errors. The request is marked `once` only when no event id goes with it.
  const { text } = await ask(`dm/conversations/${id(conversationId)}/wechat-invite`, {
    label: 'request_wechat_invite',
    method: 'POST',
    body: clientEventId ? { clientEventId } : {},
    once: !clientEventId,
  })
  return readWechatInviteResponse(text)
}

/**
 * Pairs event id and `once` as in `requestWechatInvite`, but its answer isn't checked: both
 * messages are only assumed to be there.
 */
export const acceptWechatInvite = (messageId: string, clientEventId?: string) =>
  call<{ message: XDmMessage; ack: XDmMessage }>(`dm/messages/${id(messageId)}/accept`, {
    label: 'accept_wechat_invite',
    method: 'POST',
    body: clientEventId ? { clientEventId } : {},
    once: !clientEventId,
  })

/** A lost mark only leaves the dot until the next look. */
export function markDmConversationRead(conversationId: string): void {
  // Nobody waits for this call, so its failure has to be caught here, or it would surface as an
  // unhandled rejection.
  call(`dm/conversations/${id(conversationId)}/read`, { label: 'read_dm', method: 'POST' }).catch(
    () => undefined,
  )
}
