/*
 * Builds the whole backend around one shared `Backend` object and answers both HTTP requests and
 * WebSocket upgrades. Each domain is created from that object and then adds its routes, signals
 * and controls to the common app. A `/v1` request passes the session check and the repeat guard
 * before it reaches a route. Signals sent over HTTP and over the gateway go through the same
 * `Signals` object, so an event repeated on the other way is recognised.
 */
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { Hono } from 'hono'
import type { Backend, Domain, SignalHandler } from './context'
import { brokenAnswer, createControl, Faults, meetFault } from './control'
import { domains } from './domains'
import { openDoor } from './door/door'
import { findSession } from './domains/sessions'
import { Gateway } from './gateway'
import { ApiFailure, type RequestEnv } from './http'
import { Hub } from './hub'
import { eachEventOnce, Once } from './once'
import type { BackendSettings } from './settings'
import { Signals } from './signals'
import { StateFile } from './state'

export interface LocalBackend {
  fetch(request: Request): Response | Promise<Response>
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void
  close(): void
}

export function createLocalBackend(settings: BackendSettings): LocalBackend {
  const state = new StateFile(settings.stateDir)
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const backend: Backend = {
    settings,
    state,
    hub: new Hub(state),
    later(ms, work) {
      // A rejected promise from the work is logged here, since nobody awaits the timer. Instant
      // mode still goes through a timer, so the work doesn't run before the caller has finished
      // its current step.
      const timer = setTimeout(
        async () => {
          timers.delete(timer)
          await Promise.resolve(work()).catch((error: unknown) => console.error('[local-backend]', error))
        },
        settings.instant ? 0 : ms,
      )
      timers.add(timer)
    },
  }
  const built = domains.map((create) => create(backend))
  const faults = new Faults()
  const once = new Once(state)
  const signals = new Signals(backend, collectSignals(built), once)
  const gateway = new Gateway(backend, signals, faults, (userId) =>
    built.forEach((each) => each.connected?.(userId)),
  )
  const app = createApp(backend, built, faults, signals, once)

  return {
    fetch: (request) => app.fetch(request),
    upgrade: (request, socket, head) => gateway.accept(request, socket, head),
    close() {
      // Timers go first so that no delayed work starts during the shutdown. The state is written
      // last and at once, which also saves changes still waiting for their delayed write.
      for (const timer of timers) clearTimeout(timer)
      gateway.close()
      state.write()
    },
  }
}

function createApp(
  backend: Backend,
  built: Domain[],
  faults: Faults,
  signals: Signals,
  once: Once,
): Hono<RequestEnv> {
  const app = new Hono<RequestEnv>()
  // Exact paths that work without a session. Their handlers can't count on one being set.
  const open = new Set(built.flatMap((domain) => domain.open ?? []))

  app.use('/v1/*', async (context, next) => {
    const token = context.req.header('authorization')?.replace(/^Bearer /, '') ?? ''
    const session = findSession(backend, token)
    // Taken before the session is required, so a fault can also meet a request that is about to be
    // refused with 401.
    const fault = faults.take(context.req.method, context.req.path, session?.userId)
    if (fault) await meetFault(fault)
    if (session) context.set('session', session)
    else if (!open.has(context.req.path)) throw new ApiFailure(401, 'unauthorized')
    await next()
    // The route has already run and its effects stay; only the answer is lost, as when a
    // connection breaks too late.
    if (fault?.mode === 'lose') context.res = brokenAnswer()
  })
  // Hono runs these in the order they are added, so the session is already set here. Domain routes
  // have to be added after both.
  app.use('/v1/*', eachEventOnce(once, backend.state))
  app.post('/v1/gateway/signal', async (context) => {
    const { id, envelope } = (await context.req.json()) as { id?: string; envelope?: unknown }
    return context.json({
      type: 'ack',
      id,
      ...(await signals.submit(context.get('session').userId, envelope)),
    })
  })
  for (const domain of built) domain.routes?.(app)
  const control = createControl(backend, faults)
  for (const domain of built) domain.control?.(control)
  openDoor(control)
  app.route('/', control)

  app.notFound((context) => context.json({ error: 'not_found', message: context.req.path }, 404))
  app.onError((error, context) => {
    if (error instanceof ApiFailure) {
      // The extra fields come last and can replace the two before them.
      return context.json({ error: error.code, message: error.message, ...error.extra }, error.status)
    }
    console.error('[local-backend]', context.req.method, context.req.path, error)
    return context.json({ error: 'internal_error', message: 'internal_error' }, 500)
  })
  return app
}

function collectSignals(built: Domain[]): Map<string, SignalHandler> {
  // When two domains handle the same kind of signal, the later one in `domains` wins without a
  // warning.
  return new Map(built.flatMap((domain) => Object.entries(domain.signals ?? {})))
}
