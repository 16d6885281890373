/*
 * Loads the moment of one character, has today's ensured, and polls while a refresh or a part of
 * the moment is in the making. Each fetched state goes through apply(), which sets the shared refs
 * and reports the record as read; schedulePoll() then decides whether another round follows. The
 * tasks keep polling and the user's wishes apart: while one runs, no state is fetched or applied.
 * Code that runs a task therefore calls resetPolling() before it and schedulePoll() after it.
 */
import { computed, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { useCharacterMomentUnread } from '@/core/root/engagement'
import { useCharacterMomentApi } from '@/core/root/use-character-moment-api'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { newClientId } from '@/platform/client-ids'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { CharacterMoment } from '../data/moment-records'
import { recordInnerVoiceView } from './inner-voice-view'
import { momentErrorText } from './moment-errors'
import { isPhotoBlockedNoReference, withIdlePhoto } from './moment-photo-state'
import {
  hasMomentContent,
  hasPendingMomentWork,
  isProcessingStatus,
  momentPollDelayMs,
  momentRefreshHint,
} from './moment-states'
import { useLatestRequest } from './use-latest-request'

/** Five minutes, with the pauses between them. */
const POLL_LIMIT = 78
const LOAD_FAILED = '此刻加载失败，请重试'

export interface MomentFeedOptions {
  characterId: () => string
  conversationLocalId: () => string | undefined
  /** Nobody looks at a page that lies below another. */
  isOnTop: () => boolean
  /** Nor at a tab that isn't chosen: what comes meanwhile stays unread. */
  isShown: () => boolean
}

export type MomentFeed = ReturnType<typeof useMomentFeed>

/** What a character is doing, kept up to date for as long as something about it is being made. */
export function useMomentFeed({ characterId, conversationLocalId, isOnTop, isShown }: MomentFeedOptions) {
  const api = useCharacterMomentApi()
  const rest = useCharactersRest()
  const unread = useCharacterMomentUnread()

  // Shallow, so only replacing the whole object is noticed, never a change inside it.
  const moment = shallowRef<CharacterMoment | null>(null)
  const recordId = computed(() => moment.value?.currentRecordId ?? '')
  const loadError = ref('')
  /** The server writes a new moment. */
  const isPending = ref(false)
  const isAutoRefreshOff = ref(false)
  /** What was still being made when asking for it was given up. */
  const stalled = reactive({ refresh: false, photo: false, voice: false, translation: false })

  const load = useLatestRequest()
  const fetching = useLatestRequest()
  const tasks = {
    refresh: useLatestRequest(),
    photo: useLatestRequest(),
    voice: useLatestRequest(),
    translation: useLatestRequest(),
  }
  const isBusy = () => Object.values(tasks).some(({ isRunning }) => isRunning.value)
  // Once the refresh has stalled this turns false although it is still pending, which frees the
  // button for another try.
  const isWriting = computed(() => isPending.value && !stalled.refresh)

  let timer: ReturnType<typeof setTimeout> | undefined
  let polls = 0
  let reportedAsRead = ''

  /** Before each wish of the user, so that no older answer overwrites what it brings. */
  function resetPolling(): void {
    // Also sets isRunning back, so a new fetch can start while the cancelled one is still under
    // way.
    fetching.cancel()
    clearTimeout(timer)
    polls = 0
  }

  function schedulePoll(): void {
    clearTimeout(timer)
    const isAtWork = hasPendingMomentWork(moment.value, isWriting.value)
    // Only a limited number of rounds: 30 at 2 seconds and 48 at 5 seconds. The delay is taken
    // before counting up, so the first round uses 0.
    if (isAtWork && polls < POLL_LIMIT) {
      timer = setTimeout(() => void fetchState(), momentPollDelayMs(polls))
      polls += 1
      return
    }
    if (isAtWork) giveUp()
    // Whether finished or given up, the next wait starts with the full number of rounds.
    polls = 0
  }

  function giveUp(): void {
    const { momentPhoto, innerVoiceAudio, innerVoiceZh } = moment.value ?? {}
    if (isPending.value) stalled.refresh = true
    if (isProcessingStatus(momentPhoto?.status)) stalled.photo = true
    if (isProcessingStatus(innerVoiceAudio?.status)) stalled.voice = true
    if (isProcessingStatus(innerVoiceZh?.status)) stalled.translation = true
  }

  async function fetchState(): Promise<void> {
    // Returns without setting a timer, so a running task has to see to the next poll itself.
    if (fetching.isRunning.value || isBusy()) return
    await fetching.run(async (isCurrent) => {
      try {
        const state = await api.fetchMomentState(characterId())
        // Asked again because a task may have begun during the request; this answer could be older
        // than what the task brings.
        if (!isCurrent() || isBusy()) return
        apply(state.moment, state.pendingRefresh)
        void checkReference()
      } catch (error) {
        // A failed poll leaves a moment that is already shown in place; the error appears only
        // when there is none.
        if (isCurrent() && !moment.value) loadError.value = momentErrorText(error, LOAD_FAILED)
      } finally {
        // A cancelled fetch must not set a timer, or polling would go on after stop().
        if (isCurrent()) schedulePoll()
      }
    })
  }

  function apply(next: CharacterMoment | null, isRefreshPending: boolean): void {
    // If the record id changes, the watcher below runs within this line and clears the flags of
    // the old record.
    moment.value = next
    loadError.value = ''
    isPending.value = isRefreshPending
    // Each flag holds only while its work is still reported as in progress, so a late result lifts
    // it.
    if (!isRefreshPending) stalled.refresh = false
    if (!isProcessingStatus(next?.momentPhoto.status)) stalled.photo = false
    if (!isProcessingStatus(next?.innerVoiceAudio.status)) stalled.voice = false
    if (!isProcessingStatus(next?.innerVoiceZh.status)) stalled.translation = false
    if (hasMomentContent(next, recordInnerVoiceView(next, false).text)) isAutoRefreshOff.value = false
    void reportAsRead()
  }

  async function reportAsRead(): Promise<void> {
    const id = recordId.value
    if (!id || id === reportedAsRead || !isShown()) return
    // Noted before the request, so that states arriving meanwhile don't report the same record
    // twice.
    reportedAsRead = id
    try {
      await unread.markRecordRead(characterId(), id)
    } catch {
      // Tried again with the next state.
      if (reportedAsRead === id) reportedAsRead = ''
    }
  }

  /** The character may have got a photo since it was found to have none. */
  async function checkReference(): Promise<void> {
    const id = recordId.value
    if (!isPhotoBlockedNoReference(moment.value)) return
    const list = await rest.listCharacterReferencePhotos(characterId()).catch(() => null)
    // A failed request counts as no photo. The id is compared because another record may have come
    // during the wait.
    if (!list?.photos.some(({ objectKey }) => objectKey.trim()) || recordId.value !== id) return
    // Changes only the local copy; a later state that is still blocked replaces it and is checked
    // anew.
    if (moment.value && isPhotoBlockedNoReference(moment.value)) moment.value = withIdlePhoto(moment.value)
  }

  async function ensureToday(isCurrent: () => boolean): Promise<void> {
    try {
      const { skipped, reason } = await api.ensureToday(characterId(), conversationLocalId())
      if (!isCurrent()) return
      // false means that a new moment is being written. Any reason other than already_current, and
      // a failed request too, counts as automatic refreshing being off.
      if (skipped === false) {
        isAutoRefreshOff.value = false
        awaitMoment()
      } else if (reason && reason !== 'already_current') isAutoRefreshOff.value = true
    } catch {
      if (isCurrent()) isAutoRefreshOff.value = true
    }
  }

  function awaitMoment(): void {
    isPending.value = true
    stalled.refresh = false
    // Starts the count afresh, so a new moment gets the whole time even if polls have gone before.
    polls = 0
    schedulePoll()
  }

  function stop(): void {
    load.cancel()
    for (const task of Object.values(tasks)) task.cancel()
    resetPolling()
  }

  async function start(): Promise<void> {
    stop()
    loadError.value = ''
    await load.run(async (isCurrent) => {
      unread.refresh([characterId()]).catch(() => {
        if (isCurrent()) showCwGlobalToast('未读记录同步失败')
      })
      // Must be finished before ensureToday(): a state applied later could set isPending back to
      // false and end the wait for the new moment. It handles its own errors, so a failed load
      // doesn't keep ensureToday() from running.
      await fetchState()
      if (isCurrent()) await ensureToday(isCurrent)
    })
  }

  function forget(): void {
    stop()
    moment.value = null
    reportedAsRead = loadError.value = ''
    isPending.value = isAutoRefreshOff.value = false
    Object.assign(stalled, { refresh: false, photo: false, voice: false, translation: false })
  }

  async function refresh(): Promise<void> {
    // Keeps a second tap from ordering another moment while one is being written.
    if (tasks.refresh.isRunning.value || isWriting.value) return
    resetPolling()
    await tasks.refresh.run(async (isCurrent) => {
      try {
        await api.refresh(characterId(), newClientId(), conversationLocalId())
        if (isCurrent()) awaitMoment()
      } catch (error) {
        if (!isCurrent()) return
        showCwGlobalToast(momentErrorText(error, '刷新失败'))
        // resetPolling() has cleared the timer, so a photo or voice still in the making would
        // otherwise be polled no more.
        schedulePoll()
      }
    })
  }

  watch(
    recordId,
    () => {
      // Answers to these tasks belong to the old record and must not reach the new one. The
      // refresh task concerns the character and goes on.
      tasks.photo.cancel()
      tasks.voice.cancel()
      tasks.translation.cancel()
      Object.assign(stalled, { photo: false, voice: false, translation: false })
    },
    { flush: 'sync' },
  )
  watch(
    [characterId, isOnTop],
    ([id, isTop], [before]) => {
      // Forgetting comes before start(), so the former character's moment isn't shown while the
      // new one loads. On the first run `before` is undefined and an empty feed is cleared. If
      // only isTop changes, the moment stays.
      if (id !== before) forget()
      if (isTop) void start()
      else stop()
    },
    { immediate: true },
  )
  // A moment that was loaded while the tab was hidden is reported as soon as it is shown.
  watch(isShown, () => void reportAsRead())
  onScopeDispose(stop)

  return {
    api,
    characterId,
    moment,
    recordId,
    loadError,
    tasks,
    stalled,
    isRefreshing: computed(() => tasks.refresh.isRunning.value || isWriting.value),
    hint: computed(() => momentRefreshHint(isPending.value, stalled.refresh, isAutoRefreshOff.value)),
    resetPolling,
    schedulePoll,
    reload: start,
    refresh,
    /** Changes a part of the moment that is shown. */
    patch(part: Partial<CharacterMoment>): void {
      // Makes a new object, as the shallowRef requires. Without a moment the part is dropped.
      if (moment.value) moment.value = { ...moment.value, ...part }
    },
  }
}
