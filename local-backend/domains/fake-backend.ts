/*
 * Builds a small backend around the given domains, with a temporary state directory and a fixed
 * session, and offers ways to call them. Requests pass through a real router, while signals go
 * straight to their handler. Commands sent to the hub are recorded so that tests can look at them
 * afterwards.
 */
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { Hono } from 'hono'
import { vi } from 'vitest'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, type RequestEnv } from '../http'
import { Hub } from '../hub'
import { StateFile } from '../state'

const USER = 'user'

/** A few domains for one signed-in user, with the time in the test's hand; for tests only. */
export function createFakeBackend(...create: CreateDomain[]) {
  const stateDir = fs.mkdtempSync(path.join(os.tmpdir(), 'domains-'))
  const state = new StateFile(stateDir)
  const backend: Backend = {
    settings: { stateDir, instant: false },
    state,
    hub: new Hub(state),
    // The timer function is looked up at each call, so fake timers that are installed by then
    // decide when the work runs.
    later: (ms, work) => void setTimeout(work, ms),
  }
  // Spied on before the domains exist, so commands sent during their creation are recorded too.
  const commands = vi.spyOn(backend.hub, 'command')
  const domains = create.map((each) => each(backend))
  const app = new Hono<RequestEnv>()
  // Has to come before the routes, which expect a session to be set.
  app.use((context, next) => {
    context.set('session', { id: 's', userId: USER, tokenHash: '', deviceId: 'd', createdAt: '' })
    return next()
  })
  app.onError((error, context) =>
    error instanceof ApiFailure
      ? context.json({ error: error.code, message: error.message }, error.status)
      : context.text(String(error), 500),
  )
  // Control routes aren't mounted here, so tests can't reach them through this app.
  for (const domain of domains) domain.routes?.(app)

  return {
    backend,
    userId: USER,
    /** What was pushed under this name, oldest first. */
    pushed: (name: string) =>
      commands.mock.calls
        .map(([, command]) => command)
        .filter(({ commandType }) => commandType.endsWith(`.${name}`))
        .map(({ payload }) => payload),
    /** Takes the place of `fetch` for the app's own client. */
    fetch: async (address: string, init?: RequestInit) => app.request(address, init),
    async get(address: string): Promise<Record<string, unknown>> {
      // A failure with a code resolves to its error body; an unexpected one is plain text and
      // makes the parsing reject.
      return (await app.request(address)).json()
    },
    async signal(kind: string, payload: Record<string, unknown>): Promise<Record<string, unknown>> {
      const handler = domains.map(({ signals }) => signals?.[`rerazozivuriv.${kind}`]).find(Boolean)
      if (!handler) throw new Error(`no handler for ${kind}`)
      // Called without the router, so a failure thrown by the handler rejects with its code
      // intact.
      return handler({ userId: USER, clientEventId: 'event', envelope: {}, payload })
    },
    close() {
      state.write()
      fs.rmSync(stateDir, { recursive: true })
    },
  }
}
