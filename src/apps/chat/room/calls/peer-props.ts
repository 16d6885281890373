import type { RoomFacts } from '../page/use-room-conversation'

/** How the pages of a call name the other side, as far as that is known. */
export function peerProps({ characters, peerCharacterId }: RoomFacts): {
  peerDisplayName?: string
  peerAvatarUrl?: string
} {
  const { displayName, avatarUrl } = characters.value.get(peerCharacterId.value) ?? {}
  return {
    ...(displayName && { peerDisplayName: displayName }),
    ...(avatarUrl && { peerAvatarUrl: avatarUrl }),
  }
}
