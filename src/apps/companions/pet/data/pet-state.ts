export interface PetState {
  maskCharacterId: string | null
  speaker: { petCharacterId: string; avatarUrl: string | null; displayName: string } | null
  messages: unknown[]
  unreadCount: number
  peek: { text: string } | null
  thinking: unknown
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
