/*
 * Runs signals through a `GatewayClient` on a fake transport with fake timers, and checks how each
 * one ends: by an answer, a refusal, a timeout or the end of the session. `submit` starts a signal
 * and returns a spy for its outcome, while `submitted` tells what went out on the newest socket.
 * Time moves only when a test advances it, so the waits are exact to the millisecond.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { connected, FakeTransport } from './fake-transport'
import { GatewayClient } from './gateway-client'
import type { SignalEnvelope, SignalSubmitOptions } from './signal-types'

let transport: FakeTransport
let client: GatewayClient

beforeEach(() => {
  vi.useFakeTimers()
  transport = new FakeTransport()
  client = new GatewayClient(transport)
})

const envelope = (clientEventId: string, payload: object = {}): SignalEnvelope => ({
  clientEventId,
  userId: 'user',
  deviceId: 'device',
  appId: 'demo',
  kind: 'demo.tap',
  payload,
  emittedAt: '2026-01-01T00:00:00.000Z',
  clientSurface: 'web',
})

/** How the signal ended, without a failure that nobody waits for. */
const submit = (clientEventId: string, options?: SignalSubmitOptions, payload?: object) => {
  // One spy takes both success and failure, so a test reads the first argument whichever way the
  // signal ended.
  const outcome = vi.fn()
  client.submitSignal(envelope(clientEventId, payload), options).then(outcome, outcome)
  return outcome
}

/**
 * Looks at the latest socket alone: after a reconnect, the frames of the former socket no longer
 * count.
 */
const submitted = () =>
  transport.last.sent('signal.submit').map((frame) => (frame.envelope as SignalEnvelope).clientEventId)

/**
 * Drops the socket, gives the client a second to open the next one, and then welcomes it.
 */
async function reconnect(): Promise<void> {
  transport.last.onclose?.({})
  await vi.advanceTimersByTimeAsync(1000)
  transport.last.welcome()
}

test('after a reconnect the same frames leave 120 ms apart, without those answered meanwhile', async () => {
  const first = await connected(client, transport)
  const ids = ['a', 'b', 'c', 'd', 'e']
  const outcomes = ids.map((id) => submit(id))
  await reconnect()
  // The first frame goes at once, 'b' after 120 ms. 'c' is answered before its turn, so 'd' takes
  // its place at 240 ms and no pause is spent on 'c'; 'e' follows at 360 ms.
  expect(submitted()).toEqual(['a'])
  vi.advanceTimersByTime(120)
  client.finishPendingSignal('c', { ok: true, factId: 'by another way' })
  vi.advanceTimersByTime(119)
  expect(submitted()).toEqual(['a', 'b'])
  vi.advanceTimersByTime(1)
  expect(submitted()).toEqual(['a', 'b', 'd'])
  await vi.advanceTimersByTimeAsync(120)
  expect(submitted()).toEqual(['a', 'b', 'd', 'e'])
  expect(outcomes[2]).toHaveBeenCalledWith({ ok: true, factId: 'by another way' })

  const frameIds = (socket: typeof first) => socket.sent('signal.submit').map(({ id }) => id)
  // Resent signals keep their frame ids; only the third, answered before its turn, is missing.
  expect(frameIds(transport.last)).toEqual(frameIds(first).filter((_, index) => index !== 2))
})

test('without a connection an interactive signal fails at once, a resilient one waits for it', async () => {
  const early = submit('early')
  const patient = submit('patient', { mode: 'resilient' })
  await vi.advanceTimersByTimeAsync(0)
  // Neither frame has gone out yet, so the mode alone decides: interactive is rejected, resilient
  // stays in the table until there is a connection.
  expect(early).toHaveBeenCalledWith(new Error('ws_not_connected'))
  await connected(client, transport)
  transport.last.receive({ type: 'ack', id: transport.last.sent('signal.submit')[0]?.id, factId: 'f' })
  await vi.advanceTimersByTimeAsync(0)
  expect(patient).toHaveBeenCalledWith({ ok: true, factId: 'f' })
})

