/*
 * Turns what the user does in the friend circle into signals. Each public method shapes a payload
 * and hands it to `send`, which adds the app id and the prefix, so `post.like` goes out as
 * `friendcircle.post.like`. The class holds nothing but the submitter, and callers receive its
 * acknowledgement promise unchanged.
 */
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { SignalAck, SignalSubmitOptions } from '@/core/gateway/signal-types'
import { FRIENDCIRCLE_APP_ID } from './friendcircle-api'
import type { FriendCircleMedia, PostVisibility } from './friendcircle-records'

/**
 * Only `body` is required. `createPost` treats a missing visibility as `public` and missing lists
 * as empty, and it sends the two id lists only when the visibility is `selected`.
 */
export interface NewPost {
  body: string
  images?: Pick<FriendCircleMedia, 'objectKey' | 'url' | 'mime'>[]
  /** What a character sees in the pictures. */
  imageSummary?: string
  visibilityMode?: PostVisibility
  selectedFriendCharacterIds?: string[]
  selectedFriendVirtualAccountIds?: string[]
}

/** Everything that the user can do in the friend circle. */
export class FriendCircleActions {
  /**
   * Asks for `submit` alone, so any object with that method will do.
   */
  constructor(private readonly signal: Pick<SignalSubmitter, 'submit'>) {}

  /** Waits for a lost connection; everything else fails at once without one. */
  createPost(post: NewPost, clientEventId?: string): Promise<SignalAck> {
    const { body, images = [], imageSummary = '', visibilityMode = 'public' } = post
    const { selectedFriendCharacterIds = [], selectedFriendVirtualAccountIds = [] } = post
    // Optional fields are spread in only when they matter: `images.length && …` is 0 for an empty
    // list, and spreading 0 adds nothing, so a summary without images is dropped too. A public
    // text post is just `{ body }`, a `private` one adds `visibilityMode`, and a `selected` one
    // adds both id lists as well, even when they are empty.
    const payload = {
      body,
      ...(images.length && { images, imageSummary }),
      ...(visibilityMode !== 'public' && { visibilityMode }),
      ...(visibilityMode === 'selected' && { selectedFriendCharacterIds, selectedFriendVirtualAccountIds }),
    }
    return this.send('post.create', payload, clientEventId, { mode: 'resilient', once: true })
  }

  /**
   * The argument itself becomes the payload, as in the other methods that take an object.
   */
  editPost(change: { postId: string; body: string }, clientEventId?: string): Promise<SignalAck> {
    return this.send('post.edit', change, clientEventId)
  }

  deletePost(postId: string, clientEventId?: string): Promise<SignalAck> {
    return this.send('post.delete', { postId }, clientEventId)
  }

  likePost(postId: string, clientEventId?: string): Promise<SignalAck> {
    return this.send('post.like', { postId }, clientEventId)
  }

  unlikePost(postId: string, clientEventId?: string): Promise<SignalAck> {
    return this.send('post.unlike', { postId }, clientEventId)
  }

  /**
   * Comments and replies pass `once` like a new post, but without its `resilient` mode; edits,
   * deletes and likes pass no options.
   */
  commentPost(comment: { postId: string; body: string }, clientEventId?: string): Promise<SignalAck> {
    return this.send('post.comment', comment, clientEventId, { once: true })
  }

  replyComment(
    reply: { postId: string; parentCommentId: string; body: string },
    clientEventId?: string,
  ): Promise<SignalAck> {
    return this.send('comment.reply', reply, clientEventId, { once: true })
  }

  editComment(
    change: { postId: string; commentId: string; body: string },
    clientEventId?: string,
  ): Promise<SignalAck> {
    return this.send('comment.edit', change, clientEventId)
  }

  deleteComment(comment: { postId: string; commentId: string }, clientEventId?: string): Promise<SignalAck> {
    return this.send('comment.delete', comment, clientEventId)
  }

  /** Asks the characters to go on talking below a post. */
  continueComment(post: { postId: string }, clientEventId?: string): Promise<SignalAck> {
    return this.send('continue_comment.request', post, clientEventId)
  }

  /**
   * A missing event id or missing options are passed on as undefined, which leaves their handling
   * to `submit`.
   */
  private send(
    kind: string,
    payload: object,
    clientEventId?: string,
    options?: SignalSubmitOptions,
  ): Promise<SignalAck> {
    return this.signal.submit(FRIENDCIRCLE_APP_ID, `friendcircle.${kind}`, payload, clientEventId, options)
  }
}
