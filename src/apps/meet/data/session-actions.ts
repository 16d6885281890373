import type { SignalAck } from '@/core/gateway/signal-types'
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

  /** The server names the place with the first line when the answer itself didn't. */
  async function sceneOf(ack: SignalAck, scene: MeetSceneChoice | undefined) {
    const name = trimmed(ack.sceneNameSnapshot)
    const description = trimmed(ack.sceneDescriptionSnapshot)
    if (name || !scene) return { name, description }
    if ('sceneInline' in scene) {
      return { name: trimmed(scene.sceneInline.name), description: trimmed(scene.sceneInline.description) }
    }
    if (!ack.sessionId) return { name, description }
    try {
      const page = await api.fetchMessages(ack.sessionId, { limit: 1 })
      return { name: page.sceneNameSnapshot, description: page.sceneDescriptionSnapshot }
    } catch {
      return { name, description } // the place's name comes with the next refresh
    }
  }

  async function createSession(
    target: MeetTarget,
    scene?: MeetSceneChoice,
    clientEventId?: string,
  ): Promise<SignalAck> {
    store.update({ loading: true, lastError: null })
    try {
      const payload = { target, ...scenePayload(scene) }
      const ack = await submitMeetSignal(context, 'session_create', payload, clientEventId)
      const place = await sceneOf(ack, scene)
      deletes.clear()
      store.update({
        sessionId: ack.sessionId ?? null,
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
        currentSceneNameSnapshot: place.name,
        currentSceneDescriptionSnapshot: place.description,
        currentSceneImageUrl: trimmed(ack.sceneImageUrl),
        loading: false,
        pendingCreate: null,
        orphanSession: null,
        ...NO_SELECTION,
      })
      return ack
    } catch (error) {
      const unfinished = isActiveSessionExists(error) ? await fetchUnfinished() : null
      store.update(
        unfinished
          ? { orphanSession: unfinished, loading: false, lastError: null }
          : { loading: false, lastError: messageOf(error) },
      )
      throw error
    }
  }

  const isActiveSessionExists = (error: unknown): boolean => Object(error).code === 'active_session_exists'

  async function fetchUnfinished(): Promise<MeetSessionSummary | null> {
    try {
      return await api.fetchActiveSession()
    } catch (error) {
      store.update({ loading: false, lastError: messageOf(error) })
      throw error
    }
  }

  async function endSession(clientEventId?: string): Promise<SignalAck> {
    const sessionId = requireSession(context)
    return whileLoading(context, async () => {
      const ack = await submitMeetSignal(context, 'session_end', { sessionId }, clientEventId)
      if (store.getState().sessionId === sessionId) store.update(endedLocally(store.getState()))
      else store.update({ loading: false })
      return ack
    })
  }

  async function dismissOrphanSession(): Promise<void> {
    const { orphanSession } = store.getState()
    if (!orphanSession) return
    await whileLoading(context, async () => {
      await submitMeetSignal(context, 'session_end', { sessionId: orphanSession.sessionId })
      store.update({ orphanSession: null, loading: false })
    })
  }

  async function resumeSession(summary: MeetSessionSummary): Promise<void> {
    await whileLoading(context, async () => {
      const page = await api.fetchMessages(summary.sessionId, { limit: MEET_PAGE_SIZE })
      const loaded = loadedSession(page)
      deletes.clear()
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
    try {
      const session = await api.fetchActiveSession()
      if (!session) return false
      if (isShownActive(session.sessionId)) await refreshShown(true)
      else if (autoResume) await resumeSession(session)
      else store.update({ orphanSession: session })
      return true
    } catch {
      store.update({ lastError: '无法检查未完成的见面，请稍后重试' })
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
