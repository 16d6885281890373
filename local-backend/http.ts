import type { Context } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'
import type { Session } from './domains/sessions'

/** What every `/v1` handler finds in its context. */
export interface RequestEnv {
  Variables: { session: Session }
}

export type RequestContext = Context<RequestEnv>

/** Thrown by a handler or signal handler; becomes `{error, message}` with its status, or an error frame. */
export class ApiFailure extends Error {
  constructor(
    readonly status: ContentfulStatusCode,
    readonly code: string,
    message = code,
    readonly extra: Record<string, unknown> = {},
  ) {
    super(message)
  }
}

export async function readJson(context: {
  req: { json(): Promise<unknown> }
}): Promise<Record<string, unknown>> {
  const body: unknown = await context.req.json().catch(() => null)
  return isRecord(body) ? body : {}
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

export function text(value: unknown): string {
  return typeof value === 'string' ? value.trim() : ''
}
