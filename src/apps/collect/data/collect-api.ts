/*
 * Talks to the server over HTTP on behalf of the notebook app and turns its loosely typed answers
 * into the app's own records. A method builds a path, awaits the one shared client, and passes the
 * answer through value readers and normalizers before anybody sees it. Where the answer holds
 * nothing usable for an entry, a transcript or a set of descriptions, the method throws, so
 * callers need no check for an empty result there.
 */
import { CharactersHttp } from '@/characters/data/characters-http'
import { chineseCompanionPath } from '@/apps/chat/data/rules/chinese-companion'
import { CALL_LIMITS } from '@/platform/call-api'
import { isDictionary, listOf, oneOf, trimmedText } from '@/platform/read-values'
import type {
  CollectCompanionResult,
  CollectFolder,
  CollectItem,
  CollectItemsPage,
  CollectMediaDescription,
} from './collect-records'
import { normalizeCollectFolder } from './normalize-folder'
import { normalizeCollectItem } from './normalize-item'

const ROOT = '/v1/radezazeravavu'

export interface FolderItemsQuery {
  cursor?: string | null
  limit?: number
  order?: 'desc' | 'asc'
  q?: string
  occurredFrom?: string
  occurredTo?: string
}

/** What the notebook app reads from the server; it changes everything through signals. */
export class CollectApi {
  private readonly http: CharactersHttp

  constructor(httpBase: string, getAccessToken: () => string | null) {
    this.http = new CharactersHttp('', getAccessToken)
    this.setHttpBase(httpBase)
  }

  setHttpBase(origin: string): void {
    this.http.base = origin.replace(/\/$/, '')
  }

  async fetchFolders(): Promise<CollectFolder[]> {
    return listOf((await this.http.call(`${ROOT}/folders`)).folders).map(normalizeCollectFolder)
  }

  async fetchFolderItems(folderId: string, options: FolderItemsQuery = {}): Promise<CollectItemsPage> {
    const { cursor, limit, order, q, occurredFrom, occurredTo } = options
    // Empty strings and null become undefined here, and a limit that is missing, zero or negative
    // becomes 40.
    const query = {
      cursor: cursor || undefined,
      limit: limit && limit > 0 ? limit : 40,
      order: oneOf(['desc', 'asc'], order),
      q: q || undefined,
      occurredFrom: occurredFrom || undefined,
      occurredTo: occurredTo || undefined,
    }
    const body = await this.http.call(`${ROOT}/folders/${encodeURIComponent(folderId)}/items`, { query })
    const items = listOf(body.items).map(normalizeCollectItem)
    // A comment may come both in the page and among the attached ones; the page's copy wins. Items
    // e9, e10 with comments e10, e11 give e9, e10, e11. Comments go to the end, so the result
    // isn't sorted by time.
    const ids = new Set(items.map(({ id }) => id))
    const comments = listOf(body.attachedComments).map(normalizeCollectItem)
    return {
      folder: normalizeCollectFolder(isDictionary(body.folder) ? body.folder : { id: folderId }),
      items: [...items, ...comments.filter(({ id }) => !ids.has(id))],
      nextCursor: (typeof body.nextCursor === 'string' && body.nextCursor) || null,
      hasMore: body.hasMore === true,
    }
  }

  async fetchItem(itemId: string): Promise<CollectItem> {
    const { item } = await this.http.call(`${ROOT}/items/${encodeURIComponent(itemId)}`)
    if (!isDictionary(item)) throw new Error('collection_item_not_found')
    return normalizeCollectItem(item)
  }

  async transcribeMedia(objectKey: string): Promise<string> {
    const request = { method: 'POST', body: { objectKey }, limitMs: CALL_LIMITS.model } as const
    const { transcript } = await this.http.call(`${ROOT}/media/transcribe`, request)
    const text = trimmedText(transcript)
    if (!text) throw new Error('没有认出这段录音')
    return text
  }

  async describeMedia(objectKeys: string[]): Promise<CollectMediaDescription[]> {
    // `as const` keeps 'POST' a literal type, which a plain object would widen to string.
    const request = { method: 'POST', body: { objectKeys }, limitMs: CALL_LIMITS.model } as const
    const answer = await this.http.call(`${ROOT}/media/describe`, request)
    // Answers lacking a key or a description are dropped one by one, and only an empty rest
    // throws. Callers must match by objectKey, since there may be fewer descriptions than keys.
    const descriptions = listOf(answer.descriptions)
      .filter(isDictionary)
      .map((each) => ({
        objectKey: trimmedText(each.objectKey),
        description: trimmedText(each.description),
      }))
      .filter(({ objectKey, description }) => objectKey && description)
    if (!descriptions.length) throw new Error('没有看懂这张图')
    return descriptions
  }

  async requestChineseCompanion(commentItemId: string): Promise<CollectCompanionResult> {
    const path = chineseCompanionPath('radezazeravavu', 'comment', commentItemId)
    const { status, zhTranslation } = await this.http.call(path, {
      method: 'POST',
      limitMs: CALL_LIMITS.model,
    })
    // A failed translation is returned as a status, not thrown; a status that isn't known becomes
    // 'idle'.
    return {
      status: oneOf(['ready', 'pending', 'failed'], status) ?? 'idle',
      zhTranslation: trimmedText(zhTranslation) || null,
    }
  }
}
