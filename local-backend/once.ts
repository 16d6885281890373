import type { MiddlewareHandler } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'
import { readJson, text, type RequestEnv } from './http'
import type { StateFile } from './state'

interface Memory {
  answers: Record<string, unknown>
}

const REMEMBERED = 20_000

/** Does each event once: the same key again gets the first answer and has no effect. */
export class Once {
  private readonly memory: Memory
  private readonly running = new Map<string, Promise<unknown>>()

  constructor(private readonly state: StateFile) {
    this.memory = state.slice('once', () => ({ answers: {} }))
  }

  /** What was refused may be tried again: only an answer that `isDone` is remembered. */
  async run<Answer>(
    key: string,
    work: () => Promise<Answer>,
    isDone: (answer: Answer) => boolean = () => true,
  ): Promise<{ answer: Answer; isRepeat: boolean }> {
    const running = this.running.get(key)
    // Without a pause where nothing runs: two that come at the same moment would both go on.
    const earlier = this.memory.answers[key] ?? (running && (await running))
    if (earlier) return { answer: earlier as Answer, isRepeat: true }
    const working = work()
    this.running.set(key, working)
    try {
      const answer = await working
      if (isDone(answer)) this.remember(key, answer)
      return { answer, isRepeat: false }
    } finally {
      this.running.delete(key)
    }
  }

  private remember(key: string, answer: unknown): void {
    this.memory.answers[key] = answer
    const keys = Object.keys(this.memory.answers)
    for (const old of keys.slice(0, Math.max(0, keys.length - REMEMBERED))) delete this.memory.answers[old]
    this.state.changed()
  }
}

/** For every call that makes something new: its body names the event. */
export function eachEventOnce(once: Once, state: StateFile): MiddlewareHandler<RequestEnv> {
  return async (context, next) => {
    const { method, path } = context.req
    const isJson = context.req.header('content-type')?.startsWith('application/json')
    const eventId = method === 'POST' && isJson ? text((await readJson(context)).clientEventId) : ''
    if (!eventId) return next()
    const key = `${context.get('session')?.userId}:${path}:${eventId}`
    const work = async () => {
      await next()
      return { status: context.res.status, body: await context.res.clone().text() }
    }
    const { answer, isRepeat } = await once.run(key, work, ({ status }) => status < 400)
    await state.written()
    if (!isRepeat) return
    const headers = { 'content-type': 'application/json' }
    return context.body(answer.body, answer.status as ContentfulStatusCode, headers)
  }
}
