import type { StructuredProfile } from '@/characters/data/character'

/** Somebody whom the user could add as a friend, or one of their own characters. */
export interface TuijianItem {
  id: string
  /** Of the user's own characters. */
  characterId?: string
  /** The character that was made when the user added this one as a friend. */
  friendCharacterId?: string
  /** `friends` once that has happened. */
  friendshipState?: string
  sourceTemplateId?: string
  conversationLocalId?: string
  displayName: string
  avatarUrl?: string
  structuredProfile: StructuredProfile
  /** Without one it is that of the marketplace. */
  editorTemplateKey?: string
}

export const isFriend = ({ friendshipState }: TuijianItem): boolean => friendshipState === 'friends'

export const templateIdOf = ({ sourceTemplateId, id }: TuijianItem): string => (sourceTemplateId || id).trim()

export const templateKeyOf = ({ editorTemplateKey }: TuijianItem): string =>
  editorTemplateKey?.trim() || 'ca_tuijian'

/** The user's own character that stands behind a row, if there is one. */
export const ownCharacterIdOf = (item: TuijianItem): string =>
  (item.characterId || (isFriend(item) && item.friendCharacterId) || '').trim()
