/*
 * Checks the gateway client from outside, through a fake transport that stands for the server and
 * fake timers that stand for the clock. A test usually connects, makes the socket speak, fail or
 * fall silent, moves the time on and then looks at the state, the sockets opened and the frames
 * sent. `connected` does the usual handshake; tests about a failing attempt call `connect`
 * themselves.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { startNativeAppVersionLookup } from '@/platform/native-app-info'
import { connected, FakeTransport } from './fake-transport'
import { GatewayClient } from './gateway-client'

const URL = 'ws://gateway.test'
let transport: FakeTransport
let client: GatewayClient

beforeEach(() => {
  // Back-off, heartbeat and timeouts all hang on timers, so time stands still here until a test
  // moves it.
  vi.useFakeTimers()
  transport = new FakeTransport()
  client = new GatewayClient(transport)
})

test('connecting says who comes, and the same call again joins the one under way', async () => {
  const first = client.connect(URL, 'token', 'device')
  expect(client.connect(URL, 'token', 'device')).toBe(first)
  transport.last.welcome()
  await first
  // Once connected, the same arguments resolve at once, hence still a single socket below.
  await client.connect(URL, 'token', 'device')

  expect(transport.sockets).toHaveLength(1)
  expect(transport.last.frames).toEqual([
    { type: 'connect', accessToken: 'token', deviceId: 'device', protocolVersion: 1, nativeAppVersion: '' },
  ])
})

test('a dropped connection comes back after 1, 2, 4, 8, 16 and then every 30 seconds', async () => {
  const socket = await connected(client, transport)
  socket.onerror?.({})
  socket.onclose?.({})
  // Each pass finds no socket one millisecond early, then closes the new one before its welcome,
  // so that the count of failures goes on. The sixth pause would be 32 seconds and is held at 30.
  for (const delay of [1000, 2000, 4000, 8000, 16_000, 30_000, 30_000]) {
    const before = transport.sockets.length
    expect(client.state).toBe('reconnecting')
    vi.advanceTimersByTime(delay - 1)
    expect(transport.sockets).toHaveLength(before)
    vi.advanceTimersByTime(1)
    expect(transport.sockets).toHaveLength(before + 1)
    transport.last.onclose?.({})
  }
  vi.advanceTimersByTime(30_000)
  // The welcome sets the count of failures back to zero, which makes the next pause one second
  // again.
  transport.last.welcome()
  transport.last.onclose?.({})
  vi.advanceTimersByTime(1000)
  expect(client.state).toBe('reconnecting')
  transport.last.welcome()
  expect(client.state).toBe('connected')
})

test.each([
  ['error', (socket: FakeTransport['last']) => socket.onerror?.({}), 'WebSocket connection failed'],
  ['close', (socket: FakeTransport['last']) => socket.onclose?.({}), 'WebSocket connection closed'],
  ['silence', () => vi.advanceTimersByTime(20_000), 'WebSocket connection timeout'],
  ['another call', () => void client.connect(URL, 'other', 'device'), 'WebSocket connection replaced'],
  ['disconnect', () => client.disconnect(), 'WebSocket disconnected'],
])('%s fails the attempt', async (_, end, message) => {
  const attempt = client.connect(URL, 'token', 'device')
  // The expectation is attached before the attempt fails, so that the rejection doesn't go
  // unhandled.
  const failure = expect(attempt).rejects.toThrow(message)
  end(transport.last)
  await failure
})

test('a refused connection is tried again until the session is invalid', async () => {
  const rejected = vi.fn()
  client.on('connect.rejected', rejected)
  const attempt = client.connect(URL, 'token', 'device')
  const failure = expect(attempt).rejects.toMatchObject({ message: 'Busy', code: 'server_busy' })
  transport.last.receive({ type: 'error', code: 'server_busy', message: 'Busy' })
  await failure
  expect(client.state).toBe('reconnecting')
  vi.advanceTimersByTime(1000)
  expect(transport.sockets).toHaveLength(2)

  // This refusal erases the remembered arguments, so that neither `wake` nor ten minutes of timers
  // has anything to connect with.
  transport.last.receive({ type: 'error', code: 'session_invalid' })
  client.wake()
  vi.advanceTimersByTime(600_000)
  expect(transport.sockets).toHaveLength(2)
  expect(client.state).toBe('disconnected')
  expect(rejected.mock.calls.map(([frame]) => frame.code)).toEqual(['server_busy', 'session_invalid'])
})

test('who disconnects on hearing of a refusal is not connected again', async () => {
  // The client has already scheduled a retry when this listener runs, but hasn't settled the
  // attempt yet. `disconnect` cancels the one and settles the other, so its message wins over the
  // refusal's.
  client.on('connect.rejected', () => client.disconnect())
  const failure = expect(client.connect(URL, 'token', 'device')).rejects.toThrow('WebSocket disconnected')
  transport.last.receive({ type: 'error', code: 'unauthorized', message: 'session_invalid' })
  await failure
  vi.advanceTimersByTime(600_000)
  expect([client.state, transport.sockets.length]).toEqual(['disconnected', 1])
})

test('a ping without its pong ends the connection after 15 seconds', async () => {
  const socket = await connected(client, transport)
  vi.advanceTimersByTime(30_000)
  socket.receive({ type: 'pong' })
  vi.advanceTimersByTime(30_000)
  expect(socket.sent('ping')).toHaveLength(2)
  vi.advanceTimersByTime(14_999)
  expect(socket.closing).toBe(false)
  // The first millisecond completes the 15 seconds and closes the socket; the second lets its
  // delayed close event arrive, which starts the back-off.
  vi.advanceTimersByTime(2)
  expect(socket.closing).toBe(true)
  expect(client.state).toBe('reconnecting')
})

test('waking probes an open connection and leaves a back-off alone, which only haste ends; neither undoes a disconnect', async () => {
  const socket = await connected(client, transport)
  client.wake()
  // The first ping still waits for its pong, so this call sends no second one.
  client.wake()
  expect(socket.sent('ping')).toHaveLength(1)

  socket.onclose?.({})
  client.wake()
  expect(transport.sockets).toHaveLength(1)
  client.hurry()
  expect(transport.sockets).toHaveLength(2)

  client.disconnect()
  client.hurry()
  vi.advanceTimersByTime(600_000)
  expect(transport.sockets).toHaveLength(2)
  expect(client.state).toBe('disconnected')
})

test('a new token replaces the socket, whose late events mean nothing', async () => {
  const heard = vi.fn()
  client.on('notification.new', heard)
  const former = await connected(client, transport)
  const attempt = client.connect(URL, 'renewed', 'device')
  former.receive({ type: 'notification.new' })
  former.onclose?.({})
  transport.last.welcome()
  await attempt
  // Long enough for a stray retry after one second to show, and short of the heartbeat at 30.
  vi.advanceTimersByTime(29_000)
  expect(heard).not.toHaveBeenCalled()
  expect(former.closing).toBe(true)
  expect(transport.sockets).toHaveLength(2)
})

test('frames reach their listeners and then the general ones, also past one that throws', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const heard: string[] = []
  client.on('*', ({ type }) => heard.push(`* ${type}`))
  client.on('sync.hint', () => {
    throw new Error('broken')
  })
  client.on('sync.hint', () => heard.push('hint'))
  client.onBinary((bytes) => heard.push(`${bytes.byteLength} bytes`))
  const socket = await connected(client, transport)
  socket.onmessage?.({ data: 'not json' })
  socket.receive({ type: 'sync.hint' })
  socket.onmessage?.({ data: new ArrayBuffer(3) })
  // `connect.ok` and the text that isn't JSON reach nobody, and the general listener comes second
  // although it was added first.
  expect(heard).toEqual(['hint', '* sync.hint', '3 bytes'])
  expect(log).toHaveBeenCalledOnce()
})

test('the phone version is waited for, but not longer than 400 ms', async () => {
  // The lookup answers after 1000 ms, so the client's limit of 400 runs out first. By the second
  // `connect` the answer is known, and that socket opens without a wait.
  startNativeAppVersionLookup(() => new Promise((resolve) => setTimeout(() => resolve('1.10.8'), 1000)))
  client.connect(URL, 'token', 'device').catch(() => undefined)
  await vi.advanceTimersByTimeAsync(399)
  expect(client.state).toBe('connecting')
  expect(transport.sockets).toHaveLength(0)
  await vi.advanceTimersByTimeAsync(1)
  expect(transport.sockets).toHaveLength(1)

  client.disconnect()
  await vi.advanceTimersByTimeAsync(1000)
  void client.connect(URL, 'token', 'device')
  transport.last.onopen?.({})
  expect(transport.last.frames).toMatchObject([{ nativeAppVersion: '1.10.8' }])
})
