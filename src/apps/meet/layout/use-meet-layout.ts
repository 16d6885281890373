/*
 * Decides what the meeting app shows, what a step back does and how the page begins. On mounting,
 * `load` opens a notified session, a given target or the usual start, in that order of precedence.
 * A target that meets an unfinished session is set aside until the user resumes that session or
 * gives it up. Watchers then keep the view in line with the session's status, mark what was seen
 * as read and refresh after an interruption. The view ref is shared with the place choice, which
 * changes it as well.
 */
import { computed, onBeforeUnmount, onMounted, ref, watch } from 'vue'
import { registerMeetSessionOpener } from '@/core/engagement/meet-session-opener'
import { friendlyErrorText } from '@/core/error-texts'
import { useAppResume, useConnectionRecovery } from '@/core/root/connection'
import { useJianmian } from '@/core/root/use-jianmian'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useLatest } from '@/ui/loading/use-latest'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { MeetTarget } from '../data/meet-records'
import { markMeetLivingLineRead } from './living-line-read'
import { SESSION_VIEWS, type MeetLayoutView } from './meet-views'
import { useGenerationPoll } from './use-generation-poll'
import { BEGUN, usePlaceChoice } from './use-place-choice'

export interface MeetLayoutProps {
  /** Whom another app wants the user to meet. */
  target?: MeetTarget
  /**
   * Read just together with a target.
   */
  labelNames?: string[]
  /** Of a notification. */
  sessionId?: string
}

const OPEN_FAILED = '暂时无法进入见面页，请稍后再试'

const textOf = (error: unknown): string => friendlyErrorText(error, { fallback: OPEN_FAILED })

/**
 * Takes anything, since route props aren't checked at run time. A list with nothing but blanks
 * counts as no labels.
 */
function labelsOf(names: unknown): string[] | undefined {
  const labels = Array.isArray(names) ? names.map((name) => String(name).trim()).filter(Boolean) : []
  return labels.length ? labels : undefined
}

