/*
 * Reads the ready templates and the user's own characters, and adds a template as a friend, all
 * through signed-in requests. Answers go through tolerant readers first, but the items themselves
 * are cast and not checked one by one. The own characters come in pages, each handing on the
 * cursor for the next.
 */
import { signedInRequest } from '@/characters/data/signed-in-request'
import { getOrCreateDeviceId } from '@/platform/client-ids'
import { fieldsOf, listOf, textOf } from '@/platform/read-values'
import type { TuijianItem } from './tuijian-item'

const PAGE = 30

export async function fetchTuijianTemplates(): Promise<TuijianItem[]> {
  return listOf(fieldsOf(await signedInRequest('/v1/tuijian/templates')).items) as TuijianItem[]
}

export interface MyCharactersPage {
  items: TuijianItem[]
  nextCursor: string | null
}

export async function fetchMyTuijianCharacters(cursor?: string | null): Promise<MyCharactersPage> {
  // A null or empty cursor is left out of the query, which asks for the first page.
  const query = new URLSearchParams({ limit: String(PAGE), ...(cursor && { cursor }) })
  const answer = fieldsOf(await signedInRequest(`/v1/tuijian/my-characters?${query}`))
  // An empty cursor becomes null, so callers have one sign for the end.
  return { items: listOf(answer.items) as TuijianItem[], nextCursor: textOf(answer.nextCursor) || null }
}

export async function addTemplateFriend(
  templateId: string,
): Promise<{ conversationLocalId: string; characterId: string }> {
  const path = `/v1/tuijian/templates/${encodeURIComponent(templateId)}/add-friend`
  const body = { deviceId: getOrCreateDeviceId() }
  const answer = fieldsOf(await signedInRequest(path, 'POST', body, { once: true }))
  return {
    conversationLocalId: textOf(answer.conversationLocalId),
    characterId: textOf(answer.characterId),
  }
}
