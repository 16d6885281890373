import { beforeEach, expect, test, vi } from 'vitest'
import { encodeBase64Bytes } from './base64-bytes'
import { NativeGatewaySocket } from './native-gateway-socket'

const phone = vi.hoisted(() => ({
  listeners: new Map<string, (event: unknown) => void>(),
  plugin: { connect: vi.fn(), sendText: vi.fn(), sendBinary: vi.fn(), close: vi.fn() },
}))

vi.mock('@/platform/bridge', () => ({
  getPlugin: () => phone.plugin,
  addPluginListener: async (_: string, event: string, handle: (event: unknown) => void) => {
    phone.listeners.set(event, handle)
    return () => phone.listeners.delete(event)
  },
}))

beforeEach(() => {
  phone.listeners.clear()
  for (const call of Object.values(phone.plugin)) call.mockReset().mockResolvedValue({})
})

function open() {
  const socket = new NativeGatewaySocket('wss://gateway.test')
  const events: unknown[] = []
  socket.onopen = () => events.push('open')
  socket.onmessage = ({ data }) => events.push(typeof data === 'string' ? data : new Uint8Array(data))
  socket.onclose = (details) => events.push(details)
  socket.onerror = (error) => events.push(error)
  return { socket, events }
}

test('a new connection opens by its event, one that the phone still holds at once', async () => {
  const fresh = open()
  await vi.waitFor(() => expect(phone.plugin.connect).toHaveBeenCalledWith({ url: 'wss://gateway.test' }))
  expect(fresh.events).toEqual([])
  phone.listeners.get('open')?.({})
  expect(fresh.events).toEqual(['open'])

  phone.plugin.connect.mockResolvedValue({ reused: true, ready: true })
  const { events } = open()
  await vi.waitFor(() => expect(events).toEqual(['open']))
})

test('text and bytes pass in the phone’s form, and its failures are reported', async () => {
  const { socket, events } = open()
  await vi.waitFor(() => expect(phone.plugin.connect).toHaveBeenCalled())
  phone.listeners.get('message')?.({ text: '{}' })
  phone.listeners.get('binary')?.({ base64: btoa('\u0000\u00ff') })
  socket.send('hello')
  socket.send(new Uint8Array([1, 2, 3, 4]).subarray(1, 3))
  expect(phone.plugin.sendText).toHaveBeenCalledWith({ text: 'hello' })
  expect(phone.plugin.sendBinary).toHaveBeenCalledWith({ base64: btoa('\u0002\u0003') })

  const failure = new Error('gone')
  phone.plugin.sendText.mockRejectedValue(failure)
  socket.send('again')
  await vi.waitFor(() => expect(events).toEqual(['{}', new Uint8Array([0, 255]), failure]))
})

test('closing is told at once and only once, and leaves no listener behind', async () => {
  const { socket, events } = open()
  await vi.waitFor(() => expect(phone.plugin.connect).toHaveBeenCalled())
  const late = phone.listeners.get('close')
  socket.close()
  expect(events).toEqual([{ code: 1000, reason: 'client_close' }])
  late?.({ code: 1006 })
  socket.close()
  socket.send('late')
  expect(events).toHaveLength(1)
  expect(phone.plugin.close).toHaveBeenCalledOnce()
  expect(phone.plugin.sendText).not.toHaveBeenCalled()
  expect(phone.listeners.size).toBe(0)

  open().socket.close()
  await vi.waitFor(() => expect(phone.listeners.size).toBe(0))
  expect(phone.plugin.connect).toHaveBeenCalledOnce()
})

test('large audio frames survive their text form', () => {
  const bytes = Uint8Array.from({ length: 100_000 }, (_, index) => index % 251)
  expect(encodeBase64Bytes(bytes)).toBe(Buffer.from(bytes).toString('base64'))
})
