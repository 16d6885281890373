/*
 * Holds the current letter and the state the other parts of the reader work on. `letterId` selects
 * the record, and computed values derive from it whether it is loading, failed or readable. A
 * change of letter or identity runs `resetReading`, which outdates marks, closes the envelope,
 * calls the registered resets and reads again. Further watchers reload stale data while the page
 * is active, meaning mounted, on top and visible.
 */
import { computed, onBeforeUnmount, onMounted, ref, watch } from 'vue'
import { useLetter } from '@/core/root/use-letter'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { isSentCapsule, type ReaderProps } from './letter-view'
import { stopLetterSounds } from '../kit/letter-sounds'
import { useLetterMotion } from './use-letter-motion'

export type Reading = ReturnType<typeof useReading>

/** The letter on the page, and what all the parts of the reader share about it. */
export function useReading(props: ReaderProps) {
  const { state, scope, actions } = useLetter()
  const isTopPage = useIsTopPage()
  const isMounted = ref(false)
  const isVisible = ref(document.visibilityState !== 'hidden')
  const isActive = computed(() => isMounted.value && isTopPage.value && isVisible.value)

  const letterId = ref(props.letterPublicId)
  const letter = computed(() => state.value.entities[letterId.value])
  const isRead = computed(() => state.value.readingId === letterId.value)
  const isLoading = computed(() => isRead.value && state.value.readingLoading)
  const readingError = computed(() => (isRead.value ? state.value.readingError : null))
  // Only the type is checked, so a letter with an empty body is readable while one whose text
  // hasn't come is not.
  const isReadable = computed(
    () => typeof letter.value?.paperBody === 'string' && readingError.value === null,
  )

  const errorText = ref('')
  const isImmersive = ref(false)
  const isListShown = ref(props.letterView === 'correspondence')
  const startsOpened =
    props.letterView === 'reading' || (isListShown.value && props.correspondenceFromReading === true)
  const motion = useLetterMotion(startsOpened ? 'opened' : 'sealed', () =>
    Boolean(letter.value && !letter.value.sealed),
  )

  /** Rises with every other letter or identity: outcomes of the former one are dropped. */
  let generation = 0
  let isGone = false
  function mark(): () => boolean {
    // A mark taken at generation 0 holds until a reset makes it 1 or the page is unmounted. Take
    // it before a wait and ask it after each one.
    const mine = generation
    return () => !isGone && mine === generation
  }

  async function refresh(): Promise<void> {
    // Does nothing on an inactive page, so whoever turns the page active again has to ask for the
    // refresh.
    if (!letterId.value || !scope.value || !isActive.value) return
    // The state carries the error.
    await actions.readLetter(letterId.value).catch(() => undefined)
  }
  const loadThread = () => actions.loadThread(letterId.value)

  const resets: (() => void)[] = []
  function resetReading(): void {
    // Raised first, so that requests under way are outdated before anything is cleared for the
    // next letter.
    generation += 1
    isImmersive.value = false
    stopLetterSounds()
    motion.isOpenRequested.value = false
    motion.settle('sealed')
    errorText.value = ''
    for (const reset of resets) reset()
    void refresh()
  }
  // Synchronous, so the reset is complete when the line after an assignment to `letterId` runs;
  // `switchTo` counts on that.
  watch(letterId, resetReading, { flush: 'sync' })
  watch(
    scope,
    // On a fresh page the identity is only being found out.
    (_now, before) => (before ? resetReading() : void refresh()),
    { flush: 'sync' },
  )

  let isSwitching = false
  /** To the answer of a capsule, which has a seal of its own to break. */
  function switchTo(id: string): void {
    isSwitching = true
    letterId.value = id
    motion.isOpenRequested.value = false
    // Comes after the change of letter, whose reset has just drawn the cover by the answer's
    // record. The answer is already unsealed there, yet its seal is still to be broken on screen.
    motion.isReadCover.value = false
    isSwitching = false
  }
  watch(
    () => letter.value?.letterPublicId,
    () => {
      const shown = letter.value
      // A capsule that is open but still waiting for its answer keeps its closed cover.
      if (!isSwitching) motion.isReadCover.value = Boolean(shown && !shown.sealed && !shown.replyWriting)
    },
    { flush: 'sync', immediate: true },
  )

  const hasNewer = computed(() => {
    const { readingStale, readingLoading } = state.value
    // A locked letter has no text to wait for.
    const isComplete = letter.value?.locked && letter.value.paperBody === undefined
    // Without the exception a locked letter without text would be asked for again whenever the
    // state is stale.
    return readingStale && !readingLoading && !isComplete
  })
  watch(
    () => hasNewer.value && isActive.value && ['sealed', 'opened'].includes(motion.phase.value),
    (isDue) => {
      if (isDue) void refresh()
    },
  )
  watch(
    () => {
      const { threadStale, threadLoading, threadLoadingMore } = state.value
      // A new array each time makes the callback run whenever one of these values is touched, even
      // if the result is equal. The check below therefore compares the ids itself.
      return [letterId.value, isActive.value && threadStale && !threadLoading && !threadLoadingMore] as const
    },
    ([id, isDue], [idBefore]) => {
      if (isActive.value && (isDue || id !== idBefore)) void loadThread()
    },
  )

  watch(isActive, (isSeen) => {
    if (!isSeen) stopLetterSounds()
  })
  const noteVisibility = () => void (isVisible.value = document.visibilityState !== 'hidden')
  onMounted(() => {
    isMounted.value = true
    document.addEventListener('visibilitychange', noteVisibility)
  })
  onBeforeUnmount(() => {
    // Makes outstanding marks false, so late answers don't write to a page that is gone.
    isGone = true
    isMounted.value = false
    document.removeEventListener('visibilitychange', noteVisibility)
    stopLetterSounds()
  })

  return {
    props,
    state,
    scope,
    actions,
    isTopPage,
    isVisible,
    isActive,
    letterId,
    letter,
    isRead,
    isLoading,
    readingError,
    isReadable,
    isOwnRecord: computed(() => Boolean(letter.value && isSentCapsule(letter.value, props.mailboxTab))),
    errorText,
    isImmersive,
    isListShown,
    motion,
    mark,
    refresh,
    loadThread,
    switchTo,
    /** Called when another letter or identity takes the page over. */
    onReset: (reset: () => void) => void resets.push(reset),
  }
}
