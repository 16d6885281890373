/*
 * Speaks to the letters' endpoints and hands out records in the form that the rest of the data
 * code expects. Reads go through get, which adds the root path, while saving and deleting surfaces
 * call the http client directly with a method and a body. Answers about letters, counts and
 * surfaces pass a contract check before use and otherwise end in an error with a code as its
 * message. On the way out, letters gain a local unlocking time, surfaces a uniform key and peers a
 * checked age.
 */
import { CharactersHttp, type CharactersRequest } from '@/characters/data/characters-http'
import type { ApiCall } from '@/platform/call-api'
import { listOf, textOf } from '@/platform/read-values'
import {
  isCountRows,
  isLetterPage,
  isListed,
  isSavedSurface,
  isSurfacePage,
  isThread,
} from './letter-contracts'
import type {
  Letter,
  LetterCatalog,
  LetterCountRow,
  LetterListQuery,
  LetterPage,
  LetterPeer,
  LetterSurface,
  LetterSurfaceInput,
  LetterSurfaceKind,
  LetterThread,
  LetterTier,
} from './letter-records'

const ROOT = '/v1/corvaneletter'
const LISTS = { paper: 'papers', envelope: 'envelopes' } as const
const LOWEST_AGE = 1
const HIGHEST_AGE = 100_000

/** Reads letters and saves own papers; letters change through signals. What breaks the contract is refused. */
export class LetterApi {
  private readonly http: LetterHttp

  constructor(
    httpBase: string,
    getAccessToken: () => string | null,
    getActingCharacterId: () => string | null = () => null,
  ) {
    this.http = new LetterHttp('', getAccessToken, getActingCharacterId)
    // The client starts with an empty base so that the first address is trimmed in the same place
    // as later ones.
    this.setHttpBase(httpBase)
  }

  setHttpBase(origin: string): void {
    // Paths begin with a slash, so one at the end of the base would be doubled.
    this.http.base = origin.replace(/\/$/, '')
  }

  get(path: string, query?: CharactersRequest['query']): Promise<Record<string, unknown>> {
    return this.http.call(ROOT + path, { query }, 'code-first')
  }

  async fetchLetters(filter: LetterListQuery, cursor: string | null): Promise<LetterPage> {
    // A false deliverDue or legacyAge counts as unset. selfAddressed has three states: true and
    // false are both sent as text, and undefined sets no filter.
    const page = await this.get('/letters', {
      limit: 50,
      mailboxKey: filter.mailboxKey,
      direction: filter.direction,
      peerCharacterId: filter.peerCharacterId || undefined,
      excludeMailboxKey: filter.excludeMailboxKey,
      deliverDue: filter.deliverDue ? 'true' : undefined,
      legacyAge: filter.legacyAge ? 'true' : undefined,
      selfAddressed: filter.selfAddressed === undefined ? undefined : String(filter.selfAddressed),
      cursor: cursor || undefined,
    })
    // The cursor is passed along so that a page pointing back to itself is refused.
    if (!isLetterPage(page, cursor)) throw new Error('letter_list_contract_invalid')
    return { ...page, letters: page.letters.map(received) }
  }

  async fetchThread(letterPublicId: string): Promise<LetterThread> {
    const thread = await this.get(`/letters/${encodeURIComponent(letterPublicId)}/thread`)
    if (!isThread(thread)) throw new Error('letter_thread_contract_invalid')
    return { ...thread, letters: thread.letters.map(received) }
  }

  async fetchCounts(): Promise<LetterCountRow[]> {
    const { counts } = await this.get('/letter-counts')
    if (!isCountRows(counts)) throw new Error('letter_counts_contract_invalid')
    // A missing unreadCount becomes null, so readers have one form of unknown to handle, distinct
    // from 0.
    return counts.map((row) => ({ ...row, unreadCount: row.unreadCount ?? null }))
  }

  async fetchLetter(letterPublicId: string): Promise<Letter> {
    const letter = await this.get(`/letters/${encodeURIComponent(letterPublicId)}`)
    // The answer must be the very letter that was asked for. An empty text passes, a missing one
    // doesn't.
    const isIt = letter.letterPublicId === letterPublicId && typeof letter.paperBody === 'string'
    if (!isIt) throw new Error('letter_detail_contract_invalid')
    return received(letter as unknown as Letter)
  }

