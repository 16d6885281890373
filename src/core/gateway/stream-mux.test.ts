/*
 * Runs the multiplexer on a real gateway client over a fake transport and plays the server by
 * hand. Every test starts connected; `confirm` answers the latest `stream.open`, and `reconnect`
 * drops the socket and brings up a new one. What was sent is read from `transport.last`, which
 * after a reconnect is the new socket, so its lists hold only frames sent since then.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { connected, FakeTransport } from './fake-transport'
import { GatewayClient } from './gateway-client'
import { packStreamFrame } from './stream-frame'
import { bindGatewayStreamClient } from './stream-gateway'
import { getGatewayStreamClient, GatewayStreamMux } from './stream-mux'

const voice = { streamId: 1, streamType: 'realtime.voice', subjectId: 'call' }
let transport: FakeTransport
let client: GatewayClient
let mux: GatewayStreamMux

beforeEach(async () => {
  vi.useFakeTimers()
  transport = new FakeTransport()
  client = new GatewayClient(transport)
  mux = new GatewayStreamMux(client)
  await connected(client, transport)
})

/**
 * Takes the request id from the last `stream.open`, because a confirmation counts only when both
 * that id and the stream id fit.
 */
const confirm = (streamId = 1) =>
  transport.last.receive({
    type: 'stream.opened',
    id: transport.last.sent('stream.open').at(-1)?.id,
    streamId,
  })

async function reconnect(): Promise<void> {
  transport.last.onclose?.({})
  // The client needs this second before it connects again.
  await vi.advanceTimersByTimeAsync(1000)
  transport.last.welcome()
}

test('an open stream carries numbered frames both ways', async () => {
  const onBinary = vi.fn()
  const onControl = vi.fn()
  const opening = mux.open(voice, { onBinary, onControl })
  expect(mux.sendPcm(1, new Uint8Array(2))).toBe(false)
  // The right request id with the wrong stream id must not open the stream.
  confirm(2)
  expect(mux.sendPcm(1, new Uint8Array(2))).toBe(false)
  confirm()
  await opening

  // The view covers only 7 and 8 of a larger buffer, so the zeros around them must not be sent.
  expect(mux.sendPcm(1, new Uint8Array([0, 7, 8, 0]).subarray(1, 3))).toBe(true)
  mux.sendControl(1, { type: 'stop' })
  const [pcm, control] = transport.last.binary
  // 14 header bytes with sequence 1, then the leading 1 that `sendPcm` adds, then 7 and 8. The two
  // refused sends above took no number.
  expect([...(pcm ?? [])]).toEqual([67, 71, 83, 49, 1, 0, 0, 0, 0, 1, 0, 0, 0, 1, 1, 7, 8])
  // Control frames share the counter with audio, hence sequence 2.
  expect([...(control ?? [])].slice(4, 14)).toEqual([1, 1, 0, 0, 0, 1, 0, 0, 0, 2])
  expect(JSON.parse(new TextDecoder().decode(control?.subarray(14)))).toEqual({
    type: 'stop',
    protocolVersion: 1,
  })

  const frame = (streamId: number) =>
    packStreamFrame({ kind: 0, streamId, sequence: 1, payload: new Uint8Array([5]) })
  const damaged = frame(1)
  damaged[0] = 0
  // Only the first may be delivered: the others name an unknown stream, are one byte shorter than
  // the header, or have a wrong first byte.
  for (const bytes of [frame(1), frame(9), frame(1).slice(0, 13), damaged]) {
    transport.last.onmessage?.({ data: bytes.buffer })
  }
  transport.last.receive({ type: 'ready', streamId: 1 })
  expect(onBinary.mock.calls).toEqual([[new Uint8Array([5])]])
  expect(onControl.mock.calls).toEqual([[{ type: 'ready', streamId: 1 }]])
})

