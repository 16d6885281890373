import type { XComment } from '../data/x-records'

export interface XCommentNode {
  comment: XComment
  children: XCommentNode[]
}

/** Threads newest first, the answers in them oldest first. One whose parent isn't here begins a thread. */
export function buildCommentTree(comments: readonly XComment[]): XCommentNode[] {
  const nodes = new Map(
    comments.map((comment) => [comment.commentId, { comment, children: [] } as XCommentNode]),
  )
  const roots: XCommentNode[] = []
  for (const node of nodes.values()) {
    const parent = nodes.get(node.comment.parentCommentId ?? '')
    if (parent) parent.children.push(node)
    else roots.push(node)
  }
  const byTime = (a: XCommentNode, b: XCommentNode) =>
    Date.parse(a.comment.createdAt) - Date.parse(b.comment.createdAt)
  for (const { children } of nodes.values()) children.sort(byTime)
  return roots.sort((a, b) => byTime(b, a))
}
