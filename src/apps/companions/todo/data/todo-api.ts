import { CharactersHttp } from '@/characters/data/characters-http'
import { listOf } from '@/platform/read-values'
import type { TodoBreakdown, TodoCompanion, TodoItem } from './todo-records'

const ROOT = '/v1/ziverorozuz'

/** What the todo app reads from the server; it changes everything through signals. */
export class TodoApi {
  private readonly http: CharactersHttp

  constructor(httpBase: string, getAccessToken: () => string | null) {
    this.http = new CharactersHttp('', getAccessToken)
    this.setHttpBase(httpBase)
  }

  setHttpBase(base: string): void {
    this.http.base = base.replace(/\/$/, '')
  }

  async fetchHome(): Promise<{
    activeItems: TodoItem[]
    completedPreview: TodoItem[]
    completedTotal: number
  }> {
    const body = await this.http.call(`${ROOT}/items`)
    // A total that is not a number counts as 0.
    return {
      activeItems: listOf(body.activeItems) as TodoItem[],
      completedPreview: listOf(body.completedPreview) as TodoItem[],
      completedTotal: typeof body.completedTotal === 'number' ? body.completedTotal : 0,
    }
  }

  async fetchCompleted(limit = 100): Promise<TodoItem[]> {
    return listOf((await this.http.call(`${ROOT}/completed`, { query: { limit } })).items) as TodoItem[]
  }

  async fetchCompanions({ recent, limit }: { recent: boolean; limit: number }): Promise<TodoCompanion[]> {
    // The flag travels as 1 or 0, not as true or false.
    const query = { recent: recent ? 1 : 0, limit }
    return listOf((await this.http.call(`${ROOT}/companions`, { query })).items) as TodoCompanion[]
  }

  async fetchBreakdown(todoItemId: string): Promise<TodoBreakdown | null> {
    // The id becomes a path segment, so a slash or question mark in it has to be encoded.
    const body = await this.http.call(`${ROOT}/items/${encodeURIComponent(todoItemId)}/breakdown`)
    // A missing plan becomes null, which the state keeps as the sign that there is none.
    return (body.breakdown as TodoBreakdown | undefined) ?? null
  }
}