test('a stream comes back with the connection, under a new request and numbered afresh', async () => {
  const onReopened = vi.fn()
  const opening = mux.open(voice, { onReopened })
  confirm()
  await opening
  const former = transport.last
  mux.sendPcm(1, new Uint8Array(1))
  await reconnect()
  // The connection is back, but the server has not yet confirmed the stream on it.
  expect(mux.sendPcm(1, new Uint8Array(1))).toBe(false)
  confirm()
  expect(onReopened).toHaveBeenCalledOnce()
  mux.sendPcm(1, new Uint8Array(1))
  // Both frames are the first after a confirmation, so both carry sequence 1.
  expect(transport.last.binary[0]?.slice(10, 14)).toEqual(former.binary[0]?.slice(10, 14))
  expect(transport.last.sent('stream.open')[0]?.id).not.toBe(former.sent('stream.open')[0]?.id)
})

test('an opening cut off by a drop asks again with the same request', async () => {
  const opening = mux.open(voice)
  const [first] = transport.last.sent('stream.open')
  await reconnect()
  // The whole frame is equal, id included: the opening was never answered, so it is still the same
  // request.
  expect(transport.last.sent('stream.open')).toEqual([first])
  confirm()
  await opening
})

test('a stream that may not come back is dropped with the connection', async () => {
  const onTransportDropped = vi.fn()
  const opening = mux.open({ ...voice, autoReopen: false }, { onTransportDropped })
  confirm()
  await opening
  await reconnect()
  // One drop, one notice, although the connection changes its state more than once on the way
  // back.
  expect(onTransportDropped.mock.calls).toEqual([['gateway_disconnected']])
  expect(transport.last.sent('stream.open')).toEqual([])
})

test('the owner may refuse a stream at once or at its confirmation', async () => {
  const onTransportDropped = vi.fn()
  let allowed = false
  const open = () => mux.open({ ...voice, shouldAutoReopen: () => allowed }, { onTransportDropped })
  // `shouldAutoReopen` is asked even for the first opening, so nothing is sent here.
  await expect(open()).rejects.toMatchObject({
    message: 'gateway_stream_open_cancelled',
    code: 'gateway_disconnected',
  })
  expect(transport.last.sent('stream.open')).toEqual([])

  allowed = true
  // The expectation is attached before `confirm` triggers the rejection, so that it is never
  // unhandled.
  const late = expect(open()).rejects.toMatchObject({ code: 'auto_reopen_denied' })
  allowed = false
  confirm()
  await late
  // The server had already opened the stream, so it has to be told to close it.
  expect(transport.last.sent('stream.close')).toMatchObject([{ streamId: 1, reason: 'auto_reopen_denied' }])
  expect(onTransportDropped).toHaveBeenCalledTimes(2)
})

test('an opening fails with what the server says, with time, or when it is closed', async () => {
  // Zero, a fraction, and 2 ** 32, one more than the header's 32 bits can hold.
  for (const streamId of [0, 1.5, 4_294_967_296]) {
    await expect(mux.open({ ...voice, streamId })).rejects.toThrow('gateway_stream_id_invalid')
  }
  const refused = expect(mux.open(voice)).rejects.toMatchObject({ message: 'Full', code: 'busy' })
  await expect(mux.open(voice)).rejects.toThrow('gateway_stream_exists')
  // The request id differs, but for an error a matching stream id is enough. After the failure the
  // id is free for the next `open`.
  transport.last.receive({ type: 'stream.error', id: 'other', streamId: 1, code: 'busy', message: 'Full' })
  await refused

  const closed = expect(mux.open(voice)).rejects.toMatchObject({ code: 'client_close' })
  mux.close(1)
  await closed
  // The stream was never confirmed, so closing it sends nothing.
  expect(transport.last.sent('stream.close')).toEqual([])

  const unanswered = expect(mux.open(voice)).rejects.toThrow('gateway_stream_open_timeout')
  // Other traffic keeps arriving every 10 s, and still the opening ends after its own 45 s.
  setInterval(() => transport.last.receive({ type: 'pong' }), 10_000)
  await vi.advanceTimersByTimeAsync(45_000)
  await unanswered
})

test('one multiplexer serves a client until another client is bound', () => {
  // The binding is module state shared by the tests here, so no earlier test may bind a client.
  expect(getGatewayStreamClient).toThrow('gateway_stream_client_not_bound')
  bindGatewayStreamClient(client)
  const bound = getGatewayStreamClient()
  bindGatewayStreamClient(client)
  expect(getGatewayStreamClient()).toBe(bound)
  bindGatewayStreamClient(new GatewayClient(transport))
  expect(getGatewayStreamClient()).not.toBe(bound)
})
