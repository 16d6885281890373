/*
 * Assembles the groups of actions into one flat object over a single context. Each group is built
 * once, and those that depend on others receive them as arguments, so the order of construction
 * follows these dependencies. Groups share state through the context and the paging object.
 */
import { choosingActions } from './choosing-actions'
import { watchGenerationStatus } from './generation-status'
import { historyActions } from './history-actions'
import { inspirationActions } from './inspiration-actions'
import { lineActions } from './line-actions'
import type { MeetContext } from './meet-context'
import { MeetDeleteTracker } from './meet-delete-tracker'
import { messageActions } from './message-actions'
import { participantActions } from './participant-actions'
import { trackPendingGeneration } from './pending-generation'
import { sceneActions } from './scene-actions'
import { sessionActions } from './session-actions'
import { pageWindow, type WindowPaging } from './window-paging'
import { refreshWindow } from './window-refresh'

/** Everything that a screen of the meet app can do. */
export function createMeetActions({
  deletes = new MeetDeleteTracker(),
  ...rest
}: Omit<MeetContext, 'deletes'> & Partial<Pick<MeetContext, 'deletes'>>) {
  // All groups get this same object, and with it the same delete tracker, whether it was passed in
  // or made here.
  const context: MeetContext = { ...rest, deletes }
  // Handed to both refreshWindow and pageWindow, so each sees the revision the other has set; a
  // copy would part them.
  const paging: WindowPaging = { windowRevision: 0 }
  const generations = trackPendingGeneration(context)
  const refresh = refreshWindow(context, generations, paging)
  const status = watchGenerationStatus(context, generations, refresh)
  const pages = pageWindow(context, paging)
  const sessions = sessionActions(context, refresh)
  // The groups are spread into one namespace: if two had a member of the same name, the later
  // would win.
  return {
    ...generations,
    ...refresh,
    ...status,
    ...pages,
    ...sessions,
    ...choosingActions(context),
    ...historyActions(context, sessions, pages.prefetchOlderPages),
    ...messageActions(context, generations, refresh, status),
    ...participantActions(context, generations, status),
    ...inspirationActions(context),
    ...sceneActions(context),
    ...lineActions(context),
  }
}

export type MeetActions = ReturnType<typeof createMeetActions>
