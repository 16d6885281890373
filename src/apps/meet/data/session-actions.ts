/*
 * Begins, resumes and ends meetings, and finds one that was left unfinished. Commands go out as
 * signals, while a resumed meeting is rebuilt from a page of messages. An unfinished meeting is
 * either resumed at once or kept as orphanSession until it is resumed or dismissed. Since the user
 * can move on during a request, several steps compare the store with what they began with before
 * they write.
 */
import type { SignalAck } from '@/core/gateway/signal-types'
import { isStillThem } from '@/core/session/forgetting'
import {
  MEET_PAGE_SIZE,
  messageOf,
  requireSession,
  runningGeneration,
  submitMeetSignal,
  whileLoading,
  type MeetContext,
} from './meet-context'
import type { MeetMessagesResponse, MeetSessionSummary, MeetTarget } from './meet-records'
import { buildMeetRow, isLanguageGatePending, meetPageState } from './meet-rows'
import { EMPTY_MEET_MESSAGE_PAGE, NO_SELECTION, type MeetState } from './meet-state'
import { endedLocally, type WindowRefresh } from './window-refresh'

export type MeetSceneChoice = { sceneId: string } | { sceneInline: { name: string; description: string } }

const trimmed = (text: string | null | undefined): string | null => text?.trim() || null

/**
 * An incomplete choice is sent as no choice: a blank sceneId, or an inline place lacking its name
 * or its description, yields an empty object.
 */
const scenePayload = (scene: MeetSceneChoice | undefined): object => {
  if (!scene) return {}
  if ('sceneId' in scene) return scene.sceneId.trim() ? { sceneId: scene.sceneId.trim() } : {}
  const name = scene.sceneInline.name.trim()
  const description = scene.sceneInline.description.trim()
  return name && description ? { sceneInline: { name, description } } : {}
}

/** A session's newest lines with what the page says of the session; all of them are to be seen. */
export function loadedSession(page: MeetMessagesResponse) {
  const messages = page.messages.map((line) => buildMeetRow(line, { revealed: true }))
  return {
    messages,
    messagePage: meetPageState(messages, page.hasMoreOlder),
    currentGeneration: page.currentGeneration,
    currentSceneNameSnapshot: page.sceneNameSnapshot,
    currentSceneDescriptionSnapshot: page.sceneDescriptionSnapshot,
    currentSceneImageUrl: page.sceneImageUrl,
  } satisfies Partial<MeetState>
}

