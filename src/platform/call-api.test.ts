/*
 * Checks `callApi` against a stubbed `fetch`: what it sends, how it sorts answers and failures,
 * and when it gives up. `sent` shows the last request, and every test starts signed in with the
 * same token. The last test follows the event id that lets a repeated call be recognised.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setAuthSession } from './auth-session-state'
import { addCallHeaders, callApi } from './call-api'
import { callOutcome } from './call-outcome'

const request = vi.fn<typeof fetch>()
const sent = () => {
  const [address, init] = request.mock.lastCall!
  return { address, ...init, headers: new Headers(init?.headers) }
}

beforeEach(() => {
  // Builds a new response for each call, since a response's body can be read only once.
  vi.stubGlobal(
    'fetch',
    request.mockReset().mockImplementation(async () => Response.json({ items: [] })),
  )
  setAuthSession({ accessToken: 'mine', userId: 'anna' })
})

test('a call carries the token and the common headers; the caller’s own hold', async () => {
  // Added headers stay for later calls: the second call below has no `X-Acting` of its own and
  // sends `mia`.
  addCallHeaders(() => ({ 'X-Acting': 'mia', 'X-Build': '1' }))
  const answer = await callApi('/v1/a', {
    method: 'POST',
    query: { page: 2, cursor: undefined, q: 'a&b' },
    body: { text: '好' },
    headers: { 'X-Acting': 'zoe' },
  })
  expect(answer).toMatchObject({ ok: true, outcome: 'done', fields: { items: [] } })
  const { address, method, body, headers } = sent()
  // The undefined `cursor` is left out, and the `&` inside a value is encoded so that it doesn't
  // begin another parameter.
  expect([address, method, body]).toEqual([`${location.origin}/v1/a?page=2&q=a%26b`, 'POST', '{"text":"好"}'])
  const names = ['Authorization', 'Content-Type', 'X-Acting', 'X-Build']
  expect(names.map((name) => headers.get(name))).toEqual(['Bearer mine', 'application/json', 'zoe', '1'])

  // For `FormData` no content type is set, because `fetch` has to add it with the boundary of the
  // parts. A null token leaves `Authorization` out.
  await callApi('/v1/a', { method: 'POST', body: new FormData(), token: null })
  expect(names.map((name) => sent().headers.get(name))).toEqual([null, null, 'mia', '1'])
})

test('a refusal, a server in trouble and no answer at all are told apart', async () => {
  // 408 counts with the server errors although it is a 4xx: it doesn't tell that the request was
  // refused.
  const cases = [
    [409, 'refused'],
    [408, 'unanswered'],
    [502, 'unanswered'],
  ] as const
  for (const [status, outcome] of cases) {
    request.mockResolvedValueOnce(new Response('<p>', { status }))
    // A body that isn't JSON is no failure of its own: it stays readable as `text`, and `fields`
    // is empty.
    expect(await callApi('/v1/a')).toMatchObject({ ok: false, status, outcome, text: '<p>', fields: {} })
    // An error that carries only a `status` is sorted in the same way as the answer itself.
    expect(callOutcome(Object.assign(new Error(), { status }))).toBe(outcome)
  }
  request.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const lost: unknown = await callApi('/v1/a').catch((error: unknown) => error)
  expect(lost).toMatchObject({ reason: 'offline', message: '网络错误，请重试' })
  expect(callOutcome(lost)).toBe('unanswered')
})

test('a call without an answer ends after its limit, also in the middle of the answer', async () => {
  vi.useFakeTimers()
  try {
    // Sends one byte and never closes, so the answer's head arrives but reading its body would
    // wait forever.
    const halfAnswer = new Response(
      new ReadableStream({ start: (stream) => stream.enqueue(new Uint8Array(1)) }),
    )
    for (const answer of [new Promise<Response>(() => undefined), Promise.resolve(halfAnswer)]) {
      request.mockReturnValueOnce(answer)
      // The rejection is caught right away, as it comes while the clock is being moved on.
      const call = callApi('/v1/a', { limitMs: 5000 }).catch((error: unknown) => error)
      await vi.advanceTimersByTimeAsync(5000)
      expect(await call).toMatchObject({ reason: 'late', message: '处理时间过长，请重试' })
      // The request itself is aborted too, not just left behind.
      expect(sent().signal?.aborted).toBe(true)
    }
  } finally {
    vi.useRealTimers()
  }
  // One request for each of the two answers, so a late call isn't repeated.
  expect(request).toHaveBeenCalledTimes(2)
})

test('whoever cancels a call gets an AbortError', async () => {
  request.mockReturnValue(new Promise(() => undefined))
  const page = new AbortController()
  const call = callApi('/v1/a', { signal: page.signal })
  page.abort()
  await expect(call).rejects.toMatchObject({ name: 'AbortError' })
  // The signal is already aborted here, so the call is rejected without reaching `fetch`; the
  // count below stays at one.
  await expect(callApi('/v1/a', { signal: page.signal })).rejects.toMatchObject({ name: 'AbortError' })
  expect(request).toHaveBeenCalledTimes(1)
})

test('what makes something new keeps its id until the server has said yes or no', async () => {
  // Returns the id that was sent with this request. The answer given here therefore shows its
  // effect only in the next call's id.
  const eventIdAfter = async (answer: Response | Error, text = '好') => {
    if (answer instanceof Error) request.mockRejectedValueOnce(answer)
    else request.mockResolvedValueOnce(answer)
    // The lost calls reject, but only the id that they sent matters here.
    await callApi('/v1/notes', { method: 'POST', body: { text }, once: true }).catch(() => undefined)
    const { clientEventId } = JSON.parse(String(sent().body)) as { clientEventId: string }
    return clientEventId
  }
  const lost = new TypeError('Failed to fetch')
  const first = await eventIdAfter(lost)
  // Another text gets another id, and the first text's id is still kept, as the next line shows.
  expect(await eventIdAfter(lost, '别的')).not.toBe(first)
  expect(await eventIdAfter(new Response('', { status: 503 }))).toBe(first)
  // After the 503 the id is sent again. The 422 then settles the matter, so the same text gets a
  // new id in the next call.
  expect(await eventIdAfter(new Response('', { status: 422 }))).toBe(first)
  const second = await eventIdAfter(Response.json({}))
  expect(second).not.toBe(first)
  // A success settles it as well: the same text sent once more counts as something new.
  expect(await eventIdAfter(Response.json({}))).not.toBe(second)
})
