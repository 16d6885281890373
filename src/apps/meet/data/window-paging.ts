/*
 * Extends the window of messages backwards and reveals its hidden lines. A load of older lines
 * remembers the session, the cursor and the window revision it began with, and its page is joined
 * on only if these still hold when it arrives. The loadingOlder flag in the store keeps a second
 * load from starting meanwhile.
 */
import { MEET_PAGE_SIZE, type MeetContext } from './meet-context'
import { buildMeetRow, meetOldestCursor, meetPageState } from './meet-rows'
import { revealAllMessages } from './window-refresh'

export const MEET_OLDER_PREFETCH_PAGES = 3

/** Rises when a refresh has moved the window's beginning; an older page under way is of no use then. */
export interface WindowPaging {
  windowRevision: number
}

/** Older lines, and the lines that are shown one after the other. */
export function pageWindow(context: MeetContext, paging: WindowPaging) {
  const { store, api, deletes } = context
  // Numbers the loads, so that a superseded one can't lower the flag that a newer one has raised.
  let serial = 0

  function finishStaleOlderLoad(load: number, sessionId: string): void {
    const { sessionId: shown, messagePage } = store.getState()
    if (load !== serial || shown !== sessionId || !messagePage.loadingOlder) return
    store.update({ messagePage: { ...messagePage, loadingOlder: false } })
  }

  async function loadOlderMessages(): Promise<{ prepended: number }> {
    const nothing = { prepended: 0 }
    const { sessionId, status, messagePage, messages } = store.getState()
    const isReadable = status === 'active' || status === 'ended'
    if (!sessionId || !isReadable || !messagePage.hasMoreOlder || messagePage.loadingOlder) return nothing
    // The stored cursor comes first; without it, one is derived from the messages held. With
    // neither there is no place to read on from.
    const before = messagePage.oldestCursor ?? meetOldestCursor(messages)
    if (!before) return nothing

    const load = ++serial
    // Copied now, because the paging object is shared and its number can rise during the request.
    const { windowRevision } = paging
    store.update({ messagePage: { ...messagePage, loadingOlder: true } })
    try {
      const page = await api.fetchMessages(sessionId, { limit: MEET_PAGE_SIZE, before })
      const state = store.getState()
      // The page state now belongs to another session, so not even the loading flag is touched.
      if (state.sessionId !== sessionId) return nothing
      const cursor = state.messagePage.oldestCursor ?? meetOldestCursor(state.messages)
      // If the window's beginning has moved, joining this page on could leave a gap or put lines
      // out of order.
      if (paging.windowRevision !== windowRevision || cursor !== before) {
        finishStaleOlderLoad(load, sessionId)
        return nothing
      }
      // Pages may overlap with the window, so lines already held are left out by id.
      const held = new Set(state.messages.map(({ messageId }) => messageId))
      const older = deletes
        .filterRows(page.messages, sessionId)
        .filter(({ messageId }) => !held.has(messageId))
        .map((line) => buildMeetRow(line, { revealed: true }))
      // The characters' older lines are entered as handled for automatic voice, as they are
      // history and not new speech.
      const spoken = older.filter(({ side }) => side === 'character').map(({ messageId }) => messageId)
      const window = [...older, ...state.messages]
      const { contiguousThroughMessageId } = state.messagePage
      // Cursor and page state are worked out from the joined window, but
      // contiguousThroughMessageId keeps its earlier value. An empty page sets hasMoreOlder to
      // false whatever the server says, or loading would repeat from the same cursor.
      store.update({
        messages: window,
        messagePage: {
          ...meetPageState(window, page.messages.length > 0 && page.hasMoreOlder),
          contiguousThroughMessageId,
        },
        autoVoiceHandledMessageIds: {
          ...state.autoVoiceHandledMessageIds,
          ...Object.fromEntries(spoken.map((id) => [id, true as const])),
        },
      })
      return { prepended: older.length }
    } catch (error) {
      finishStaleOlderLoad(load, sessionId)
      throw error
    }
  }

  async function prefetchOlderPages(count = MEET_OLDER_PREFETCH_PAGES): Promise<void> {
    // Kept within 0 and 20 whole pages: 2.9 gives 2, while -1 and NaN give 0 and 50 gives 20.
    const pages = Math.min(20, Math.max(0, Math.trunc(count) || 0))
    for (let page = 0; page < pages; page += 1) {
      // One after the other, since each load starts from the cursor that the last one left. The
      // first that adds nothing ends the run, and an error reaches the caller.
      if (!(await loadOlderMessages()).prepended) return
    }
  }

  function revealMessage(messageId: string): void {
    const id = messageId.trim()
    const { messages } = store.getState()
    // An unknown or already revealed line causes no store update, so subscribers aren't woken for
    // nothing.
    if (!id || !messages.some((row) => row.messageId === id && !row.revealed)) return
    store.update({
      messages: messages.map((row) => (row.messageId === id ? { ...row, revealed: true } : row)),
    })
  }

  function revealNextMessage(): void {
    // The first hidden row in window order is next; rows from older pages arrive revealed and are
    // passed over.
    const next = store.getState().messages.find(({ revealed }) => !revealed)
    if (next) revealMessage(next.messageId)
  }

  return {
    loadOlderMessages,
    finishStaleOlderLoad,
    prefetchOlderPages,
    revealMessage,
    revealNextMessage,
    revealAllMessages: () => revealAllMessages(context),
  }
}
