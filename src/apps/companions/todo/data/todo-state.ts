export interface TodoState {
  activeItems: unknown[]
  completedPreview: unknown[]
  completedTotal: number
  completedItems: unknown[]
  recentCompanions: unknown[]
  companions: unknown[]
  loading: boolean
  completedLoading: boolean
  companionsLoading: boolean
  breakdowns: Record<string, unknown>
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
