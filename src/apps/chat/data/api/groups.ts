/*
 * Lists, adds and removes group members, creates groups, and changes a group's name or avatar.
 * Each answer is read field by field, and most missing fields get a fallback. The exception is the
 * id of a new group: without it the caller couldn't address what was created, so that call fails.
 */
import { trimmedText } from '@/platform/read-values'
import { normalizeChatCharacterRef, type GroupRoster } from '../rules/friend-records'
import { CHAT_PATH, ChatApiError, callChat, listFrom, type ChatHttp } from './chat-http'

const ERRORS = ['message', 'error'] as const
/**
 * Encoding keeps an id within one path segment: `a/b` becomes `a%2Fb` and can't reach another
 * route.
 */
const groupPath = (groupId: string) => `${CHAT_PATH}/groups/${encodeURIComponent(groupId)}`
/**
 * Only a value that isn't a string gives way to `otherwise`; an empty string from the server is
 * kept.
 */
const textOr = <T>(value: unknown, otherwise: T) => (typeof value === 'string' ? value : otherwise)

export async function fetchGroupMembers(
  http: ChatHttp,
  userId: string,
  groupId: string,
  forVirtualAccountId: string,
): Promise<GroupRoster> {
  const request = { path: `${groupPath(groupId)}/members`, query: { userId, forVirtualAccountId } }
  const body = await callChat(http, request, ERRORS)
  return {
    items: listFrom(body.items).flatMap((item) => normalizeChatCharacterRef(item) ?? []),
    groupName: textOr(body.groupName, ''),
    groupAvatarUrl: trimmedText(body.groupAvatarUrl) || null,
    createdByUserId: textOr(body.createdByUserId, null),
  }
}

export async function postGroupMembers(
  http: ChatHttp,
  userId: string,
  groupId: string,
  forVirtualAccountId: string,
  characterIds: readonly string[],
): Promise<{ added: number }> {
  const body = { userId, forVirtualAccountId, characterIds }
  const request = { method: 'POST', path: `${groupPath(groupId)}/members`, body } as const
  const { added } = await callChat(http, request, ERRORS)
  // A missing count reads as 0, so 0 doesn't prove that nobody was added.
  return { added: typeof added === 'number' ? added : 0 }
}

export async function deleteGroupMember(
  http: ChatHttp,
  userId: string,
  groupId: string,
  forVirtualAccountId: string,
  characterId: string,
): Promise<void> {
  const query = { userId, forVirtualAccountId, characterId }
  await callChat(http, { method: 'DELETE', path: `${groupPath(groupId)}/members`, query }, ERRORS)
}

export async function createGroup(
  http: ChatHttp,
  userId: string,
  forVirtualAccountId: string,
  name: string,
  memberCharacterIds: readonly string[],
): Promise<{ groupId: string; name: string }> {
  const body = { userId, forVirtualAccountId, name, memberCharacterIds }
  const answer = await callChat(
    http,
    { method: 'POST', path: `${CHAT_PATH}/groups`, body, once: true },
    ERRORS,
  )
  // Falling back to an empty string lets one check catch both a missing and an empty id.
  const groupId = textOr(answer.groupId, '')
  if (!groupId) throw new ChatApiError('create_group_missing_group_id')
  return { groupId, name: textOr(answer.name, name) }
}

/** A null avatar removes it; what isn't given stays. */
export async function patchGroup(
  http: ChatHttp,
  userId: string,
  groupId: string,
  { name, avatarObjectKey }: { name?: string; avatarObjectKey?: string | null },
): Promise<{ name: string; groupAvatarUrl: string | null }> {
  const body = { userId, name, avatarObjectKey }
  const answer = await callChat(http, { method: 'PATCH', path: groupPath(groupId), body }, ERRORS)
  // After a change of avatar alone, an answer without a name gives an empty string here, which
  // doesn't mean that the group lost its name.
  return {
    name: textOr(answer.name, name ?? ''),
    groupAvatarUrl: trimmedText(answer.groupAvatarUrl) || null,
  }
}

export async function patchGroupName(
  http: ChatHttp,
  userId: string,
  groupId: string,
  name: string,
): Promise<{ name: string }> {
  // The avatar key is left out, not passed as null, because null would remove the group's avatar.
  return { name: (await patchGroup(http, userId, groupId, { name })).name }
}
