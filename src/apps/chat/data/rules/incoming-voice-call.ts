/** A character's call that rings now. */
export interface IncomingVoiceCall {
  voiceCallId: string
  conversationLocalId: string
  peerCharacterId: string
  peerDisplayName?: string
}
