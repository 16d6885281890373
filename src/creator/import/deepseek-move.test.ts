/*
 * Tests the chat move through its composable, with a fake `fetch` and a fake clock, so that
 * pairing, polling and progress run without a server or real waiting. `answers` maps the last part
 * of an address to a reply, and the tests change it midway to play a server that changes its mind.
 */
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useDeepseekMove } from './use-deepseek-move'

// Requests are refused before `fetch` without a token, so one has to be there.
vi.mock('@/core/session/access', () => ({ getAccessToken: () => 'token' }))

const scope = { end: (): void => undefined }
const session = { id: 's', title: '夜谈', status: '', messageCount: 4, writtenCount: 0, totalCount: 4 }
const status = (state: string) => ({ sessions: [{ ...session, status: state }], conversationLocalId: 'c' })
let answers: Record<string, object | number>
/**
 * A number in `answers` is a refusal with that status, and a name without an entry succeeds with
 * {}, as `start` does here. The code 'odd' has no text of its own, which brings out the fallback
 * messages.
 */
const fetched = vi.fn((address: string) => {
  const name = address.split('/').at(-1)!
  const answer = answers[name] ?? {}
  const isRefusal = typeof answer === 'number'
  return Promise.resolve(
    new Response(isRefusal ? '{"error":"odd"}' : JSON.stringify(answer), {
      status: isRefusal ? answer : 200,
    }),
  )
})

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', fetched)
  fetched.mockClear()
  answers = { claims: { ...status(''), pairId: 'p', characterName: 'Seek' }, status: status('') }
})
// The scope ends while the clock is still fake, so its cleanup meets the same timers that it
// started.
afterEach(() => {
  scope.end()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function startMove() {
  const own = effectScope()
  scope.end = () => own.stop()
  return own.run(useDeepseekMove)!
}
const claims = () => fetched.mock.calls.filter(([address]) => address.endsWith('/claims')).length

test('a code is paired once, until a digit changes', async () => {
  const move = startMove()
  // Letters and dashes are dropped and the digits cut to twelve: 12345678901234 becomes 1234 5678
  // 9012.
  move.code.value = 'No. 1234-56789012 34'
  expect(move.code.value).toBe('1234 5678 9012')
  await move.pair()
  expect([move.step.value, move.name.value]).toEqual(['chats', 'Seek'])
  move.back()
  // The same code again leads back to the chats without a second claim, so the count stays at 1.
  await move.pair()
  expect([move.step.value, claims()]).toEqual(['chats', 1])
  move.back()
  // The last digit differs, so this is a new claim, the second, and its refusal leaves the user at
  // the code.
  move.code.value = '123456789013'
  answers.claims = 410
  await move.pair()
  expect([move.step.value, claims(), move.errorText.value]).toEqual(['code', 2, '配对失败'])
})

test('a chat creeps forward while the server is silent, and goes on after a failed look', async () => {
  const move = startMove()
  move.code.value = '123456789012'
  await move.pair()
  await vi.advanceTimersByTimeAsync(1000)
  answers.status = 500
  // `start` succeeds and the status request after it fails: the chat stays queued while the error
  // shows.
  await move.importSession(move.sessions.value[0]!)
  expect([move.sessions.value[0]!.status, move.errorText.value]).toEqual(['queued', '没有完成，请重试'])
  answers.status = status('running')
  await vi.advanceTimersByTimeAsync(2000)
  expect(move.errorText.value).toBe('')
  // One decimal place allows a distance of less than 0.05, so anything between 0.09 and 0.19
  // passes.
  expect(move.progress.value.s).toBeCloseTo(0.14, 1)
  // The server still reports 0 of 4 written. However long that lasts, the guessed progress stops
  // at 0.92 and leaves 1 to a chat that is done.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(move.progress.value.s).toBe(0.92)
  answers.status = status('done')
  await vi.advanceTimersByTimeAsync(2400)
  expect(move.progress.value.s).toBe(1)
  // A finished chat must leave no timer behind, neither for polling nor for the progress.
  expect(vi.getTimerCount()).toBe(0)
})
