/*
 * Describes all that the letters screens show, and the state they start from. Lists and threads
 * hold only ids, which lead to the letters in entities, so a patched letter changes everywhere at
 * once. Loading, error and stale flags stand beside the data, so old content can stay visible
 * while it is read again.
 */
import type { Letter, LetterBox, LetterCatalog, LetterCountRow, MailboxCategory } from './letter-records'

/** One of the two lists. */
export interface LetterMailbox {
  /** In display order. */
  ids: string[]
  /**
   * Stays true while the list is read again; a refresh then loads as many letters as are shown.
   */
  loaded: boolean
  hasMore: boolean
  loading: boolean
  loadingMore: boolean
  error: string | null
  /** The error came from a further page. */
  errorMore: boolean
  stale: boolean
}

export interface LetterState {
  /** The one copy of each letter that every screen shows. */
  entities: Record<string, Letter>
  mailboxCategory: MailboxCategory
  mailboxRefreshing: boolean
  mailboxes: Record<LetterBox, LetterMailbox>
  /**
   * Null until the first counts have come.
   */
  counts: LetterCountRow[] | null
  countsError: string | null
  countsLoading: boolean
  readingId: string | null
  readingLoading: boolean
  readingError: string | null
  /**
   * Also true after a load that brought no text.
   */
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
  catalog: LetterCatalog
  catalogLoaded: boolean
  catalogLoading: boolean
  catalogError: string | null
}

/**
 * Stale from the start, so that ensureMailbox loads it. Both boxes share this object, so updates
 * must copy it.
 */
export const NEW_MAILBOX: LetterMailbox = {
  ids: [],
  loaded: false,
  hasMore: false,
  loading: false,
  loadingMore: false,
  error: null,
  errorMore: false,
  stale: true,
}

export const NO_THREAD = {
  threadRootId: null,
  threadIds: [],
  threadLoaded: false,
  threadHasMore: false,
} satisfies Partial<LetterState>

export const LETTER_INITIAL_STATE: LetterState = {
  entities: {},
  mailboxCategory: 'all',
  mailboxRefreshing: false,
  mailboxes: { received: NEW_MAILBOX, sent: NEW_MAILBOX },
  counts: null,
  countsError: null,
  countsLoading: false,
  readingId: null,
  readingLoading: false,
  readingError: null,
  readingStale: true,
  ...NO_THREAD,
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
