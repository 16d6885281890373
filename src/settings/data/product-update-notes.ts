import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'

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
  const [newest] = readList(await getNotes('headline', { limit: 1, headline: true })).items
  return newest?.id && newest.title ? { id: newest.id, title: newest.title } : null
}

export async function markProductUpdateNotesRead(): Promise<{ ok: true }> {
  const token = getAccessToken()
  if (!token) throw new Error('尚未登录')
  const response = await fetch(apiUrl(`${PATH}/me/read`), {
    method: 'POST',
    headers: { Accept: 'application/json', Authorization: `Bearer ${token}` },
  })
  if (!response.ok) throw new Error(`product_update_notes_mark_read_failed:${response.status}`)
  return { ok: true }
}

export function resolveAboutVersion(displayVersion?: string | null, nativeVersion?: string | null): string {
  return [ABOUT_VERSION, displayVersion, nativeVersion].map(bareVersion).find(Boolean) ?? ''
}

export function aboutVersionLabel(displayVersion?: string | null): string {
  const version = bareVersion(ABOUT_VERSION)
  return version ? `版本 ${version}` : (displayVersion?.trim() ?? '')
}

const bareVersion = (version?: string | null): string => version?.trim().replace(/^版本\s+/, '') ?? ''

async function getNotes(what: string, asked: { limit: number; headline: boolean }): Promise<unknown> {
  const query = new URLSearchParams()
  if (Number.isFinite(asked.limit) && asked.limit >= 1) query.set('limit', String(Math.floor(asked.limit)))
  if (asked.headline) query.set('headline', '1')
  const search = String(query)
  const response = await fetch(apiUrl(search ? `${PATH}?${search}` : PATH), {
    headers: { Accept: 'application/json' },
  })
  if (!response.ok) throw new Error(`product_update_notes_${what}_failed:${response.status}`)
  return response.json()
}

function readList(answer: unknown): ProductUpdateNoteList {
  const { displayVersion, items } = Object(answer) as { displayVersion?: unknown; items?: unknown }
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  return {
    displayVersion: text(displayVersion).trim() || null,
    items: (Array.isArray(items) ? items : []).map((item: unknown) => {
      const { id, title, body } = Object(item) as Record<string, unknown>
      return { id: text(id), title: text(title), body: text(body) }
    }),
  }
}
