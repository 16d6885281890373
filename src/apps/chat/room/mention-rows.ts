import type { ChatCharacterRef, Friendship } from '../data/rules/friend-records'

export interface MentionRow {
  characterId: string
  avatarUrl: string | null
  title: string
  subtitle: string | null
}

/** The name that the user has given comes first; the own one is told when it differs. */
export function peerTitleWithRemark({
  displayName,
  wechatPeerRemark,
}: {
  displayName: string | null
  wechatPeerRemark?: string | null
}): Pick<MentionRow, 'title' | 'subtitle'> {
  const name = displayName?.trim() ?? ''
  const remark = wechatPeerRemark?.trim() ?? ''
  const differ = name !== '' && remark !== '' && name !== remark
  return { title: remark || name || '未命名', subtitle: differ ? `昵称：${name}` : null }
}

/** Whom the user can address in a group: everybody else in it. */
export function mentionRows(
  members: readonly ChatCharacterRef[],
  friendships: readonly Friendship[],
  myCharacterId: string | null,
): MentionRow[] {
  const remarks = new Map(friendships.map((friend) => [friend.peerCharacterId, friend.wechatPeerRemark]))
  const rows = new Map<string, MentionRow>()
  for (const { characterId, displayName, avatarUrl } of members) {
    const id = characterId.trim()
    if (!id || id === myCharacterId || rows.has(id)) continue
    const names = peerTitleWithRemark({ displayName, wechatPeerRemark: remarks.get(id) })
    rows.set(id, { characterId: id, avatarUrl, ...names })
  }
  return [...rows.values()]
}
