// @vitest-environment node
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { getRequestListener } from '@hono/node-server'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { GatewayClient, type GatewayFrame } from '@/core/gateway/gateway-client'
import { SignalSubmitter } from '@/core/gateway/signal-submitter'
import { GatewayStreamMux } from '@/core/gateway/stream-mux'
import type { Backend, Domain } from './context'
import { endSessions, openSession } from './domains/sessions'
import { startLocalServer } from './test-server'

/**
 * Vitest lifts `vi.mock` above the imports, so its factory can only use variables that are hoisted
 * as well.
 */
const world = vi.hoisted(() => ({ taps: 0, backend: null as unknown }))

vi.mock('./domains', () => ({
  domains: [
    (backend: Backend): Domain => {
      // Lets `beforeEach` pick up the backend, so that the tests can reach its hub and sessions
      // directly.
      world.backend = backend
      return {
        signals: {
          'demo.tap': () => ({ messageRound: ++world.taps }),
          // The connection ends after the work and before its answer.
          'demo.tap_and_drop': () => {
            // Closing takes the socket out of the OPEN state at once, while this handler still
            // runs to its end. The tap is counted, but the gateway's `send` then returns false and
            // the ack goes nowhere.
            backend.hub.dropAll()
            return { messageRound: ++world.taps }
          },
        },
      }
    },
  ],
}))

let server: Server
let backend: Backend
let origin: string
let token: string
let client: GatewayClient
let signal: SignalSubmitter

beforeEach(async () => {
  world.taps = 0
  const local = startLocalServer()
  // Filled while the server starts, so this can't move above `startLocalServer()`.
  backend = world.backend as Backend
  server = createServer(getRequestListener((request) => local.fetch(request)))
  server.on('upgrade', (request, socket, head) => local.upgrade(request, socket, head))
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  origin = `127.0.0.1:${(server.address() as AddressInfo).port}`
  token = openSession(backend, 'user', 'device')

  client = new GatewayClient({
    create(url) {
      const socket = new WebSocket(url)
      // In Node, `ws` hands out Buffers by default; this makes binary frames arrive as they would
      // in a browser.
      socket.binaryType = 'arraybuffer'
      return socket
    },
  })
  signal = new SignalSubmitter(client, 'user', 'device')
  await client.connect(`ws://${origin}/v1/gateway/ws`, token, 'device')
})

afterEach(() => {
  // `server.close()` only stops new connections and leaves an upgraded socket open, so the client
  // hangs up first.
  client.disconnect()
  server.close()
})

test('a signal whose answer was lost with the connection has one effect', async () => {
  // The fixed id `event` ties the repeated submission to the first. The second answer must repeat
  // round 1 with `deduped`, while the counter stays at 1.
  const ack = await signal.submit('demo', 'demo.tap_and_drop', {}, 'event')
  expect(ack).toMatchObject({ clientEventId: 'event', messageRound: 1, deduped: true })
  expect(world.taps).toBe(1)
})

test('commands given while nobody listens arrive in order after the reconnect', async () => {
  const received: unknown[] = []
  client.on('cmd.frontend', ({ commandId }) => received.push(commandId))
  // The connection may still be in the hub's set at this point, but its `send` returns false, so
  // both commands go to the queue and `admit` delivers them at the next connect.
  backend.hub.dropAll()
  for (const commandId of ['a', 'b']) {
    backend.hub.command('user', { appId: 'demo', commandType: 'demo.show', payload: {}, commandId })
  }
  await vi.waitFor(() => expect(received).toEqual(['a', 'b']), 3000)
})

test('a revoked token ends in session_invalid and no further attempt', async () => {
  // Listening begins before the sessions end, so the rejection can't be missed.
  const rejection = new Promise<GatewayFrame>((resolve) => client.on('connect.rejected', resolve))
  endSessions(backend, ({ userId }) => userId === 'user')
  expect(await rejection).toMatchObject({ code: 'session_invalid' })
  // Even a nudge must not bring the client back once its token was refused.
  client.wake()
  expect(client.state).toBe('disconnected')
})

test('nobody speaks for another user, over the gateway or over HTTP', async () => {
  // Envelopes now name `other`, while the token still belongs to `user`.
  signal.setIdentity('other', 'device')
  const refusal = { code: 'forbidden_user' }
  await expect(signal.submit('demo', 'demo.tap', {})).rejects.toMatchObject(refusal)
  const response = await fetch(`http://${origin}/v1/gateway/signal`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}` },
    body: JSON.stringify({ id: 'event', envelope: signal.buildEnvelope('demo', 'demo.tap', {}) }),
  })
  expect(await response.json()).toMatchObject({ type: 'error', ...refusal })
  // Both refusals have to come before the handler runs, or the counter would have moved.
  expect(world.taps).toBe(0)
})

test('a stream reaches whoever serves its type', async () => {
  const mux = new GatewayStreamMux(client)
  const stream = { streamId: 1, streamType: 'demo.echo', subjectId: 'subject' }
  // Nobody serves `demo.echo` yet. The same stream id is opened again below, so a refused stream
  // must not occupy its id.
  await expect(mux.open(stream)).rejects.toMatchObject({ code: 'stream_type_unsupported' })

  const ended = vi.fn()
  // Added while the client is already connected: a type must be found without a new connection.
  backend.hub.streamTypes.set('demo.echo', ({ subjectId, sendControl, sendPcm }) => ({
    opened: () => sendControl({ type: 'hello', subjectId }),
    control: ({ word }) => sendControl({ type: 'said', word }),
    pcm: sendPcm,
    closed: ended,
  }))
  const heard: unknown[] = []
  await mux.open(stream, {
    // The greeting has no `word`, so its type `hello` is noted; the echo is noted by its word,
    // `hi`.
    onControl: ({ type, word }) => heard.push(word ?? type),
    onBinary: (payload) => heard.push([...payload]),
  })
  mux.sendControl(1, { word: 'hi' })
  mux.sendPcm(1, new Uint8Array([7, 8]))
  await vi.waitFor(() => expect(heard).toEqual(['hello', 'hi', [7, 8]]))
  mux.close(1, 'done')
  await vi.waitFor(() => expect(ended).toHaveBeenCalledWith('done'))
})
