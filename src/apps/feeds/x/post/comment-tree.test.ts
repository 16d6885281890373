/*
 * Checks how comments are nested and ordered, and how fresh posts are merged into shown ones.
 */
import { expect, test } from 'vitest'
import type { XPost } from '../data/x-records'
import { mergePosts } from '../feed/merge-posts'
import { buildCommentTree, type XCommentNode } from './comment-tree'

/**
 * Comments differ in time by their minute alone, so the minute decides the order.
 */
const comment = (commentId: string, minute: string, parentCommentId: string | null = null) => ({
  commentId,
  parentCommentId,
  bloggerId: 'b',
  blogger: { displayName: '' },
  body: '',
  createdAt: `2026-03-20T10:${minute}:00Z`,
})
/**
 * Each node becomes its id followed by the outlines of its answers.
 */
const outline = (nodes: XCommentNode[]): unknown[] =>
  nodes.map(({ comment: { commentId }, children }) => [commentId, ...outline(children)])

test('threads are newest first, answers oldest first', () => {
  const comments = [
    comment('t1', '00'),
    comment('t2', '30'),
    comment('c2', '05', 't1'),
    comment('c1', '01', 't1'),
    comment('lost', '02', 'gone'),
  ]
  // The parent of lost isn't in the list, so it stands as a thread: minutes 30, 02 and 00 order
  // the threads, while c1 at 01 comes before c2 at 05.
  expect(outline(buildCommentTree(comments))).toEqual([['t2'], ['lost'], ['t1', ['c1'], ['c2']]])
})

test('new posts come in only at the top, changed ones anywhere', () => {
  const post = (postId: string, likeCount = 0) => ({ postId, likeCount }) as XPost
  const shown = [post('a'), post('b')]
  const fresh = [post('n'), post('b', 5)]
  expect(mergePosts(shown, fresh, true)).toEqual([post('n'), post('a'), post('b', 5)])
  expect(mergePosts(shown, fresh, false)).toEqual([post('a'), post('b', 5)])
})
