/*
 * Asks the server for bonds, their changes, translations and levels, and passes each answer to the
 * reader that gives it its type. A bond and its changes go through callWithStatus, which also
 * insists on a known status; the translation and the levels carry none and use the plain call. All
 * requests share one CharactersHttp, so a new base counts for those that follow.
 */
import { CharactersHttp, refusalOf, type CharactersRequest } from '@/characters/data/characters-http'
import { CALL_LIMITS } from '@/platform/call-api'
import { trimmedText } from '@/platform/read-values'
import { readBondChangePage, type BondChangeCursor, type BondChangePage } from './bond-change'
import { BOND_STATUSES, readNpcBond, type BondStatus, type NpcBond } from './npc-bond'
import { NPC_LEVELS_AT_ONCE, readNpcBondLevels, type NpcBondLevels } from './npc-bond-levels'

const NPCS = '/v1/relationship-progression/npcs'

/** The bonds between whom the user acts as and the characters. */
export class RelationshipProgressionApi {
  private readonly http: CharactersHttp

  constructor(httpBase: string, getAccessToken: () => string | null | undefined) {
    this.http = new CharactersHttp(httpBase, getAccessToken)
  }

  /**
   * The paths begin with a slash, so one at the end of the base is taken off.
   */
  setHttpBase(base: string): void {
    this.http.base = base.replace(/\/$/, '')
  }

  async fetchNpcBond(npcCharacterId: string): Promise<NpcBond> {
    // Encoding keeps an id with a slash in it within its own part of the path.
    const { answer, status } = await this.callWithStatus(`${NPCS}/${encodeURIComponent(npcCharacterId)}`)
    return readNpcBond(answer, status)
  }

  /** Newest first; a cursor asks for what came before it. */
  async fetchNpcBondChanges(
    npcCharacterId: string,
    cursor?: BondChangeCursor | null,
  ): Promise<BondChangePage> {
    // Half a cursor is as good as none: without both the time and the id the newest page is asked
    // for.
    const query =
      cursor?.createdAt && cursor.id ? { beforeCreatedAt: cursor.createdAt, beforeId: cursor.id } : {}
    const path = `${NPCS}/${encodeURIComponent(npcCharacterId)}/changes`
    const { answer, status } = await this.callWithStatus(path, { query })
    return readBondChangePage(answer, status)
  }

  /**
   * The path says which change is meant, so the body stays empty. A blank translation comes back
   * as null.
   */
  async translateNpcBondChangeVoice(
    npcCharacterId: string,
    changeId: string,
  ): Promise<{ zhTranslation: string | null }> {
    const change = `${NPCS}/${encodeURIComponent(npcCharacterId)}/changes/${encodeURIComponent(changeId)}`
    const answer = await this.http.call(
      `${change}/zh-translation`,
      { method: 'POST', body: {}, limitMs: CALL_LIMITS.model },
      'code-first',
    )
    return { zhTranslation: trimmedText(answer.zhTranslation) || null }
  }

  async fetchNpcLevels(npcCharacterIds: readonly string[]): Promise<NpcBondLevels> {
    // Blanks and repeats go before the cut, so they take no place among the 200. Of 250 distinct
    // ids the last 50 are left out of the request, and no second one follows for them.
    const distinct = new Set(npcCharacterIds.map((id) => id.trim()).filter(Boolean))
    if (!distinct.size) return { plate: null, items: [] }
    const body = { npcCharacterIds: [...distinct].slice(0, NPC_LEVELS_AT_ONCE) }
    const path = '/v1/relationship-progression/npc-levels'
    const answer = await this.http.call(path, { method: 'POST', body }, 'code-first')
    return readNpcBondLevels(answer)
  }

  private async callWithStatus(path: string, request?: CharactersRequest) {
    const answer = await this.http.send(path, request)
    // A refused answer is returned by send, not thrown, so it has to be turned into an error here.
    if (!answer.ok) throw refusalOf(answer, 'code-first')
    const status = BOND_STATUSES.find((each): each is BondStatus => each === answer.body.status)
    // The request itself went well, so its own status text wouldn't tell of a failure; this one
    // takes its place.
    if (!status) throw refusalOf({ ...answer, statusText: 'relationship_progression_error' }, 'code-first')
    return { answer: answer.body, status }
  }
}