/** Beginning a meeting, going on with it, ending it. */
export function sessionActions(context: MeetContext, { refreshCurrentSessionSilently }: WindowRefresh) {
  const { store, api, deletes } = context

  function sceneOf(ack: SignalAck, scene: MeetSceneChoice | undefined) {
    const name = trimmed(ack.sceneNameSnapshot)
    // The inline text stands in only when the answer brought no name. If it did, a missing
    // description stays null and isn't mixed with the typed one.
    const inline = !name && scene && 'sceneInline' in scene ? scene.sceneInline : null
    return {
      currentSceneNameSnapshot: name ?? trimmed(inline?.name),
      currentSceneDescriptionSnapshot: trimmed(ack.sceneDescriptionSnapshot) ?? trimmed(inline?.description),
    }
  }

  /** When the answer didn't name the chosen place. The meeting goes on meanwhile. */
  async function fetchSceneName(sessionId: string): Promise<void> {
    // One line is enough, because only the page's facts about the place are used.
    const page = await api.fetchMessages(sessionId, { limit: 1 })
    if (!isShownActive(sessionId)) return
    store.update({
      currentSceneNameSnapshot: page.sceneNameSnapshot,
      currentSceneDescriptionSnapshot: page.sceneDescriptionSnapshot,
    })
  }

  async function createSession(
    target: MeetTarget,
    scene?: MeetSceneChoice,
    clientEventId?: string,
  ): Promise<SignalAck> {
    // Held by identity, to notice after the signal whether the user has withdrawn or replaced this
    // request. When it is null from the start, the later check is skipped.
    const { pendingCreate: request } = store.getState()
    store.update({ loading: true, lastError: null })
    try {
      const payload = { target, ...scenePayload(scene) }
      const ack = await submitMeetSignal(context, 'session_create', payload, clientEventId)
      const { sessionId = null } = ack
      if (request && store.getState().pendingCreate !== request) {
        store.update({ loading: false })
        // The server has opened a meeting that no one here is waiting for, so it is ended instead
        // of shown. The caller still gets the answer.
        if (sessionId) await endUnseen(sessionId)
        return ack
      }
      const place = sceneOf(ack, scene)
      deletes.clear()
      store.update({
        sessionId,
        characterIds: ack.characterIds ?? [],
        currentMaskName: ack.maskCharacterName ?? null,
        currentParticipantNames: ack.participantNames ?? [],
        currentDisplayTitle: null,
        status: 'active',
        messages: [],
        messagePage: { ...EMPTY_MEET_MESSAGE_PAGE, initialLoaded: true },
        waitingForNpc: true,
        currentGeneration: runningGeneration(),
        currentBackgroundUrl: trimmed(ack.backgroundUrl),
        ...place,
        currentSceneImageUrl: trimmed(ack.sceneImageUrl),
        loading: false,
        pendingCreate: null,
        orphanSession: null,
        ...NO_SELECTION,
      })
      // The place's name comes at the latest with the next refresh.
      if (scene && sessionId && !place.currentSceneNameSnapshot)
        fetchSceneName(sessionId).catch(() => undefined)
      return ack
    } catch (error) {
      // When the server refuses because a meeting exists, that meeting is fetched and offered as
      // orphanSession, without an error text. If none is found, the refusal itself becomes
      // lastError.
      const unfinished = isActiveSessionExists(error) ? await fetchUnfinished() : null
      store.update(
        unfinished
          ? { orphanSession: unfinished, loading: false, lastError: null }
          : { loading: false, lastError: messageOf(error) },
      )
      // Thrown in both cases, so a caller must expect a rejection even where the store shows an
      // unfinished meeting and no error.
      throw error
    }
  }

  /** The user has gone back while the meeting was being prepared. */
  async function endUnseen(sessionId: string): Promise<void> {
    await submitMeetSignal(context, 'session_end', { sessionId }, undefined, 'resilient')
  }

  // Object() turns a thrown null or undefined into an empty object, so reading the code can't
  // throw in turn.
  const isActiveSessionExists = (error: unknown): boolean => Object(error).code === 'active_session_exists'

  async function fetchUnfinished(): Promise<MeetSessionSummary | null> {
    try {
      return await api.fetchActiveSession()
    } catch (error) {
      store.update({ loading: false, lastError: messageOf(error) })
      // This error replaces the refusal that led here, as createSession awaits the call inside its
      // own catch.
      throw error
    }
  }

  async function endSession(clientEventId?: string): Promise<SignalAck> {
    const sessionId = requireSession(context)
    return whileLoading(context, async () => {
      const ack = await submitMeetSignal(context, 'session_end', { sessionId }, clientEventId)
      // If another session is shown by now, only the loading flag is lowered; its state mustn't be
      // marked as ended.
      if (store.getState().sessionId === sessionId) store.update(endedLocally(store.getState()))
      else store.update({ loading: false })
      return ack
    })
  }

  async function dismissOrphanSession(): Promise<void> {
    const { orphanSession } = store.getState()
    // Without an unfinished meeting there is nothing to end, and no signal is sent.
    if (!orphanSession) return
    await whileLoading(context, async () => {
      await submitMeetSignal(context, 'session_end', { sessionId: orphanSession.sessionId })
      store.update({ orphanSession: null, loading: false })
    })
  }

  async function resumeSession(summary: MeetSessionSummary): Promise<void> {
    await whileLoading(context, async () => {
      // Fetched and converted before the shown meeting is replaced, so a failed request leaves its
      // lines and roster in place.
      const page = await api.fetchMessages(summary.sessionId, { limit: MEET_PAGE_SIZE })
      const loaded = loadedSession(page)
      deletes.clear()
      // Written in one update, so lines, roster and status never belong to different meetings.
      // Waiting resumes if an answer is running or a loaded row still has its language gate
      // pending. The page's background goes before the one in the summary.
      store.update({
        sessionId: summary.sessionId,
        characterIds: summary.characterIds,
        currentMaskName: summary.maskCharacterName,
        currentParticipantNames: summary.participantNames,
        currentDisplayTitle: null,
        ...loaded,
        status: 'active',
        loading: false,
        orphanSession: null,
        waitingForNpc:
          page.currentGeneration.status === 'running' || loaded.messages.some(isLanguageGatePending),
        currentBackgroundUrl: page.backgroundUrl ?? summary.backgroundUrl,
      })
    })
  }

  async function resumeOrphanSession(): Promise<void> {
    const { orphanSession } = store.getState()
    // The store is left with orphanSession until resumeSession succeeds, so a failed attempt can
    // be repeated.
    if (orphanSession) await resumeSession(orphanSession)
  }

  const isShownActive = (sessionId: string): boolean => {
    const { sessionId: shown, status } = store.getState()
    return shown === sessionId && status === 'active'
  }

  async function refreshShown(revealAll: boolean): Promise<void> {
    await refreshCurrentSessionSilently({ revealAll }).catch(() => undefined) // what is shown stays
  }

  /** True when there is a meeting that isn't over. */
  async function checkActiveSession({ autoResume = true } = {}): Promise<boolean> {
    // Created before the request and asked after a failure, so that the error text is written only
    // if the check still holds then.
    const isStillHere = isStillThem('persona')
    try {
      const session = await api.fetchActiveSession()
      if (!session) return false
      // A meeting already on screen is merely refreshed, which keeps its window. Another one is
      // resumed, or with autoResume false kept as an orphan for the user to decide.
      if (isShownActive(session.sessionId)) await refreshShown(true)
      else if (autoResume) await resumeSession(session)
      else store.update({ orphanSession: session })
      return true
    } catch {
      // A failed resume lands here too, so false means either that there is no meeting or that it
      // couldn't be checked or opened. A failed refresh doesn't, because refreshShown swallows it.
      if (isStillHere()) store.update({ lastError: '无法检查未完成的见面，请稍后重试' })
      return false
    }
  }

  return {
    createSession,
    endSession,
    dismissOrphanSession,
    resumeSession,
    resumeOrphanSession,
    checkActiveSession,
    isShownActive,
    refreshShown,
  }
}

export type SessionActions = ReturnType<typeof sessionActions>
