export interface TodoCompanion {
  characterId: string
  name: string
  avatarUrl: string
}

export interface TodoItem {
  id: string
  title: string
  plannedAt: string | null
  status: 'active' | 'completed'
  companion: TodoCompanion
  /** Absent while the companion hasn't reacted yet. */
  latestCompanionLine?: string | null
  breakdownSummary?: { checked: number; total: number } | null
}

export interface TodoBreakdownItem {
  id: string
  title: string
  detail: string | null
  checkedAt: string | null
}

type Readiness = 'pending' | 'ready'

/** The steps that a companion writes for a todo, with what it says beside them. */
export interface TodoBreakdown {
  id: string
  todoItemId: string
  requestId: string
  /** `ready` only when both parts below are. */
  status: Readiness
  planStatus: Readiness
  encouragementStatus: Readiness
  openingLine: string | null
  encouragementLines: string[]
  createdAt: string
  updatedAt: string
  items: TodoBreakdownItem[]
}
