import { expect, test } from 'vitest'
import type { WishDraft } from '../wish-draft'
import { wishRecordFromDraft, wishRecordName, wishRecordTimeLabel, wishRecordTimeText } from './wish-record'

const now = new Date(2026, 5, 15, 9, 0)

test.each([
  [new Date(2026, 5, 15, 0, 3), '今天 00:03出现'],
  [new Date(2026, 5, 14, 21, 7), '昨天 21:07出现'],
  [new Date(2026, 2, 5), '3月5日出现'],
  [new Date(2025, 11, 31), '2025年12月31日出现'],
  [new Date(2026, 5, 16), '6月16日出现'],
])('%s', (date, label) => {
  expect(wishRecordTimeLabel(date.toISOString(), now)).toBe(label)
})

test('somebody who is still on the way has no name and no time yet', () => {
  const draft: WishDraft = {
    id: 'd',
    status: 'pending',
    displayName: '',
    structuredProfile: {},
    createdAt: 'soon',
  }
  const unnamed = wishRecordFromDraft(draft, [])
  expect([wishRecordName(unnamed), wishRecordTimeText(unnamed)]).toEqual(['神秘角色', '正在出现'])
  const named = wishRecordFromDraft({ ...draft, displayName: ' 林夏 ' }, [])
  expect([wishRecordName(named), wishRecordTimeText(named)]).toEqual(['林夏', ''])
})
