/*
 * Reads and deletes the assistant's messages over HTTP; setHttpBase can change the base later on.
 * Answers are cast to their type rather than checked field by field.
 */
import { CharactersHttp } from '@/characters/data/characters-http'
import { listOf } from '@/platform/read-values'
import type { AssistantMessage } from './assistant-state'

const MESSAGES = '/v1/zovadudureveviv/messages'

export class AssistantApi {
  private readonly http: CharactersHttp

  constructor(httpBase: string, getAccessToken: () => string | null) {
    this.http = new CharactersHttp('', getAccessToken)
    this.setHttpBase(httpBase)
  }

  setHttpBase(base: string): void {
    // One trailing slash goes, as the paths begin with their own.
    this.http.base = base.replace(/\/$/, '')
  }

  async fetchMessages(limit = 50, before?: string): Promise<AssistantMessage[]> {
    const { messages } = await this.http.call(MESSAGES, { query: { limit, before } })
    return listOf(messages) as AssistantMessage[]
  }

  async deleteMessage(messageId: string): Promise<void> {
    await this.http.call(`${MESSAGES}/${encodeURIComponent(messageId)}`, { method: 'DELETE' })
  }

  async clearAll(): Promise<number> {
    const { deleted } = await this.http.call(MESSAGES, { method: 'DELETE' })
    // A missing or non-numeric count becomes 0.
    return Number(deleted) || 0
  }
}
