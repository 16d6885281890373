import type { TodoBreakdown, TodoCompanion, TodoItem } from './todo-records'

export interface TodoState {
  activeItems: TodoItem[]
  /** The latest completed ones, which come with the home list. */
  completedPreview: TodoItem[]
  completedTotal: number
  completedItems: TodoItem[]
  recentCompanions: TodoCompanion[]
  companions: TodoCompanion[]
  loading: boolean
  completedLoading: boolean
  companionsLoading: boolean
  /** By todo id; null when the server has none. */
  breakdowns: Record<string, TodoBreakdown | null>
  breakdownsLoading: Record<string, boolean>
  lastError: string | null
}

export const TODO_INITIAL_STATE: TodoState = {
  activeItems: [],
  completedPreview: [],
  completedTotal: 0,
  completedItems: [],
  recentCompanions: [],
  companions: [],
  loading: false,
  completedLoading: false,
  companionsLoading: false,
  breakdowns: {},
  breakdownsLoading: {},
  lastError: null,
}
