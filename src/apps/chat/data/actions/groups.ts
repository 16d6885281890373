/*
 * Reads group rosters into the store and changes groups on the server. A change is sent first;
 * only when it succeeds are the roster and the conversation list read again, and a failure of that
 * reading doesn't count as a failure of the change. A new name or avatar is also written into the
 * loaded roster straight away, so it shows even if the reload fails.
 */
import type { GroupRoster } from '../rules/friend-records'
import type { ChatContext } from './context'
import { loadConversations } from './conversation-list'

export async function loadGroupRoster(
  chat: ChatContext,
  groupId: string,
  virtualAccountId: string,
): Promise<void> {
  if (!groupId || !virtualAccountId) return
  const { api, signal, store, contextRevision } = chat
  const roster = await api.fetchGroupMembers(signal.userId, groupId, virtualAccountId)
  // A roster asked for under an earlier context is dropped, so it can't end up among those of the
  // present one.
  if (chat.contextRevision !== contextRevision) return
  // Read only after the fetch: rosters of other groups stored in the meantime would be lost if an
  // older copy were spread.
  const { groupRosterByGroupId } = store.getState()
  store.update({ groupRosterByGroupId: { ...groupRosterByGroupId, [groupId]: roster } })
}

/** Resolves with the new group's id. */
export async function createGroup(
  chat: ChatContext,
  virtualAccountId: string,
  name: string,
  memberCharacterIds: readonly string[],
): Promise<string> {
  const { api, signal } = chat
  // A failure here does reach the caller, as no group id is known then.
  const { groupId } = await api.createGroup(signal.userId, virtualAccountId, name, memberCharacterIds)
  // The group is there; taken for a failure, a lost list would lead to a second one.
  await loadConversations(chat).catch(() => undefined)
  return groupId
}

export async function addGroupMembers(
  chat: ChatContext,
  groupId: string,
  virtualAccountId: string,
  characterIds: readonly string[],
): Promise<void> {
  // When the server refuses, the error goes to the caller and nothing is reloaded.
  await chat.api.postGroupMembers(chat.signal.userId, groupId, virtualAccountId, characterIds)
  await reloadGroup(chat, groupId, virtualAccountId)
}

export async function removeGroupMember(
  chat: ChatContext,
  groupId: string,
  virtualAccountId: string,
  characterId: string,
): Promise<void> {
  await chat.api.deleteGroupMember(chat.signal.userId, groupId, virtualAccountId, characterId)
  await reloadGroup(chat, groupId, virtualAccountId)
}

export async function renameGroup(
  chat: ChatContext,
  groupId: string,
  name: string,
  virtualAccountId: string,
): Promise<void> {
  await chat.api.patchGroupName(chat.signal.userId, groupId, name)
  patchRoster(chat, groupId, { groupName: name })
  await reloadGroup(chat, groupId, virtualAccountId)
}

/** The key of an uploaded picture; null removes the avatar. */
export async function setGroupAvatar(
  chat: ChatContext,
  groupId: string,
  virtualAccountId: string,
  avatarObjectKey: string | null,
): Promise<void> {
  const { groupAvatarUrl } = await chat.api.patchGroup(chat.signal.userId, groupId, { avatarObjectKey })
  // The store gets the URL that the server answered with, not the key that was sent.
  patchRoster(chat, groupId, { groupAvatarUrl })
  await reloadGroup(chat, groupId, virtualAccountId)
}

function patchRoster({ store }: ChatContext, groupId: string, fields: Partial<GroupRoster>): void {
  const { groupRosterByGroupId: rosters } = store.getState()
  const roster = rosters[groupId]
  // A group whose roster isn't loaded is skipped: an entry made of these fields alone would look
  // like a roster without its other data.
  if (roster) store.update({ groupRosterByGroupId: { ...rosters, [groupId]: { ...roster, ...fields } } })
}

/** The change stands, whether or not it can be read now: a user who has left may no longer see who is in it. */
async function reloadGroup(chat: ChatContext, groupId: string, virtualAccountId: string): Promise<void> {
  // Settled separately, so the conversation list is refreshed even when the roster can't be read.
  await Promise.allSettled([loadGroupRoster(chat, groupId, virtualAccountId)])
  await Promise.allSettled([loadConversations(chat)])
}
