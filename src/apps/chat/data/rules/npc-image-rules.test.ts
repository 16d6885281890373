/*
 * Pins down which copy of a picture message wins when a resend's answer, a pushed update or a poll
 * meets the stored one. The rules compare `before` and `stored` by identity, so it matters whether
 * a test reuses an object or builds an equal one. The time is passed in, which keeps the results
 * independent of the clock.
 */
import { expect, test } from 'vitest'
import {
  isImageResendFresh,
  mayAcceptResendPoll,
  mayApplyMessageUpdate,
  mayReplaceNpcImage,
  mayReplaceNpcImageConfirmed,
} from './npc-image-rules'

const copy = (metadata: Record<string, string>) => ({ metadata })
const picture = { imageUrl: '/a.png', imageGenerateStatus: 'completed' }
const running = { imageResendStatus: 'processing' }

// With null for `before`, the shortcut for an unchanged copy can't apply, so each row reaches the
// metadata checks. Once the stored copy has a request id, only an answer without one gets through.
test.each([
  ['the picture would vanish', picture, {}, false],
  ['the picture would change', picture, { imageUrl: '/b.png' }, false],
  ['the same picture', picture, { imageUrl: '/a.png' }, true],
  [
    'still generating after a failure',
    { imageGenerateStatus: 'failed' },
    { imageGenerateStatus: 'processing' },
    false,
  ],
  ['finished after generating', { imageGenerateStatus: 'processing' }, picture, true],
  ['another request', { imageResendRequestId: '1' }, { imageResendRequestId: '2' }, false],
  ['a request already shown', { imageResendRequestId: '1' }, { imageResendRequestId: '1' }, false],
  ['running, where no resend is known', {}, running, false],
  ['running, where one is known', { imageResendRequestId: '1' }, running, true],
])('a resend answer: %s', (_case, stored, incoming, expected) => {
  expect(mayReplaceNpcImage(null, copy(stored), copy(incoming))).toBe(expected)
})

test('the copy from before the request always gives way', () => {
  // The same object in both places means that nothing came in since the request, so even an empty
  // answer may take the picture away.
  const before = copy(picture)
  expect(mayReplaceNpcImage(before, before, copy({}))).toBe(true)
  expect(mayReplaceNpcImage(before, null, copy({}))).toBe(true)
  expect(mayReplaceNpcImage(before, before, null)).toBe(false)
})

test('a confirmed resend may come in running, unless the pictures differ', () => {
  const before = copy({})
  // The strict rule refuses this answer because it has no picture; the confirmed one accepts it
  // because a missing address is no conflict.
  expect(mayReplaceNpcImageConfirmed(before, copy(picture), copy(running))).toBe(true)
  expect(mayReplaceNpcImageConfirmed(before, copy(picture), copy({ ...running, imageUrl: '/b.png' }))).toBe(
    false,
  )
  expect(
    mayReplaceNpcImageConfirmed(
      before,
      copy({ imageResendRequestId: '1' }),
      copy({ imageResendRequestId: '2' }),
    ),
  ).toBe(false)
})

test('a pushed update is held back only while it says that a resend runs', () => {
  expect(mayApplyMessageUpdate(copy(picture), copy(running))).toBe(false)
  // Another picture passes here, since without a running resend the comparison is skipped.
  expect(mayApplyMessageUpdate(copy(picture), copy({ imageUrl: '/b.png' }))).toBe(true)
})

test('a resend counts for three minutes, and for as long as it runs when its start is unknown', () => {
  const startedAt = '2026-05-01T10:00:00.000Z'
  const resend = { ...running, imageResendStartedAt: startedAt }
  const later = (seconds: number) => Date.parse(startedAt) + seconds * 1000
  expect(isImageResendFresh(resend, later(179))).toBe(true)
  expect(isImageResendFresh(resend, later(181))).toBe(false)
  // A missing start parses to NaN, which counts as fresh at any time.
  expect(isImageResendFresh(running, later(9999))).toBe(true)
  // A poll works the other way round: a fetched copy that is still fresh is turned away.
  expect(mayAcceptResendPoll(copy(resend), copy(resend), later(179))).toBe(false)
  expect(mayAcceptResendPoll(copy(resend), copy(resend), later(181))).toBe(true)
})
