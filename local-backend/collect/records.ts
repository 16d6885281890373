/*
 * Keeps notebooks and their entries in one slice of the server's state, shared by all users. The
 * lookups filter by owner, a pair of user and account, and throw a 404 when an id isn't among the
 * owner's own. Asking for the folders of an owner who has none creates the first two, so even a
 * read can write. The objects handed out are the stored ones: whoever changes them must call
 * `state.changed()`.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { ApiFailure } from '../http'

export interface Notebook {
  id: string
  userId: string
  account: string
  isDefault: boolean
  sortOrder: number
  createdAt: string
  /** Name, cover and paper, as the app sent them. */
  look: Record<string, unknown>
}

/**
 * Comments are entries too. What sets them apart is `hostItemId`, which points to the entry they
 * stand under.
 */
export interface Entry {
  id: string
  userId: string
  account: string
  folderId: string
  contentType: string
  sourceAppId: string
  sourceKind: string
  sourceRef: string
  title: string | null
  bodyText: string
  media: { kind: string; objectKey: string; durationMs?: number }[]
  /**
   * Null means undated; `byTime` puts such entries last.
   */
  occurredAt: string | null
  createdAt: string
  zhTranslation?: string
  hostItemId?: string
  /**
   * Set on a comment that answers another comment; `hostItemId` still names the entry above them
   * both.
   */
  parentCommentItemId?: string
  parentCommentAuthorName?: string
  relatedCharacterId?: string
  relatedCharacterName?: string
  audienceCharacterId?: string
  audienceCharacterName?: string
  appearance?: Record<string, unknown>
  walletSnapshot?: Record<string, unknown> | null
}

interface Notebooks {
  folders: Notebook[]
  entries: Entry[]
}

/** What lies on the shelf of somebody who has never been there. */
const FIRST_LOOKS = [
  {
    name: '日常手帐',
    coverStyle: 'linen',
    coverColorHex: '#F5E7AE',
    pageStyle: 'dots',
    pageColorHex: '#FFF9E8',
    coverLayout: [{ id: 'title', kind: 'title', slot: 'center', rotation: 0, variant: 'tape' }],
  },
  {
    name: '小确幸',
    coverStyle: 'gingham',
    coverColorHex: '#EBCACB',
    pageStyle: 'dots',
    coverLayout: [
      { id: 'title', kind: 'title', slot: 'center', rotation: -2, variant: 'paper' },
      { id: 'berry', kind: 'sticker', slot: 'top-right', rotation: 8, assetId: 'strawberry' },
      { id: 'bird', kind: 'sticker', slot: 'bottom-left', rotation: -6, assetId: 'blue-bird' },
    ],
  },
]

export const notebooksIn = (backend: Backend): Notebooks =>
  backend.state.slice<Notebooks>('notebooks', () => ({ folders: [], entries: [] }))

export interface Owner {
  userId: string
  account: string
}

/**
 * Both ids have to match, so one user's accounts don't see each other's notebooks.
 */
const isOf =
  ({ userId, account }: Owner) =>
  (each: Owner) =>
    each.userId === userId && each.account === account

export function foldersOf(backend: Backend, owner: Owner): Notebook[] {
  const { folders } = notebooksIn(backend)
  const own = folders.filter(isOf(owner))
  if (own.length) return own
  // The first look becomes the default notebook.
  const first = FIRST_LOOKS.map((look, index) => addFolder(backend, owner, look, index === 0))
  backend.state.changed()
  return first
}

/**
 * Stores the folder but doesn't report the change, so that several can be added with one report.
 * The caller has to call `state.changed()` afterwards.
 */
export function addFolder(
  backend: Backend,
  { userId, account }: Owner,
  look: Record<string, unknown>,
  isDefault = false,
): Notebook {
  const { folders } = notebooksIn(backend)
  // `sortOrder` counts the folders of all owners: if others hold two, a newcomer's first pair gets
  // 2 and 3. It is good for comparing, not as a position within one owner's shelf.
  const folder = {
    id: randomUUID(),
    userId,
    account,
    isDefault,
    sortOrder: folders.length,
    createdAt: new Date().toISOString(),
    look,
  }
  folders.push(folder)
  return folder
}

/**
 * The array is a filtered copy, so pushing to it stores nothing; new entries go into
 * `notebooksIn(backend).entries`.
 */
export function entriesOf(backend: Backend, owner: Owner): Entry[] {
  return notebooksIn(backend).entries.filter(isOf(owner))
}

export function findFolder(backend: Backend, owner: Owner, id: unknown): Notebook {
  // Goes through `foldersOf`, so a lookup by a new owner creates the first notebooks and then
  // still fails for an unknown id.
  const found = foldersOf(backend, owner).find((each) => each.id === id)
  if (!found) throw new ApiFailure(404, 'collection_folder_not_found', '找不到这本手帐')
  return found
}

export function findEntry(backend: Backend, owner: Owner, id: unknown): Entry {
  const found = entriesOf(backend, owner).find((each) => each.id === id)
  if (!found) throw new ApiFailure(404, 'collection_item_not_found', '找不到这条收藏')
  return found
}

/** By when it happened, undated entries last; the app expects the same order. */
export function byTime(a: Entry, b: Entry): number {
  // If one date is missing, the difference is Infinity and that entry goes last. If both are,
  // Infinity - Infinity is NaN, which is falsy, so `||` moves on to `createdAt`. The id settles
  // what is left and keeps the order stable from one page to the next.
  const time = (value: string | null) => (value ? Date.parse(value) : Infinity)
  return (
    time(a.occurredAt) - time(b.occurredAt) || time(a.createdAt) - time(b.createdAt) || (a.id < b.id ? -1 : 1)
  )
}
