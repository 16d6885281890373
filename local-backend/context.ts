import type { Hono } from 'hono'
import type { Hub } from './hub'
import type { RequestEnv } from './http'
import type { BackendSettings } from './settings'
import type { StateFile } from './state'

/** What a domain works with. */
export interface Backend {
  settings: BackendSettings
  state: StateFile
  /** The users' open sockets: frames, commands and notifications go out here. */
  hub: Hub
  /** Runs after the given pause, or at once when the server is set to `instant`. Ends with the server. */
  later(ms: number, work: () => void | Promise<void>): void
}

export interface SignalInput {
  userId: string
  clientEventId: string
  envelope: Record<string, unknown>
  payload: Record<string, unknown>
}

/** Does what the signal asks and returns the fields of its ack. Throw `ApiFailure` to refuse it. */
export type SignalHandler = (input: SignalInput) => Record<string, unknown> | Promise<Record<string, unknown>>

/**
 * One subject of the server, one file in `domains/`. Routes under `/v1` are reached only with a valid
 * token, unless the path is listed in `open`.
 */
export interface Domain {
  open?: string[]
  routes?(app: Hono<RequestEnv>): void
  signals?: Record<string, SignalHandler>
  /** Further calls under `/local/` for tests and demos; `readJson` gives their body. */
  control?(app: Hono): void
  /** Called right after a user's socket was admitted. */
  connected?(userId: string): void
}

export type CreateDomain = (backend: Backend) => Domain
