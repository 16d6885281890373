/** One line that the pet has said. */
export interface PetMessage {
  messageId: string
  petCharacterId: string
  /** Lines said together share a batch. */
  batchId: string
  displayOrder: number
  text: string
  status: 'unread' | 'read'
  createdAt: string
  readAt: string | null
}

export interface PetSpeaker {
  petCharacterId: string
  displayName: string
  avatarUrl: string | null
  /** `binding` when the user chose this character; anybody else just talks. */
  source: string
}

export interface PetState {
  /** The identity to whom the pet belongs. */
  maskCharacterId: string | null
  speaker: PetSpeaker | null
  /** The latest few, oldest first. */
  messages: PetMessage[]
  unreadCount: number
  /** The line in the bubble beside the pet. */
  peek: { messageId: string; text: string; expiresAt: number } | null
  /** Set while the pet is expected to speak. */
  thinking: { expiresAt: number } | null
  enabled: boolean
  loading: boolean
  lastError: string | null
}

export const PET_INITIAL_STATE: PetState = {
  maskCharacterId: null,
  speaker: null,
  messages: [],
  unreadCount: 0,
  peek: null,
  thinking: null,
  enabled: false,
  loading: false,
  lastError: null,
}

export const KEPT_MESSAGES = 5
export const PEEK_MS = 3000
export const THINKING_MS = 30_000

export const unreadOf = (messages: PetMessage[]): PetMessage[] =>
  messages.filter(({ status }) => status === 'unread')

export const inOrder = (messages: PetMessage[]): PetMessage[] =>
  [...messages].sort((a, b) => (a.createdAt < b.createdAt ? -1 : a.createdAt > b.createdAt ? 1 : 0))

export const peekAt = ({ messageId, text }: PetMessage): PetState['peek'] => ({
  messageId,
  text,
  expiresAt: Date.now() + PEEK_MS,
})

/** The preference lives with the user's others. */
export function isPetEnabled(uiPrefs: unknown): boolean {
  const { pet } = Object(uiPrefs) as { pet?: unknown }
  return (Object(pet) as { enabled?: unknown }).enabled === true
}
