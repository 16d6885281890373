/*
 * Lists past meetings, opens one for reading, and renames or deletes its record, writing each
 * result into the store of the shared context. Opening one blanks the session fields, fetches one
 * page of messages and then starts fetching older pages without waiting for them. A counter shared
 * by all openings lets just the latest one write its page. Deleting and renaming wait for the
 * acknowledgement before they touch the store, so a refused signal leaves the list as it was. A
 * notified meeting is first compared with the active one on the server, which decides whether it
 * is resumed or opened as a record.
 */
import type { SignalAck } from '@/core/gateway/signal-types'
import {
  emptyGeneration,
  MEET_PAGE_SIZE,
  messageOf,
  submitMeetSignal,
  whileLoading,
  type MeetContext,
} from './meet-context'
import { EMPTY_MEET_MESSAGE_PAGE, type MeetState } from './meet-state'
import { loadedSession, type SessionActions } from './session-actions'
import { endedLocally } from './window-refresh'

const NO_SCENE = {
  currentSceneNameSnapshot: null,
  currentSceneDescriptionSnapshot: null,
  currentSceneImageUrl: null,
}

/**
 * A function, so that each use gets its own arrays and its own copy of the page state. It leaves
 * sessionId, status and loading alone; the callers set those themselves where they need to.
 */
const noSession = (): Partial<MeetState> => ({
  characterIds: [],
  currentMaskName: null,
  currentParticipantNames: [],
  currentDisplayTitle: null,
  messages: [],
  messagePage: { ...EMPTY_MEET_MESSAGE_PAGE },
  currentGeneration: emptyGeneration(),
  currentBackgroundUrl: null,
  ...NO_SCENE,
})

