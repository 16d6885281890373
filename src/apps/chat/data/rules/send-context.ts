/** Who sends to whom; spread into the payload of most signals of a conversation. */
export interface DirectSendContext {
  isGroup?: false
  initiatorCharacterId: string
  initiatorVirtualAccountId: string
  peerCharacterId: string
  peerVirtualAccountId: string
  activeMaskCharacterId: string
  initiatorIsUserControlled: boolean
}

export interface GroupSendContext {
  isGroup: true
  initiatorCharacterId: string
  initiatorVirtualAccountId: string
  activeMaskCharacterId: string
  participantCharacterIds: string[]
  initiatorIsUserControlled: boolean
  mentionScope?: 'all' | 'people'
  /** Empty when everybody is meant. */
  mentionedCharacterIds?: string[]
}

export type ChatSendContext = DirectSendContext | GroupSendContext
