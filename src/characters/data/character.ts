/** A profile by the field keys of its editor template. */
export type StructuredProfile = Record<string, unknown>

export type CharacterType = 'npc' | 'persona'

/** A character as the server sends it. Fields that aren't named here stay in the record untouched. */
export interface Character {
  id: string
  characterType: CharacterType
  ownerUserId: string
  displayName: string
  avatarUrl: string
  /** The avatar is written only through this key. */
  avatarObjectKey?: string | null
  /** The character's own account in the chat app. */
  virtualAccountId: string
  worldbookId: string | null
  editorTemplateKey: string
  structuredProfile: StructuredProfile
  ttsVoiceId: string | null
  /** `cultivate` is bond mode. */
  cultivationType: 'cultivate' | null
  /** The first four count as on when absent, the wallet as off. */
  wechatStickerEnabled?: boolean
  wechatPatEnabled?: boolean
  wechatVoiceEnabled?: boolean
  wechatImageEnabled?: boolean
  wechatWalletEnabled?: boolean
  /** The role summary of a persona in the personas' list. */
  roleSetting?: string
}

export interface CharacterEditorUpdate {
  displayName: string
  worldbookId?: string | null
  editorTemplateKey: string
  structuredProfile: StructuredProfile
  ttsVoiceId?: string | null
  cultivationType?: 'cultivate' | null
  /** The server keeps the relationship that it has stored. */
  keepStoredRelationship?: true
  /** Removes the avatar. */
  avatarObjectKey?: null
}

export interface CharacterEditorPayload extends Omit<
  CharacterEditorUpdate,
  'keepStoredRelationship' | 'avatarObjectKey'
> {
  characterType: CharacterType
}

export interface CharacterFilter {
  ownerUserId: string
  characterType: CharacterType
  tenantId?: string
  includeDeleted?: boolean
}

/** How a template of the marketplace becomes one of the user's own characters. */
export interface CloneCharacterOptions {
  cloneMemory: boolean
  displayName?: string
  structuredProfile?: StructuredProfile
  ttsVoiceId?: string | null
  cultivationType?: 'cultivate' | null
  avatarObjectKey?: string | null
}

export interface ClonedCharacter {
  character: Character
  conversationLocalId?: string
}
