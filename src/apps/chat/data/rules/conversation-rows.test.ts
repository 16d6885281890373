/*
 * Covers the conversation list: how rows are sorted, how a single changed row is put back, and
 * which title and preview line a row shows. The two ways of ordering are held against each other,
 * so a change to one of them has to be matched in the other.
 */
import { expect, test } from 'vitest'
import { fakeRow } from '../fake-chat'
import { replaceConversationRow, sortConversationRows } from './conversation-order'
import type { ConversationSummary } from './conversation-summary'
import { conversationPreviewWithAlert, conversationTitle } from './conversation-texts'

test('pinned rows lead, then time and order decide, then the order they had', () => {
  const named = (conversationLocalId: string, n: number, more: Partial<ConversationSummary> = {}) =>
    fakeRow(n, { conversationLocalId, ...more })
  // The three ties share a time, so the message order decides. "10" leads "9" because orders
  // compare as numbers, not as text; "1e9" is not made of digits only, counts as no order and
  // comes last of the three.
  const rows = [
    named('empty', 1, { lastMessageAt: '', sortMessageOrder: null }),
    named('tie 9', 5, { sortMessageOrder: '9' }),
    named('tie 10', 5, { sortMessageOrder: '10' }),
    named('tie none', 5, { sortMessageOrder: '1e9' }),
    named('newest', 6),
    named('pinned', 2, { pinnedAt: 't' }),
  ]
  expect(sortConversationRows(rows).map((row) => row.conversationLocalId)).toEqual([
    'pinned',
    'newest',
    'tie 10',
    'tie 9',
    'tie none',
    'empty',
  ])
})

test('a changed row lands where sorting the whole list would put it', () => {
  // The three equal rows matter: among ties the changed row must stay where a stable sort leaves
  // it, not merely next to its equals.
  const rows = sortConversationRows(
    [9, 7, 7, 7, 3, 1].map((n, index) => fakeRow(n, { conversationLocalId: `c${index}` })),
  )
  for (const index of rows.keys()) {
    // These values reach both ends of the list, the gaps and the ties.
    for (const n of [0, 1, 2, 7, 8, 10]) {
      for (const pinnedAt of [null, 't']) {
        // The row keeps its own id, so that a wrong place among equal rows shows up in the
        // comparison.
        const changed = { ...fakeRow(n, { pinnedAt }), conversationLocalId: `c${index}` }
        const expected = sortConversationRows(rows.map((row, at) => (at === index ? changed : row)))
        expect(replaceConversationRow(rows, index, changed)).toEqual(expected)
      }
    }
  }
})

const group = { conversationKind: 'group' } as const

// Sixty letters of member names are cut to 48 and get an ellipsis. A remark beats the name and
// also hides the mark of a deleted friend.
test.each([
  [{ ...group, groupName: ' 周末 ', groupMemberNamesPreview: 'a' }, '周末'],
  [{ ...group, groupMemberNamesPreview: 'x'.repeat(60) }, `${'x'.repeat(48)}…`],
  [group, '群聊'],
  [{ directPeerDisplayName: '小雨', directPeerDeleted: true }, '小雨（已删除）'],
  [{ directPeerDisplayName: '小雨', directPeerDeleted: true, directPeerWechatRemark: '雨' }, '雨'],
  [{ lastSenderDisplayName: '阿远' }, '阿远'],
  [{}, '聊天'],
])('the title of %o is %s', (fields, title) => {
  expect(conversationTitle(fakeRow(1, fields))).toBe(title)
})

// A speaker is named only in groups, and only when there is a text that somebody said. An alert is
// taken off the front of the line, and a long preview is cut to 160 without an ellipsis.
test.each([
  [{ lastSide: 'user' }, null, 'text 1'],
  [{ ...group, lastSide: 'user' }, null, '你：text 1'],
  [{ ...group, lastSenderDisplayName: ' ' }, null, '对方：text 1'],
  [{ ...group, lastSenderDisplayName: 'a', lastSenderDeleted: true }, null, '已删除的角色：text 1'],
  [{ ...group, lastSide: 'system' }, null, 'text 1'],
  [{ ...group, lastSide: 'user', isSystemLine: true }, null, 'text 1'],
  [{ ...group, lastSide: 'user', lastPreview: '' }, null, ''],
  [{ lastPreview: '[未读][语音留言]' }, '[未读]', '[语音留言]'],
  [{ lastPreview: '[未接通话][语音通话]' }, '[未接通话]', '[语音通话]'],
  [{ lastPreview: 'x'.repeat(200) }, null, 'x'.repeat(160)],
] as const)('the line of %o', (fields, alert, text) => {
  expect(conversationPreviewWithAlert(fakeRow(1, fields))).toEqual({ alert, text })
})
