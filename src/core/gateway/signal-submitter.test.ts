/*
 * Checks how a signal travels from `submit` to its answer: over the gateway first, and over HTTP
 * when the gateway stays silent or fails. Before each test a new client is built on a fake
 * transport, a user is signed in and `fetch` is stubbed; fake timers let the delays of 3 s and 15
 * s pass at once. The client stays unconnected until a test awaits `connected`, so without that
 * call the gateway's part ends in `ws_not_connected`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { clearAuthSession, setAuthSession } from '@/platform/auth-session'
import { connected, FakeTransport } from './fake-transport'
import { GatewayClient } from './gateway-client'
import {
  httpFallbackDelayFor,
  isHttpFallbackPending,
  onHttpFallbackOutcome,
  postSignalHttpFallback,
} from './http-fallback'
import { refusalOf } from './signal-answer'
import { SignalSubmitter } from './signal-submitter'

let transport: FakeTransport
let client: GatewayClient
let submitter: SignalSubmitter
let post: ReturnType<typeof vi.fn<typeof fetch>>

beforeEach(() => {
  vi.useFakeTimers()
  setAuthSession({ accessToken: 'token', userId: 'user' })
  post = vi.fn<typeof fetch>()
  // Only requests to the signal endpoint reach `post`; others get an empty object, so `post`
  // counts signals alone.
  vi.stubGlobal('fetch', (...request: Parameters<typeof fetch>) =>
    String(request[0]).endsWith('/v1/gateway/signal')
      ? post(...request)
      : Promise.resolve(new Response('{}')),
  )
  transport = new FakeTransport()
  client = new GatewayClient(transport)
  submitter = new SignalSubmitter(client, 'user', 'device')
  submitter.setHttpFallback({ delayMsFor: httpFallbackDelayFor, post: postSignalHttpFallback })
})

const submit = (appId = 'demo', kind = 'demo.tap') => {
  // One spy takes both the ack and the error, so a test sees which of them came, or that neither
  // has come yet. The fixed id "event" lets it follow the signal through the HTTP fallback.
  const outcome = vi.fn()
  submitter.submit(appId, kind, {}, 'event').then(outcome, outcome)
  return outcome
}

test('an envelope carries who acts, and only what is known', () => {
  submitter.setClientSurface('native')
  submitter.setRuntimeTimezoneProvider(() => ' Asia/Shanghai ')
  submitter.setVirtualAccountIdProvider(() => ' ')
  submitter.setActingCharacterIdProvider(() => null)
  // An empty id is kept as it is, since the default replaces only `undefined`. The fake clock
  // stands still, so `emittedAt` can be compared exactly.
  const envelope = submitter.buildEnvelope('demo', 'demo.tap', { a: 1 }, '')
  expect(envelope).toEqual({
    clientEventId: '',
    userId: 'user',
    deviceId: 'device',
    appId: 'demo',
    kind: 'demo.tap',
    payload: { a: 1 },
    emittedAt: new Date().toISOString(),
    clientSurface: 'ios_native',
    runtimeContext: { timeZone: 'Asia/Shanghai' },
  })
})

test('what makes something new keeps its id until the server has said yes or no', async () => {
  const tries = vi.spyOn(client, 'submitSignal')
  const create = async (answer: Error | null, text = '好') => {
    if (answer) tries.mockRejectedValueOnce(answer)
    else tries.mockResolvedValueOnce({ ok: true })
    await submitter
      .submit('ziverorozuz', 'todo.create', { text }, undefined, { once: true })
      .catch(() => null)
    return tries.mock.lastCall![0].clientEventId
  }
  const lost = new Error('signal_submit_timeout')
  const first = await create(lost)
  // A timeout leaves open what the server did, so the id stays reserved for the first text.
  // Another text is other content and gets an id of its own.
  expect(await create(lost, '别的')).not.toBe(first)
  expect(await create(refusalOf({ code: 'internal_error' }))).toBe(first)
  expect(await create(refusalOf({ code: 'todo_title_invalid' }))).toBe(first)
  const second = await create(null)
  expect(second).not.toBe(first)
  // A success ends the id too: the same text sent again counts as something new.
  expect(await create(null)).not.toBe(second)
})

test('an answer of the gateway within three seconds leaves HTTP alone', async () => {
  const socket = await connected(client, transport)
  const outcome = submit()
  vi.advanceTimersByTime(2900)
  socket.receive({ type: 'ack', id: socket.sent('signal.submit')[0]?.id })
  // The ack came at 2.9 s, just before the HTTP delay of 3 s ends. The further 10 s would reveal a
  // fallback timer that was left running.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(outcome).toHaveBeenCalledWith({ ok: true })
  expect(post).not.toHaveBeenCalled()
})

test('a silent gateway is overtaken by HTTP, whose answer ends the pending signal too', async () => {
  await connected(client, transport)
  const outcomes = vi.fn()
  onHttpFallbackOutcome(outcomes)
  post.mockImplementation(
    () =>
      new Promise((resolve) => setTimeout(() => resolve(Response.json({ type: 'ack', factId: 'f' })), 500)),
  )
  const outcome = submit()
  // The post starts at 3 s and its answer takes 500 ms, so the signal is pending over HTTP here
  // and settled at 3.5 s.
  await vi.advanceTimersByTimeAsync(3000)
  expect(isHttpFallbackPending('event')).toBe(true)
  await vi.advanceTimersByTimeAsync(500)
  expect(outcome).toHaveBeenCalledWith({ type: 'ack', factId: 'f' })
  expect(outcomes.mock.calls).toEqual([[{ clientEventId: 'event', outcome: 'succeeded' }]])
  expect(isHttpFallbackPending('event')).toBe(false)
  transport.last.onclose?.({})
  await vi.advanceTimersByTimeAsync(1000)
  // A signal still pending in the client would go out again on the new connection. The empty list
  // shows that the HTTP answer ended it there as well.
  transport.last.welcome()
  expect(transport.last.sent('signal.submit')).toEqual([])
})

test.each([
  ['an error in a good answer', () => Promise.resolve(Response.json({ type: 'error', code: 'x' })), 'x'],
  ['an empty failure', () => Promise.resolve(new Response('', { status: 500 })), 'http_500'],
  ['no network', () => Promise.reject(new TypeError('offline')), 'http_failed'],
  [
    'no answer within 15 s',
    (_: unknown, init?: RequestInit) =>
      new Promise<Response>((_resolve, reject) =>
        init?.signal?.addEventListener('abort', () => reject(init.signal?.reason)),
      ),
    'http_timeout',
  ],
])('when both ways fail (%s) the caller gets the gateway’s error', async (_, answer, code) => {
  const outcomes = vi.fn()
  onHttpFallbackOutcome(outcomes)
  post.mockImplementation(answer)
  const outcome = submit()
  // The gateway fails at once for want of a connection, but that error is held back while HTTP may
  // still succeed.
  await vi.advanceTimersByTimeAsync(2999)
  expect(outcome).not.toHaveBeenCalled()
  // Together with the 2999 ms above this makes 18 s: 3 s until the post starts and 15 s until it
  // times out.
  await vi.advanceTimersByTimeAsync(15_001)
  expect(outcome).toHaveBeenCalledWith(new Error('ws_not_connected'))
  expect(outcomes.mock.calls).toEqual([[{ clientEventId: 'event', outcome: 'failed', code }]])
})

test.each([
  ['signed out', () => clearAuthSession()],
  ['another user signed in', () => setAuthSession({ accessToken: 'theirs', userId: 'other' })],
])('a signal never leaves over HTTP once its user is gone: %s', async (_, change) => {
  const outcome = submit()
  // The user changes after the envelope was built but before the delay ends, so a check made only
  // at submission would miss it.
  change()
  await vi.advanceTimersByTimeAsync(3000)
  expect(post).not.toHaveBeenCalled()
  expect(outcome).toHaveBeenCalledWith(new Error('ws_not_connected'))
})

test.each([
  ['dovuvarozire', 'dovuvarozire.next'],
  ['rerazozivuriv', 'rerazozivuriv.voice_call_start'],
  ['demo', ''],
])('%s with kind "%s" goes over the gateway only', async (appId, kind) => {
  const outcome = submit(appId, kind)
  // No time passes, yet the error has arrived: a signal without a fallback does not wait for the
  // HTTP delay.
  await vi.advanceTimersByTimeAsync(0)
  expect(outcome).toHaveBeenCalledWith(new Error('ws_not_connected'))
})