  async fetchSurfaces(kind: LetterSurfaceKind): Promise<LetterSurface[]> {
    const surfaces: LetterSurface[] = []
    // Follows the cursors until a page brings none, and returns the pages joined in their order. A
    // failure on a later page discards what was gathered.
    for (let cursor: string | undefined; ;) {
      const page = await this.get(`/${LISTS[kind]}`, { cursor })
      // The check needs a key on the entries, so they are keyed first.
      const listed = keyed(page[LISTS[kind]], kind)
      const { nextCursor } = page
      if (!isSurfacePage(listed, nextCursor)) throw new Error('letter_catalog_contract_invalid')
      surfaces.push(...listed)
      const next = textOf(nextCursor)
      if (!next) return surfaces
      // The same cursor again would fetch the same page without end.
      if (next === cursor) throw new Error('letter_catalog_cursor_invalid')
      cursor = next
    }
  }

  async fetchCatalog(): Promise<LetterCatalog> {
    // The name serves as both the path and the field of the answer that holds the list.
    const list = async <Entry>(name: string) => listOf((await this.get(`/${name}`))[name]) as Entry[]
    // The lists are fetched side by side, and one failure fails the whole catalogue, so a partial
    // one is never returned.
    const [types, tiers, fonts, peers, papers, envelopes] = await Promise.all([
      list<LetterCatalog['types'][number] & { enabled?: boolean }>('types'),
      list<LetterTier>('tiers'),
      list<LetterCatalog['fonts'][number]>('fonts'),
      list<LetterPeer>('peers'),
      this.fetchSurfaces('paper'),
      this.fetchSurfaces('envelope'),
    ])
    // A type without an enabled field is left out, just like a disabled one.
    return {
      types: types.filter(({ enabled }) => enabled === true),
      tiers,
      fonts,
      peers: peers.map((peer) => ({ ...peer, currentAge: ageOf(peer.currentAge) })),
      papers: papers as LetterCatalog['papers'],
      envelopes: envelopes as LetterCatalog['envelopes'],
    }
  }

  async saveSurface(kind: LetterSurfaceKind, input: LetterSurfaceInput): Promise<LetterSurface> {
    // With a key the surface is changed by PATCH under its own path; without one it is created by
    // POST.
    const path = `${ROOT}/appearances/${kind}${input.key ? `/${encodeURIComponent(input.key)}` : ''}`
    const saved = await this.http.call(
      path,
      { method: input.key ? 'PATCH' : 'POST', body: input },
      'code-first',
    )
    if (!isSavedSurface(saved, input.key)) throw new Error('letter_appearance_result_invalid')
    return saved
  }

  async deleteSurface(kind: LetterSurfaceKind, key: string, revision: number): Promise<void> {
    const path = `${ROOT}/appearances/${kind}/${encodeURIComponent(key)}`
    const { ok } = await this.http.call(path, { method: 'DELETE', body: { revision } }, 'code-first')
    // A truthy answer isn't enough: the caller takes the surface off its list once this returns.
    if (ok !== true) throw new Error('letter_appearance_delete_unconfirmed')
  }
}

class LetterHttp extends CharactersHttp {
  constructor(
    base: string,
    getAccessToken: () => string | null,
    private readonly getActingCharacterId: () => string | null,
  ) {
    super(base, getAccessToken)
  }

  protected override signed(request: CharactersRequest): ApiCall {
    // Asked anew for each request, so the header follows a change of character. Without one the
    // header isn't added.
    const acting = this.getActingCharacterId()
    return { ...super.signed(request), ...(acting && { headers: { 'X-Acting-Character-Id': acting } }) }
  }
}

/** The device's clock may differ from the server's, so the moment of unlocking is kept on ours. */
function received(letter: Letter): Letter {
  const { locked, unlockAfterMs } = letter
  return locked && typeof unlockAfterMs === 'number'
    ? { ...letter, refreshAt: Date.now() + unlockAfterMs }
    : letter
}

function keyed(listed: unknown, kind: LetterSurfaceKind): unknown {
  // Anything but a list of objects is handed on unchanged, for isSurfacePage to refuse.
  if (!isListed(listed)) return listed
  // A paper with paperKey 'a' gets key 'a'; an entry without that field falls back on its own key.
  return listed.map((each) => ({ ...each, key: String(each[`${kind}Key`] || each.key) }))
}

function ageOf(age: unknown): number | null {
  // Both bounds are allowed: 1 and 100000 pass, while 0, 30.5 and the text '30' become null.
  return Number.isInteger(age) && Number(age) >= LOWEST_AGE && Number(age) <= HIGHEST_AGE ? Number(age) : null
}
