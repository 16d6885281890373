/** What the field above the keyboard writes: a comment, an answer to one, or a change of one. */
export interface ReplyRequest {
  postId: string
  /** Answered or edited; null for a comment on the post itself. */
  parentCommentId: string | null
  targetName: string
  mode: 'reply' | 'edit'
  initialBody: string
}