/** Which screen of the app shows, what back does there, and how it begins. */
export function useMeetLayout(props: Readonly<MeetLayoutProps>) {
  const { state, actions } = useJianmian()
  const { registerBackInterceptor, goBack, patchRouteProps } = useShellNavigation()
  const routeKey = useRouteFrameKey()
  const isTopPage = useIsTopPage()
  const view = ref<MeetLayoutView>('main')
  const isLoading = ref(true)
  /** An unfinished meeting is looked for before another begins. */
  const isChecking = ref(false)
  const errorText = ref('')
  const isOrphanBusy = ref(false)
  /** The meeting on the screen is itself the unfinished one. */
  const hasRunning = ref(false)
  const isUnfinished = computed(() => hasRunning.value || state.value.orphanSession !== null)
  /** The record was opened from outside, not from the list. */
  let isOpenedRecord = false
  // The target set aside while an unfinished meeting is in the way. Giving that meeting up uses
  // it; resuming, loading again or opening another session in place drops it.
  let deferred: { target: MeetTarget; labelNames: string[] | undefined } | null = null
  const places = usePlaceChoice(view, () => goBack())

  // A record opened from the list has the status `history` and isn't marked.
  const markRead = (): void => {
    const { status, sessionId } = state.value
    if (status === 'active' || status === 'ended') markMeetLivingLineRead(sessionId)
  }

  async function openNotified(sessionId: string, revealAll: boolean): Promise<void> {
    // Remembered for `leaveRecord`, which takes a different way out of a record opened like this.
    isOpenedRecord = (await actions.openNotifiedSession(sessionId, { revealAll })) === 'ended'
    markRead()
  }

  async function openFirst(): Promise<void> {
    if (props.sessionId) return openNotified(props.sessionId, true)
    if (props.target) {
      const { target } = props
      const labelNames = labelsOf(props.labelNames)
      isChecking.value = true
      // Without auto-resume the check just finds out what there is; the user then chooses between
      // the old meeting and the new target.
      await actions.checkActiveSession({ autoResume: false })
      isChecking.value = false
      hasRunning.value = state.value.status === 'active'
      // A running or orphaned session holds the target back. With neither, the choice of a place
      // begins at once.
      if (hasRunning.value || state.value.orphanSession) deferred = { target, labelNames }
      else places.begin(target, labelNames)
      return
    }
    if (await actions.checkActiveSession()) return markRead()
    await actions.loadCandidates()
  }

  const beginLoad = useLatest()
  async function load(): Promise<void> {
    // Each load gets its own signal, and the checks for an aborted one below keep an overtaken
    // load from touching the page.
    const signal = beginLoad()
    if (state.value.status === 'active') actions.revealAllMessages()
    isLoading.value = true
    errorText.value = ''
    deferred = null
    hasRunning.value = false
    view.value = 'main'
    actions.clearPendingCreate()
    try {
      await openFirst()
      // What the page was opened for has begun: whoever comes back to it finds the meeting as it is.
      const isDone = { target: undefined, labelNames: undefined, sessionId: undefined }
      // Skipped when opening failed, so another `load` still has the session or target to try
      // again.
      if (!signal.aborted) patchRouteProps(routeKey, isDone)
    } catch (error) {
      if (!signal.aborted) errorText.value = textOf(error)
    }
    // The flags now belong to the newer load, which clears them itself.
    if (signal.aborted) return
    isLoading.value = false
    isChecking.value = false
  }

  async function leaveRecord(): Promise<void> {
    const wasOpened = isOpenedRecord
    // Cleared before the wait, so the next record starts without it.
    isOpenedRecord = false
    // From a record opened from outside, the way back leads to an active session if there is one,
    // otherwise to the list.
    if (wasOpened && (await actions.checkActiveSession())) return
    await actions.loadSessions()
  }

  /** Nobody waits for the server to go back: a step that fails, or a second one meanwhile, leaves the app. */
  let isGoingBack = false
  function goBackTo(load: () => Promise<void>): boolean {
    // False makes `back` report that no step was taken, although the first one is still loading.
    if (isGoingBack) return false
    isGoingBack = true
    load()
      .catch(() => isTopPage.value && goBack())
      .finally(() => (isGoingBack = false))
    return true
  }

  /** True when there was a step back within the app. */
  function back(): boolean {
    // The step back for each view. `main` has no entry, so there the session's status decides.
    const inView: Partial<Record<MeetLayoutView, () => unknown>> = {
      'session-title': places.showMain,
      invite: places.showMain,
      settings: places.showMain,
      'scene-readonly': places.showMain,
      wallpaper: () => (view.value = 'settings'),
      'scene-edit': places.leaveEditor,
      'scene-manage': places.openSelection,
      'scene-select': places.cancel,
    }
    const { status } = state.value
    // While an unfinished meeting awaits a decision there is no inner step, whatever the view.
    if (isUnfinished.value) return false
    const step = inView[view.value]
    if (step) step()
    else if (status === 'history') return goBackTo(actions.loadCandidates)
    else if (status === 'loading_history' || status === 'ended') return goBackTo(leaveRecord)
    else return false
    return true
  }

  async function resume(): Promise<void> {
    isOrphanBusy.value = true
    errorText.value = ''
    try {
      await actions.resumeOrphanSession()
      // Dropped after the resume has succeeded. If it fails, the target is still there for
      // `giveUp`.
      deferred = null
      actions.clearPendingCreate()
      places.showMain()
      hasRunning.value = false
    } catch (error) {
      errorText.value = textOf(error)
    } finally {
      isOrphanBusy.value = false
    }
  }

  async function giveUp(): Promise<void> {
    isOrphanBusy.value = true
    errorText.value = ''
    try {
      // The meeting to give up is either the one loaded here, which is ended, or an orphan, which
      // is dismissed.
      if (hasRunning.value) await actions.endSession()
      else await actions.dismissOrphanSession()
      hasRunning.value = false
      // Taken over after the old meeting is gone; an error before this point keeps the target for
      // another try. Without a target, a pending create goes on to the places, and otherwise the
      // candidates are loaded.
      const next = deferred
      deferred = null
      if (next) places.begin(next.target, next.labelNames)
      else if (state.value.pendingCreate) await places.openSelection()
      else await actions.loadCandidates()
    } catch (error) {
      errorText.value = textOf(error)
    } finally {
      isOrphanBusy.value = false
    }
  }

  function openInPlace(sessionId: string): void {
    const { status, sessionId: shown } = state.value
    // If this session is already in view, its lines keep their pace; in all other cases everything
    // is revealed.
    const isOnScreen = status === 'active' && shown === sessionId && SESSION_VIEWS.includes(view.value)
    if (!isOnScreen) actions.revealAllMessages()
    view.value = 'main'
    deferred = null
    errorText.value = ''
    openNotified(sessionId, !isOnScreen).catch((error: unknown) => showCwGlobalToast(textOf(error)))
  }

  watch(
    () => state.value.status,
    (status) => {
      // These views choose a place for a meeting that hasn't begun, so they close once one has.
      // The title view needs a record, and the read-only scene a record or an active meeting.
      const isChoosing = ['scene-select', 'scene-manage', 'scene-edit'].includes(view.value)
      const isRecord = status === 'ended' || status === 'loading_history'
      if (isChoosing && BEGUN.includes(status)) places.showMain()
      else if (view.value === 'session-title' && !isRecord) view.value = 'main'
      else if (view.value === 'scene-readonly' && !isRecord && status !== 'active') view.value = 'main'
    },
  )
  watch([() => state.value.status, () => state.value.sessionId], markRead)
  // Something may have been said while another page lay above.
  watch(isTopPage, (isTop) => isTop && markRead())
  // Another persona has other meetings.
  watch(useEffectiveMask().characterId, (_now, before) => before && load())

  // Resuming the app and regaining the connection can come together; the flag lets one refresh run
  // at a time.
  let isRefreshing = false
  async function refresh(): Promise<void> {
    if (state.value.status !== 'active' || isRefreshing) return
    isRefreshing = true
    // With settings or another view over the meeting, nobody is following the lines, so they
    // needn't appear one by one.
    const revealAll = !SESSION_VIEWS.includes(view.value)
    await actions.refreshCurrentSessionSilently({ revealAll }).catch(() => undefined) // what is shown stays
    isRefreshing = false
  }
  watch(useAppResume().revision, () => {
    markRead()
    void refresh()
  })
  watch(useConnectionRecovery().revision, refresh)
  useGenerationPoll()

  // Both registrations hand back a function that ends them, called on unmounting.
  const ends = [registerBackInterceptor(routeKey, back), registerMeetSessionOpener(openInPlace)]
  onMounted(load)
  onBeforeUnmount(() => ends.forEach((end) => end()))

  return {
    view,
    places,
    isLoading,
    isChecking,
    isOrphanBusy,
    errorText,
    isUnfinished,
    load,
    back,
    leave: () => goBack(),
    resume,
    giveUp,
  }
}