/** Meetings of former days. */
export function historyActions(
  context: MeetContext,
  sessions: SessionActions,
  prefetchOlderPages: () => Promise<void>,
) {
  const { store, api, deletes } = context
  // Raised by every loadHistorySession; a load whose number is no longer the current one has been
  // overtaken.
  let revision = 0

  async function loadSessions(): Promise<void> {
    await whileLoading(context, async () => {
      // The fetch is awaited while the argument is being built, so the status turns to 'history'
      // only once the list is there.
      store.update({ sessions: await api.fetchSessions(), status: 'history', loading: false })
    })
  }

  async function loadHistorySession(sessionId: string): Promise<void> {
    const load = ++revision
    // The number catches a second opening, even of the same record; status and id catch a store
    // that has moved on in another way. If 'one' is opened and then 'two', the first load holds 1
    // while revision is 2, so its page is dropped.
    const isWanted = (): boolean => {
      const { status, sessionId: shown } = store.getState()
      return load === revision && status === 'loading_history' && shown === sessionId
    }
    const entry = store.getState().sessions.find((session) => session.sessionId === sessionId)
    // What the list already knows fills the heading until the page arrives. noSession comes first,
    // so the values after it win; a session that is not in the list keeps empty ones.
    store.update({
      ...noSession(),
      sessionId,
      characterIds: entry?.characterIds ?? [],
      currentMaskName: entry?.maskCharacterName ?? null,
      currentParticipantNames: entry?.participantNames ?? [],
      currentDisplayTitle: entry?.displayTitle?.trim() || null,
      currentBackgroundUrl: entry?.backgroundUrl ?? null,
      loading: true,
      lastError: null,
      status: 'loading_history',
      waitingForNpc: false,
    })
    try {
      const page = await api.fetchMessages(sessionId, { limit: MEET_PAGE_SIZE })
      // An overtaken load ends quietly: it neither writes nor throws.
      if (!isWanted()) return
      deletes.clear()
      const { displayTitle, participantNames } = page
      // Names from the list are kept. Those of the page step in when the entry is absent or has
      // none, and the page has at least one.
      const lacksNames = !entry?.participantNames.length && participantNames?.length
      // The keys after loadedSession override it. A displayTitle that is undefined changes nothing
      // here, while null does replace the title taken from the list.
      store.update({
        ...loadedSession(page),
        status: 'ended',
        loading: false,
        waitingForNpc: false,
        currentBackgroundUrl: page.backgroundUrl,
        ...(displayTitle !== undefined && { currentDisplayTitle: displayTitle }),
        ...(lacksNames && { currentParticipantNames: participantNames }),
      })
      // Not awaited, so the caller goes on as soon as the first page stands; the catch keeps a
      // failure from becoming an unhandled rejection.
      prefetchOlderPages().catch(() => undefined) // scrolling up asks for them again
    } catch (error) {
      if (!isWanted()) return
      store.update({ loading: false, lastError: messageOf(error) })
      throw error
    }
  }

  async function openNotifiedSession(
    sessionId: string,
    { revealAll = false } = {},
  ): Promise<'active' | 'ended'> {
    const active = await api.fetchActiveSession()
    // With no active meeting the left side is undefined, which differs from the id, so the record
    // is opened from history.
    if (active?.sessionId !== sessionId) {
      await loadHistorySession(sessionId)
      return 'ended'
    }
    // A meeting that is already on screen is refreshed in place, and revealAll matters only there;
    // otherwise the fetched summary is used to resume it.
    if (sessions.isShownActive(sessionId)) await sessions.refreshShown(revealAll)
    else await sessions.resumeSession(active)
    return 'active'
  }

  function submitSessionAction(
    sessionId: string,
    payload: object,
    clientEventId: string | undefined,
  ): Promise<SignalAck> {
    if (!sessionId) throw new Error('sessionId required')
    // The id is spread in last, so a payload cannot replace it. The throw above is synchronous,
    // but both callers are async functions and turn it into a rejection.
    return submitMeetSignal(context, 'session_action', { ...payload, sessionId }, clientEventId)
  }

  async function deleteSessionRecord(sessionId: string, clientEventId?: string): Promise<SignalAck> {
    const ack = await submitSessionAction(sessionId, { action: 'delete' }, clientEventId)
    // Read after the acknowledgement, because the user may have opened another meeting during the
    // wait.
    const state = store.getState()
    const isShown = state.sessionId === sessionId
    if (isShown) deletes.clear()
    // The entry leaves the list in any case; the session fields are emptied only if that very
    // record is on screen.
    store.update({
      sessions: state.sessions.filter((session) => session.sessionId !== sessionId),
      ...(isShown && { ...noSession(), sessionId: null }),
    })
    return ack
  }

  /** Null gives the record its usual title back. */
  async function setSessionDisplayTitle(
    sessionId: string,
    title: string | null,
    clientEventId?: string,
  ): Promise<SignalAck> {
    const ack = await submitSessionAction(sessionId, { action: 'set_title', title }, clientEventId)
    const state = store.getState()
    // The list and the open heading change in one update, so they cannot show different titles in
    // between.
    store.update({
      sessions: state.sessions.map((session) =>
        session.sessionId === sessionId ? { ...session, displayTitle: title } : session,
      ),
      ...(state.sessionId === sessionId && { currentDisplayTitle: title }),
    })
    return ack
  }

  /** The server has ended the meeting together with the character. */
  function syncOpenSessionAfterCharacterDelete(characterId: string): void {
    const id = characterId.trim()
    const state = store.getState()
    const endsShown = state.status === 'active' && state.characterIds.includes(id)
    const endsOrphan = state.orphanSession?.characterIds.includes(id) === true
    // A blank id is turned away, and so is a character who is in neither meeting; the store is
    // then not touched.
    if (!id || (!endsShown && !endsOrphan)) return
    // Both can hold at once, and then the shown meeting ends and the orphan goes in the same
    // update.
    store.update({ ...(endsShown && endedLocally(state)), ...(endsOrphan && { orphanSession: null }) })
  }

  return {
    loadSessions,
    loadHistorySession,
    openNotifiedSession,
    deleteSessionRecord,
    setSessionDisplayTitle,
    syncOpenSessionAfterCharacterDelete,
  }
}