test('the same signal twice is one frame; another one under its id is refused', async () => {
  await connected(client, transport)
  const [first, again, other] = [
    submit('a', {}, { text: 'hi' }),
    submit('a', {}, { text: 'hi' }),
    submit('a', {}, { text: 'no' }),
  ]
  // The second call joins the waiters of the first. The third has another payload, so its identity
  // differs and only that call fails.
  expect(submitted()).toEqual(['a'])
  const [frame] = transport.last.sent('signal.submit')
  transport.last.receive({
    type: 'error',
    id: frame?.id,
    code: 'no_battery',
    voiceCallId: ' call ',
    other: 1,
  })
  await vi.advanceTimersByTimeAsync(0)
  expect(other).toHaveBeenCalledWith(new Error('signal_submit_client_event_id_conflict'))
  // The message falls back to the code, and the call id arrives trimmed.
  expect(first.mock.calls[0][0]).toMatchObject({
    message: 'no_battery',
    code: 'no_battery',
    voiceCallId: 'call',
  })
  // One answer settles both callers with equal errors.
  expect(first.mock.calls).toEqual(again.mock.calls)
})

test.each([
  [undefined, 25_000],
  [0, 25_000],
  [Number.NaN, 25_000],
  [1500.7, 1500],
  [500_000, 120_000],
])('an ack timeout of %s ms ends the wait after %s ms', async (ackTimeoutMs, wait) => {
  await connected(client, transport)
  const outcome = submit('a', { ackTimeoutMs })
  // The pongs keep the connection from being found dead. A disconnect would clear the ack timeout,
  // and the wait measured here would no longer be its own.
  setInterval(() => transport.last.receive({ type: 'pong' }), 10_000)
  await vi.advanceTimersByTimeAsync(wait - 1)
  expect(outcome).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  // In the last row the capped ack timeout and the longest wait both fall at 120 seconds, so
  // either message is right.
  expect(outcome.mock.calls[0][0].message).toMatch(/^signal_submit_(timeout|max_wait)$/)
})

test('an outage doesn’t stretch the 120 seconds of a signal that is not held', async () => {
  await connected(client, transport)
  const outcome = submit('a')
  transport.last.onclose?.({})
  // The frame was sent, so the signal outlives the disconnect. Its ack timeout is cleared by it,
  // but the limit set at submission runs on.
  await vi.advanceTimersByTimeAsync(120_000)
  expect(outcome).toHaveBeenCalledWith(new Error('signal_submit_max_wait'))
})

test('a held signal waits through everything, tells of it once a resend, and ends with the session', async () => {
  await connected(client, transport)
  const onStillWaiting = vi.fn()
  const outcome = submit('a', { holdUntilAck: true, onStillWaiting })
  // Nobody answers the pings: the connection is found dead at 45 s.
  await vi.advanceTimersByTimeAsync(45_001)
  // The report comes at 25 s, well before the connection is found dead at 45 s. That is why it
  // says 'connected' and has no interrupt yet.
  expect(onStillWaiting.mock.calls).toEqual([
    [{ clientEventId: 'a', wsState: 'connected', frameSent: true, reconnectAttempt: 0, interrupt: null }],
  ])
  expect(client.resendHeldSignal('a')).toBe(true)
  expect(client.resendHeldSignal('unknown')).toBe(false)
  // Neither an ack timeout nor a longest wait applies to a held signal. The resend armed one
  // further report, so ten minutes bring one more call, not many.
  await vi.advanceTimersByTimeAsync(600_000)
  expect(onStillWaiting).toHaveBeenCalledTimes(2)
  expect(onStillWaiting).toHaveBeenLastCalledWith(expect.objectContaining({ interrupt: 'heartbeat_timeout' }))
  expect(outcome).not.toHaveBeenCalled()

  // This promise fails with the session too; the empty catch keeps that from surfacing as an
  // unhandled rejection.
  client.connect('ws://gateway.test', 'token', 'device').catch(() => undefined)
  transport.last.receive({ type: 'error', code: 'session_invalid' })
  await vi.advanceTimersByTimeAsync(0)
  expect(outcome.mock.calls[0][0]).toMatchObject({ code: 'session_invalid', frameSent: true })
})
