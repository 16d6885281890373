import { callApi } from '@/platform/call-api'
import { fieldsOf, trimmedText } from '@/platform/read-values'

const FRESH_MS = 60_000

interface RemoteConfigOptions<T> {
  path: string
  /** Null when the server's answer makes no sense. */
  read: (config: Record<string, unknown>) => T | null
  /** Whether the last good config serves while the server can't be asked. */
  outlivesFailure?: boolean
  /** What is asked for anew isn't answered by a request that began before. */
  refreshesAnew?: boolean
}

/** A small setting of the server that many moments ask for: one request a minute. */
export function createRemoteConfig<T>({
  path,
  read,
  outlivesFailure = true,
  refreshesAnew = false,
}: RemoteConfigOptions<T>) {
  let last: T | null = null
  let loadedAt = -Infinity
  let failedAt = -Infinity
  let running: Promise<T | null> | null = null

  async function request(): Promise<T | null> {
    try {
      const { ok, fields } = await callApi(path, { token: null })
      const config = read(ok ? fieldsOf(fields.config) : {})
      if (config === null) throw new Error(`invalid config: ${path}`)
      last = config
      loadedAt = Date.now()
      failedAt = -Infinity
      return config
    } catch {
      failedAt = Date.now()
      return outlivesFailure ? last : null
    }
  }

  return async function load({ refresh = false } = {}): Promise<T | null> {
    const isRecent = (at: number) => Date.now() - at < FRESH_MS
    if (!refresh && isRecent(failedAt)) return outlivesFailure ? last : null
    if (!refresh && isRecent(loadedAt)) return last
    if (refresh && refreshesAnew) await running
    running ??= request().finally(() => {
      running = null
    })
    return running
  }
}

export interface PromptTexts {
  title: string
  body: string
  buttonText: string
}

/** Null unless all three are there. */
export function readPromptTexts(raw: Record<string, unknown>): PromptTexts | null {
  const texts = {
    title: trimmedText(raw.title),
    body: trimmedText(raw.body),
    buttonText: trimmedText(raw.buttonText),
  }
  return Object.values(texts).every(Boolean) ? texts : null
}
