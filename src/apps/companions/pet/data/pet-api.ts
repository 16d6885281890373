/*
 * Reads from the server who speaks as the pet, its latest lines and the unread count. The fetches
 * share one private read, which puts the user and the mask into the query, and then narrow the
 * loosely typed body.
 */
import { CharactersHttp } from '@/characters/data/characters-http'
import { listOf, textOf } from '@/platform/read-values'
import type { PetMessage, PetSpeaker } from './pet-state'

export class PetApi {
  private readonly http: CharactersHttp

  constructor(
    httpBase: string,
    private readonly getUserId: () => string,
    getAccessToken: () => string | null,
  ) {
    this.http = new CharactersHttp('', getAccessToken)
    this.setHttpBase(httpBase)
  }

  setHttpBase(base: string): void {
    // The paths start with a slash, so one trailing slash is cut from the base.
    this.http.base = base.replace(/\/$/, '')
  }

  async fetchSpeaker(maskCharacterId: string): Promise<PetSpeaker | null> {
    const body = await this.read('speaker', maskCharacterId)
    return textOf(body.petCharacterId) ? (body as unknown as PetSpeaker) : null
  }

  async fetchMessages(maskCharacterId: string, limit = 5): Promise<PetMessage[]> {
    return listOf((await this.read('messages', maskCharacterId, { limit })).items) as PetMessage[]
  }

  async fetchUnreadCount(maskCharacterId: string): Promise<number> {
    // A missing or non-numeric count gives NaN, which becomes 0.
    return Number((await this.read('unread-count', maskCharacterId)).unread) || 0
  }

  private async read(what: string, maskCharacterId: string, query: Record<string, number> = {}) {
    const userId = this.getUserId()
    // The id is asked for on each call; without one the promise rejects before a request is made.
    if (!userId) throw new Error('no userId')
    return this.http.call(`/v1/corvanepet/${what}`, { query: { userId, maskCharacterId, ...query } })
  }
}
