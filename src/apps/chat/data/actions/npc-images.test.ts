/*
 * Checks, on a fake clock, how character pictures are followed while they are made or made again,
 * and which answer wins when two meet. Messages are put in a fake chat's store, the clock is moved
 * on, and the tests count the reads of `fetchMessageOne` and look at the metadata left in the
 * store.
 */
import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createFakeChat, fakeMessage } from '../fake-chat'
import type { ChatMessage } from '../rules/chat-message'
import { findStoredMessage, mergeIntoStore, writeMessages } from '../stored-messages'
import type { ChatContext } from './context'
import { noteEnteredGeneratingNpcImages, resendNpcImage } from './npc-images'

const fetchMessageOne = vi.fn<() => Promise<ChatMessage | null>>()
let chat: ChatContext

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 4, 1) })
  fetchMessageOne.mockReset()
  chat = createFakeChat({ fetchMessageOne })
})
afterEach(() => void vi.useRealTimers())

const photo = (n: number, metadata: object) => fakeMessage(n, { messageKind: 'image', metadata })
const making = { imageGenerateStatus: 'processing' }
const done = { imageGenerateStatus: 'completed', imageUrl: '/a.svg' }
/**
 * A function and not a constant, so that the start time is taken from the fake clock of the
 * running test.
 */
const resending = (requestId = 'r1') => ({
  ...done,
  imageResendStatus: 'processing',
  imageResendStartedAt: new Date().toISOString(),
  imageResendRequestId: requestId,
})
const metadata = (n: number) => findStoredMessage(chat.store, `m${n}`)?.metadata

test('each picture in the making is read every two seconds until it is there, through failures', async () => {
  const shown = [photo(1, making), photo(2, done), photo(3, making)]
  writeMessages(chat.store, 'c', shown)
  noteEnteredGeneratingNpcImages(chat, 'c', shown)
  // The second call must add nothing: a message that already has a follow-up token is passed over,
  // or the count below would differ.
  noteEnteredGeneratingNpcImages(chat, 'c', shown)
  fetchMessageOne.mockRejectedValue(new Error('offline'))
  await vi.advanceTimersByTimeAsync(4000)
  // Ticks at 2 s and 4 s for two pictures make four reads; the finished picture 2 is not read, and
  // the rejections do not stop the intervals.
  expect(fetchMessageOne).toHaveBeenCalledTimes(4)

  // The intervals fire in the order they were started, so the first answer goes to picture 1 and
  // the second to picture 3.
  fetchMessageOne.mockResolvedValueOnce(photo(1, done)).mockResolvedValueOnce(photo(3, making))
  await vi.advanceTimersByTimeAsync(2000)
  expect(metadata(1)).toEqual(done)
  // Picture 3 is finished from outside. Its next tick finds nothing left to watch and ends the
  // follow-up without a read.
  mergeIntoStore(chat.store, 'c', [photo(3, done)])
  fetchMessageOne.mockClear()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(fetchMessageOne).not.toHaveBeenCalled()
  expect(chat.npcImageResendFollowUps.size).toBe(0)
})

test('a resend is followed for three minutes, with one last look', async () => {
  writeMessages(chat.store, 'c', [photo(1, done)])
  // The answer has no `messageKind`, so it is treated as a patch: the stored body stays and the
  // metadata changes.
  const answer = { id: 'm1', conversationLocalId: 'c', metadata: resending() }
  chat.api.resendNpcImage = async () => answer
  expect(await resendNpcImage(chat, 'm1', true, 'code')).toBe(answer)
  expect(findStoredMessage(chat.store, 'm1')).toMatchObject({ body: 'text 1', metadata: answer.metadata })

  fetchMessageOne.mockResolvedValue(photo(1, answer.metadata))
  await vi.advanceTimersByTimeAsync(179_000)
  // With a tick every 15 s the eleventh read falls at 165 s. The twelfth, at 180 s, reaches the
  // limit, reads once more and stops the interval.
  expect(fetchMessageOne).toHaveBeenCalledTimes(11)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(fetchMessageOne).toHaveBeenCalledTimes(12)
})

test('a late answer does not undo a picture that has come in meanwhile', async () => {
  writeMessages(chat.store, 'c', [photo(1, {})])
  chat.api.resendNpcImage = async () => {
    // The other picture arrives while the request is under way, so the store differs from what was
    // there before it.
    mergeIntoStore(chat.store, 'c', [photo(1, done)])
    return photo(1, { imageGenerateStatus: 'completed', imageUrl: '/older.svg' })
  }
  expect(await resendNpcImage(chat, 'm1')).toMatchObject({ metadata: done })
  expect(metadata(1)).toEqual(done)
})

test('an agreed resend that the store does not know yet is taken in and looked at once', async () => {
  writeMessages(chat.store, 'c', [photo(1, done)])
  fetchMessageOne.mockResolvedValue(null)
  chat.api.resendNpcImage = async () => {
    // This change during the request makes the plain rule refuse the answer, and only the
    // confirmed rule lets it in.
    mergeIntoStore(chat.store, 'c', [photo(1, { ...done, seen: true })])
    return photo(1, resending())
  }
  await resendNpcImage(chat, 'm1', true)
  expect(metadata(1)).toMatchObject({ imageResendStatus: 'processing' })
  // No time has passed on the clock, so this read is the immediate tick and not one of the
  // interval's.
  expect(fetchMessageOne).toHaveBeenCalledTimes(1)
})
