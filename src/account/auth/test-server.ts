/*
 * Replaces fetch with a table of answers by path, so that pages can be tested without a server.
 * The returned list grows as requests come in.
 */
import { vi } from 'vitest'

type Body = Record<string, unknown>

/** Answers the pages' requests in tests and keeps what was asked; telemetry is swallowed. */
export function fakeAuthServer(answers: Record<string, (body: Body) => Body | Error>) {
  vi.spyOn(navigator, 'sendBeacon').mockReturnValue(true)
  const calls: { path: string; body: Body }[] = []
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    const path = new URL(String(url)).pathname.replace('/v1/auth/', '')
    const body = JSON.parse(String(init?.body ?? '{}')) as Body
    const answer = answers[path]?.(body)
    // A path without an answer gets an empty object and is not recorded.
    if (!answer) return new Response('{}')
    calls.push({ path, body })
    // An Error stands for a refusal: its message travels as the server's error code, with status
    // 400.
    return answer instanceof Error
      ? Response.json({ error: answer.message, message: '' }, { status: 400 })
      : Response.json(answer)
  })
  return calls
}

export const SIGNED_IN = { accessToken: 'token', user: { id: 'anna' } }
