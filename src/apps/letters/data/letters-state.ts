export interface LetterMailbox {
  ids: string[]
  loaded: boolean
  hasMore: boolean
  loading: boolean
  loadingMore: boolean
  error: string | null
  errorMore: boolean
}

const emptyMailbox = (): LetterMailbox => ({
  ids: [],
  loaded: false,
  hasMore: false,
  loading: false,
  loadingMore: false,
  error: null,
  errorMore: false,
})

export interface LetterState {
  entities: Record<string, unknown>
  mailboxCategory: 'all' | 'normal' | 'time_capsule' | 'festival' | 'bond'
  mailboxRefreshing: boolean
  mailboxes: { received: LetterMailbox; sent: LetterMailbox }
  counts: unknown[] | null
  countsError: string | null
  countsLoading: boolean
  readingId: string | null
  readingLoading: boolean
  readingError: string | null
  readingStale: boolean
  threadRootId: string | null
  threadIds: string[]
  threadLoaded: boolean
  threadHasMore: boolean
  threadLoading: boolean
  threadLoadingMore: boolean
  threadError: string | null
  threadErrorMore: boolean
  threadStale: boolean
  catalog: {
    types: unknown[]
    tiers: unknown[]
    envelopes: unknown[]
    papers: unknown[]
    fonts: unknown[]
    peers: unknown[]
  }
  catalogLoaded: boolean
  catalogLoading: boolean
  catalogError: string | null
}

export const LETTER_INITIAL_STATE: LetterState = {
  entities: {},
  mailboxCategory: 'all',
  mailboxRefreshing: false,
  mailboxes: { received: emptyMailbox(), sent: emptyMailbox() },
  counts: null,
  countsError: null,
  countsLoading: false,
  readingId: null,
  readingLoading: false,
  readingError: null,
  readingStale: true,
  threadRootId: null,
  threadIds: [],
  threadLoaded: false,
  threadHasMore: false,
  threadLoading: false,
  threadLoadingMore: false,
  threadError: null,
  threadErrorMore: false,
  threadStale: true,
  catalog: { types: [], tiers: [], envelopes: [], papers: [], fonts: [], peers: [] },
  catalogLoaded: false,
  catalogLoading: false,
  catalogError: null,
}
