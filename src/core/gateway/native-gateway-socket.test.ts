/*
 * Drives `NativeGatewaySocket` against a fake phone whose plugin is four mocks, and checks both
 * what the handlers hear and what the plugin is asked to do. The socket tests go through `open`,
 * which collects the events of all four handlers in one list, so their order can be compared too.
 * The last test needs no socket: it checks the base64 encoder alone.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { encodeBase64Bytes } from './base64-bytes'
import { NativeGatewaySocket } from './native-gateway-socket'

/**
 * `vi.mock` is hoisted above the imports and its factory reads `phone`, so the fake has to be made
 * in a hoisted step with a dynamic import.
 */
const phone = await vi.hoisted(async () => new (await import('@/platform/fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)

const plugin = { connect: vi.fn(), sendText: vi.fn(), sendBinary: vi.fn(), close: vi.fn() }

beforeEach(() => {
  // The reset drops the calls and results of the test before. A promise must come back even so,
  // because the socket chains `then` or `catch` on it.
  for (const call of Object.values(plugin)) call.mockReset().mockResolvedValue({})
  phone.become('android', { NativeGateway: plugin })
})

async function open() {
  const socket = new NativeGatewaySocket('wss://gateway.test')
  const events: unknown[] = []
  socket.onopen = () => events.push('open')
  socket.onmessage = ({ data }) => events.push(typeof data === 'string' ? data : new Uint8Array(data))
  socket.onclose = (details) => events.push(details)
  socket.onerror = (error) => events.push(error)
  // The socket connects only after all its listeners are registered, so an event emitted from here
  // on finds its handler.
  await vi.waitFor(() => expect(plugin.connect).toHaveBeenCalledWith({ url: 'wss://gateway.test' }))
  return { socket, events }
}

test('a new connection opens by its event, one that the phone still holds at once', async () => {
  const fresh = await open()
  expect(fresh.events).toEqual([])
  phone.emit('NativeGateway', 'open')
  expect(fresh.events).toEqual(['open'])

  // No open event is emitted after this, so the second socket's 'open' can come only from the
  // result of `connect`.
  plugin.connect.mockResolvedValue({ reused: true, ready: true })
  const { events } = await open()
  await vi.waitFor(() => expect(events).toEqual(['open']))
})

test('text and bytes pass in the phone’s form, and its failures are reported', async () => {
  const { socket, events } = await open()
  phone.emit('NativeGateway', 'message', { text: '{}' })
  phone.emit('NativeGateway', 'binary', { base64: btoa('\u0000\u00ff') })
  socket.send('hello')
  // The view covers only the bytes 2 and 3 of a four-byte buffer; encoding the whole buffer would
  // fail here.
  socket.send(new Uint8Array([1, 2, 3, 4]).subarray(1, 3))
  expect(plugin.sendText).toHaveBeenCalledWith({ text: 'hello' })
  expect(plugin.sendBinary).toHaveBeenCalledWith({ base64: btoa('\u0002\u0003') })

  const failure = new Error('gone')
  plugin.sendText.mockRejectedValue(failure)
  socket.send('again')
  await vi.waitFor(() => expect(events).toEqual(['{}', new Uint8Array([0, 255]), failure]))
})

test('closing is told at once and only once, and leaves no listener behind', async () => {
  const { socket, events } = await open()
  socket.close()
  expect(events).toEqual([{ code: 1000, reason: 'client_close' }])
  expect(phone.emit('NativeGateway', 'close', { code: 1006 })).toBe(0)
  socket.close()
  socket.send('late')
  expect(events).toHaveLength(1)
  expect(plugin.close).toHaveBeenCalledOnce()
  expect(plugin.sendText).not.toHaveBeenCalled()

  plugin.connect.mockClear()
  // Closed while its first listener is still being registered. The pause lets the registrations
  // finish, after which the socket must clear them away instead of connecting.
  new NativeGatewaySocket('wss://gateway.test').close()
  await new Promise((resolve) => setTimeout(resolve))
  expect(plugin.connect).not.toHaveBeenCalled()
  expect(phone.emit('NativeGateway', 'open')).toBe(0)
})

test('large audio frames survive their text form', () => {
  // The values run from 0 to 250 and start again, so a lost or misplaced block would show. 100,000
  // is one more than a multiple of 3, which brings in the padding as well.
  const bytes = Uint8Array.from({ length: 100_000 }, (_, index) => index % 251)
  expect(encodeBase64Bytes(bytes)).toBe(Buffer.from(bytes).toString('base64'))
})
