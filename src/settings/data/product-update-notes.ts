/*
 * Fetches the product's update notes, as a list or just the newest title, marks them read, and
 * works out the version text to show. Both reads go through `getNotes`, which sends no token, and
 * then `readList`, which shapes the unknown answer. Marking as read needs a session and throws
 * before any call without one.
 */
import { getAccessToken } from '@/core/session/access'
import { callApi } from '@/platform/call-api'
import { fieldsOf, listOf, textOf } from '@/platform/read-values'

/** The version of this client's contents, whatever phone app is around it. */
export const ABOUT_VERSION = '1.11.0'

export interface ProductUpdateNote {
  id: string
  title: string
  /** Markdown. */
  body: string
}

export interface ProductUpdateNoteList {
  /** The version in the server's own words. */
  displayVersion: string | null
  items: ProductUpdateNote[]
}

const PATH = '/v1/product-update-notes'

export async function listProductUpdateNotes({
  limit = 0,
  headline = false,
}: { limit?: number; headline?: boolean } = {}): Promise<ProductUpdateNoteList> {
  return readList(await getNotes('list', { limit, headline }))
}

/** The newest note's title, for a row that leads to it. */
export async function getProductUpdateNotesHeadline(): Promise<{ id: string; title: string } | null> {
  // An empty list leaves `newest` undefined. A note without an id or a title counts as none, so
  // the caller gets null and not half a note.
  const [newest] = readList(await getNotes('headline', { limit: 1, headline: true })).items
  return newest?.id && newest.title ? { id: newest.id, title: newest.title } : null
}

export async function markProductUpdateNotesRead(): Promise<{ ok: true }> {
  if (!getAccessToken()) throw new Error('尚未登录')
  const { ok, status } = await callApi(`${PATH}/me/read`, { method: 'POST' })
  if (!ok) throw new Error(`product_update_notes_mark_read_failed:${status}`)
  return { ok: true }
}

/**
 * The first version that is not blank wins, in the order of the array. With ABOUT_VERSION at
 * '1.11.0' the result is '1.11.0'; the two arguments matter only if that constant is blank.
 */
export function resolveAboutVersion(displayVersion?: string | null, nativeVersion?: string | null): string {
  return [ABOUT_VERSION, displayVersion, nativeVersion].map(bareVersion).find(Boolean) ?? ''
}

/**
 * The server's wording is a fallback here and keeps its own prefix. With the constant as it stands
 * the label is '版本 1.11.0'.
 */
export function aboutVersionLabel(displayVersion?: string | null): string {
  const version = bareVersion(ABOUT_VERSION)
  return version ? `版本 ${version}` : (displayVersion?.trim() ?? '')
}

/**
 * '版本 1.2' becomes '1.2', but '版本1.2' is kept whole, as the pattern asks for a space. Null and
 * undefined become ''.
 */
const bareVersion = (version?: string | null): string => version?.trim().replace(/^版本\s+/, '') ?? ''

async function getNotes(what: string, asked: { limit: number; headline: boolean }): Promise<unknown> {
  // The default 0, like NaN or Infinity, asks for no limit; 2.7 is sent as 2.
  const isLimited = Number.isFinite(asked.limit) && asked.limit >= 1
  const query = {
    limit: isLimited ? Math.floor(asked.limit) : undefined,
    headline: asked.headline ? 1 : undefined,
  }
  const { ok, status, json } = await callApi(PATH, { query, token: null })
  if (!ok) throw new Error(`product_update_notes_${what}_failed:${status}`)
  return json
}

function readList(answer: unknown): ProductUpdateNoteList {
  const { displayVersion, items } = fieldsOf(answer)
  return {
    displayVersion: textOf(displayVersion).trim() || null,
    items: listOf(items).map((item) => {
      const { id, title, body } = fieldsOf(item)
      return { id: textOf(id), title: textOf(title), body: textOf(body) }
    }),
  }
}
