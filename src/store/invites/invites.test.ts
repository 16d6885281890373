/*
 * Checks when the built-in invitation words give way to the server's, and how each status shapes a
 * record's two texts.
 */
import { expect, test } from 'vitest'
import { resolveInviteCopy } from './invite-copy'
import { inviteRecordView } from './invite-record-view'

const words = (segments: { text: string }[]) => segments.map(({ text }) => text).join('')

test('without words from the server the usual ones are said; what its words leave out stays away', () => {
  const usual = resolveInviteCopy(undefined, 50)
  expect(words(usual.redeemPerk)).toBe('填写好友的邀请码，你们各得 50 个小电池')
  expect(usual.tips?.lines).toHaveLength(2)
  // The empty segment drops out, the perk of [{}] has nothing left and falls back, and the note
  // and tips that aren't given stay empty.
  const own = resolveInviteCopy(
    { minePerk: [{ text: '' }, { text: '来吧', highlight: 1 }], redeemPerk: [{}] },
    50,
  )
  expect(own).toMatchObject({ minePerk: [{ text: '来吧', highlight: true }], note: '', tips: null })
  expect(own.redeemPerk).toEqual(usual.redeemPerk)
})

test.each([
  ['GRANTED', '3月5日 08:07', '+50'],
  ['FAILED', '3月5日 08:07 · 处理中', '+50'],
  ['SUPPRESSED', '3月5日 08:07 · 未发放', '未发放'],
  ['NEW', '3月5日 08:07 · 发放中', '+50'],
])('a record that is %s', (status, meta, amount) => {
  // A date and time without a zone is read as local time, so 08:07 is expected wherever the test
  // runs.
  const record = { id: '1', status, createdAt: '2024-03-05T08:07:00', rewardAmount: 50 }
  expect(inviteRecordView(record, false)).toEqual({ meta, amount })
})
