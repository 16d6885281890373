/*
 * Helpers for requests about themes: they take the user from the session, read values and names
 * from a body, find a record by its id and name the characters that a change touches. Input that
 * cannot be used ends in an ApiFailure.
 */
import type { Backend } from '../context'
import { ApiFailure, isRecord, text, type RequestContext } from '../http'
import { charactersOf } from '../domains/characters'
import type { Values } from './theme-state'

export const userOf = (context: RequestContext): string => context.get('session').userId
export const missing = () => new ApiFailure(404, 'not_found')

/**
 * Entries for which text gives nothing are left out, not refused; only a body that is no record
 * fails.
 */
export function readValues(given: unknown): Values {
  if (!isRecord(given)) throw new ApiFailure(400, 'values_required')
  const entries = Object.entries(given).flatMap(([key, value]) => (text(value) ? [[key, text(value)]] : []))
  return Object.fromEntries(entries)
}

export function readName(given: unknown): string {
  // A longer name is cut to 120 UTF-16 units without an error.
  const name = text(given).slice(0, 120)
  if (!name) throw new ApiFailure(400, 'display_name_required', '名称不能为空')
  return name
}

/** One of the user's own things. What the house gives can be looked at, but not changed. */
export function ownIn<T extends { id: string }>(items: T[], id: string | undefined): T {
  const item = items.find((each) => each.id === id)
  if (!item) throw id?.startsWith('official-') ? new ApiFailure(403, 'official_is_read_only') : missing()
  return item
}

/** The names of the user's characters whose phone fits. */
export const affected = (backend: Backend, userId: string, fits: (characterId: string) => boolean) => ({
  affected: charactersOf(backend, userId)
    .filter(({ id }) => fits(id))
    .map(({ displayName }) => ({ name: displayName })),
})
