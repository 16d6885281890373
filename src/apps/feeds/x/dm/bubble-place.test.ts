/*
 * Checks the grouping class that every row of a short list gets, asked for index by index.
 */
import { expect, test } from 'vitest'
import { bubblePlace } from './bubble-place'

const row = (senderBloggerId: string, messageKind: 'text' | 'wechat_invite' = 'text') => ({
  senderBloggerId,
  messageKind,
})

test('bubbles of one sender stand together, a card between them parts them', () => {
  const places = (rows: ReturnType<typeof row>[]) => rows.map((_, index) => bubblePlace(rows, index))
  expect(places([row('a'), row('a'), row('a'), row('b')])).toEqual([
    'is-top',
    'is-middle',
    'is-bottom',
    'is-single',
  ])
  // The sender is the same throughout, but the card's kind differs from both neighbours, so
  // neither side joins.
  expect(places([row('a'), row('a', 'wechat_invite'), row('a')])).toEqual(Array(3).fill('is-single'))
})
