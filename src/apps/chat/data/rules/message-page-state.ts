import type { MessagePosition } from './message-order'

/** How far the messages of one conversation have been loaded. */
export interface MessagePageState {
  /** Older messages exist on the server. */
  hasMoreOlder: boolean
  /** The oldest message shown; the next older page is read before it. */
  oldestCursor: MessagePosition | null
  loadingOlder: boolean
  /** Something has been shown: the archived tail or a page of the server. */
  initialLoaded: boolean
  /** The newest page is still being fetched. */
  loadingInitial: boolean
  /** Counts the newest pages applied from the server. */
  serverTailGeneration: number
}

/** A whole state: the patch's value where it has one, else the current one. Only a null cursor counts as a value. */
export function mergeMessagePage(
  current: MessagePageState | undefined,
  patch: Partial<MessagePageState>,
): MessagePageState {
  return {
    hasMoreOlder: patch.hasMoreOlder ?? current?.hasMoreOlder ?? false,
    oldestCursor: patch.oldestCursor !== undefined ? patch.oldestCursor : (current?.oldestCursor ?? null),
    loadingOlder: patch.loadingOlder ?? current?.loadingOlder ?? false,
    initialLoaded: patch.initialLoaded ?? current?.initialLoaded ?? false,
    loadingInitial: patch.loadingInitial ?? current?.loadingInitial ?? false,
    serverTailGeneration: patch.serverTailGeneration ?? current?.serverTailGeneration ?? 0,
  }
}
