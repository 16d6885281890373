import { Hono } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'
import type { Backend } from './context'
import { endSessions } from './domains/sessions'
import { ApiFailure, isRecord, readJson, text } from './http'

interface Fault {
  /** Start of the path, as in "/v1/me", or of a signal's kind. */
  path: string
  method?: string
  /** `lose`: what was asked is done, but its answer never arrives. */
  mode: 'fail' | 'hang' | 'slow' | 'lose'
  /** Whom it meets; everybody when it isn't given. */
  userId?: string
  status?: ContentfulStatusCode
  code?: string
  message?: string
  /** Pause of a slow answer. */
  ms?: number
  times: number
}

/** What tests and demos have asked to go wrong next. */
export class Faults {
  private readonly faults: Fault[] = []
  private refusals: { code: string; userId?: string }[] = []

  add(fault: Fault): void {
    this.faults.push(fault)
  }

  take(method: string, path: string, userId = ''): Fault | null {
    const fault = this.faults.find(
      (each) =>
        path.startsWith(each.path) &&
        (each.method ?? method) === method &&
        (each.userId ?? userId) === userId,
    )
    if (!fault) return null
    fault.times -= 1
    if (fault.times <= 0) this.faults.splice(this.faults.indexOf(fault), 1)
    return fault
  }

  refuseNext(code: string, times: number, userId?: string): void {
    for (let left = times; left > 0; left -= 1) this.refusals.push({ code, userId })
  }

  takeRefusal(visitor = ''): string | null {
    const at = this.refusals.findIndex(({ userId }) => (userId ?? visitor) === visitor)
    return this.refusals.splice(at, at < 0 ? 0 : 1)[0]?.code ?? null
  }

  clear(): void {
    this.faults.length = 0
    this.refusals = []
  }
}

/** Lets the call fail, wait or never end, as was asked. One whose answer gets lost goes on as if nothing were. */
export async function meetFault(fault: Fault): Promise<void> {
  if (fault.mode === 'lose') return
  if (fault.mode === 'hang') await new Promise<never>(() => undefined)
  if (fault.mode === 'fail') {
    throw new ApiFailure(fault.status ?? 500, fault.code ?? 'internal_error', fault.message)
  }
  await new Promise((resolve) => setTimeout(resolve, fault.ms ?? 2000))
}

/** The line breaks after the first byte, so that no browser asks again by itself. */
export function brokenAnswer(): Response {
  const body = new ReadableStream({
    start: (stream) => stream.enqueue(new TextEncoder().encode(' ')),
    async pull(stream) {
      await new Promise((resolve) => setTimeout(resolve, 50))
      stream.error(new Error('The answer was lost on its way'))
    },
  })
  return new Response(body, { headers: { 'content-type': 'application/json' } })
}

/** The control side: lets a test or a demo play the part of the world behind the server. */
export function createControl(backend: Backend, faults: Faults): Hono {
  const app = new Hono().basePath('/local')
  app.post('/push', async (context) => {
    const { userId, frame } = await readJson(context)
    if (isRecord(frame)) backend.hub.push(text(userId), { ...frame, type: text(frame.type) })
    return context.json({})
  })
  app.post('/command', async (context) => {
    const { userId, ...command } = await readJson(context)
    backend.hub.command(text(userId), {
      appId: text(command.appId),
      commandType: text(command.commandType),
      payload: isRecord(command.payload) ? command.payload : {},
      commandId: text(command.commandId) || undefined,
    })
    return context.json({})
  })
  app.post('/fault', async (context) => {
    faults.add({ mode: 'fail', times: 1, ...(await readJson(context)) } as Fault)
    return context.json({})
  })
  app.post('/refuse-connects', async (context) => {
    const { code, times, userId } = await readJson(context)
    faults.refuseNext(text(code), Number(times) || 1, text(userId) || undefined)
    return context.json({})
  })
  app.post('/heal', (context) => {
    faults.clear()
    return context.json({})
  })
  app.post('/revoke', async (context) => {
    const userId = text((await readJson(context)).userId)
    endSessions(backend, (session) => session.userId === userId)
    return context.json({})
  })
  app.post('/drop', async (context) => {
    backend.hub.dropAll(text((await readJson(context)).userId) || undefined)
    return context.json({})
  })
  return app
}
