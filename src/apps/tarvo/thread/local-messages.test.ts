/*
 * Checks how local messages are paired with server copies, and which rows and time stamps come out
 * of both. The helpers build messages with equal text, so ids, times and seen ids decide each
 * match.
 */
import { expect, test } from 'vitest'
import { reconcileLocalThreadMessages, threadRows, type LocalThreadMessage } from './local-messages'

/**
 * Seconds past 59 roll over: `at(700)` is 10:11:40 UTC.
 */
const at = (seconds: number) => new Date(Date.UTC(2026, 4, 1, 10, 0, seconds)).toISOString()
const local = (more: Partial<LocalThreadMessage>): LocalThreadMessage => ({
  id: 'local:1',
  serverId: '',
  body: '多放葱',
  createdAt: at(10),
  seenIds: [],
  clientEventId: 'event',
  unconfirmed: true,
  failText: '请重试',
  ...more,
})
const copy = (id: string, seconds: number, body = '多放葱') => ({
  id,
  sender: 'buyer',
  body,
  createdAt: at(seconds),
})

test('a send that may have arrived is confirmed by its copy, or taken back', () => {
  // Written at second 10 with two seconds of slack, the message accepts copies from second 8 on: 5
  // is too early, 9 fits.
  const found = reconcileLocalThreadMessages([local({})], [copy('early', 5), copy('mine', 9)])
  expect(found).toMatchObject({ kept: [{ serverId: 'mine', unconfirmed: false }], hasConfirmed: true })
  // Second 11 would fit, but `seenIds` rules this copy out.
  const lost = reconcileLocalThreadMessages([local({ seenIds: ['old'] })], [copy('old', 11)])
  expect(lost).toMatchObject({ kept: [], takenBack: { body: '多放葱' } })
})

test('two equal messages find two copies', () => {
  const { kept } = reconcileLocalThreadMessages(
    [local({}), local({ id: 'local:2' })],
    [copy('a', 10), copy('b', 11)],
  )
  expect(kept.map(({ serverId }) => serverId)).toEqual(['a', 'b'])
})

test('own rows keep their identity, show their edit and share a time stamp for five minutes', () => {
  const rows = threadRows(
    [copy('a', 0), copy('gone', 1), copy('b', 299, '不要葱'), copy('c', 599)],
    [local({ serverId: 'a' }), local({ id: 'local:2', createdAt: at(700) })],
    { b: { body: '少放葱', editedAt: at(400) } },
    new Set(['gone']),
  )
  // The first row takes its local time, second 10. Then 299 - 10 = 289 seconds gives no stamp, 599
  // - 299 = 300 gives one, and 700 - 599 = 101 gives none.
  expect(rows.map(({ id, body, stamp }) => [id, body, stamp !== ''])).toEqual([
    ['local:1', '多放葱', true],
    ['b', '少放葱', false],
    ['c', '多放葱', true],
    ['local:2', '多放葱', false],
  ])
})
