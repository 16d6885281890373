/*
 * Sends the wishes for new posts, trends, search results and comments as signals. The public
 * methods only put a payload together; the private `submit` adds the app's id and the prefix of
 * the kind, and returns the acknowledgement. An optional `clientEventId` is passed through
 * unchanged.
 */
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { SignalAck } from '@/core/gateway/signal-types'

export const X_APP_ID = 'veridezi'

/** Why characters are to comment: somebody opened the post, asked for more, or wrote something. */
export type CommentTrigger = 'enter' | 'refresh' | 'after_user' | 'reply'

export interface CommentRequest {
  trigger?: CommentTrigger
  parentCommentId?: string
  userCommentBody?: string
  userAnchorCommentId?: string
}

/** Asks the server to write; what it wrote is told by a command and read afterwards. */
export class FeedActions {
  constructor(private readonly signal: Pick<SignalSubmitter, 'submit'>) {}

  submitPostGenerate(
    payload: { targetScope?: 'following' } = {},
    clientEventId?: string,
  ): Promise<SignalAck> {
    return this.submit('post_generate', payload, clientEventId)
  }

  submitTrendingGenerate(clientEventId?: string): Promise<SignalAck> {
    return this.submit('trending_generate', {}, clientEventId)
  }

  submitSearch(query: string, clientEventId?: string): Promise<SignalAck> {
    return this.submit('search', { query }, clientEventId)
  }

  submitTopicPosts(topicId: string, clientEventId?: string): Promise<SignalAck> {
    return this.submit('topic_posts', { topicId }, clientEventId)
  }

  submitCommentGenerate(
    postId: string,
    { trigger = 'enter', ...about }: CommentRequest = {},
    clientEventId?: string,
  ): Promise<SignalAck> {
    // Empty and absent details are left out: `{ parentCommentId: 'c1', userCommentBody: '' }` adds
    // only `parentCommentId`. The trigger was taken out beforehand and is `enter` when none is
    // given, so it is sent in any case.
    const given = Object.fromEntries(Object.entries(about).filter(([, value]) => value))
    return this.submit('comment_generate', { postId, trigger, ...given }, clientEventId)
  }

  /**
   * The kind gets its prefix here, so `search` goes out as `x.search`; callers pass it bare.
   */
  private submit(kind: string, payload: object, clientEventId?: string): Promise<SignalAck> {
    return this.signal.submit(X_APP_ID, `x.${kind}`, payload, clientEventId)
  }
}
