/*
 * Keeps the reader's place and ties the reading to the life of its page. `useReaderPlace` writes
 * view and scroll offsets into the route's props and puts them back after a render.
 * `useReaderVisits` uses it as the page comes and goes: on arrival it refreshes what isn't fresh,
 * loads the thread and restores the place; when covered it saves the place and releases the
 * letter.
 */
import { nextTick, onBeforeUnmount, onMounted, ref, watch } from 'vue'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useLetterUnlockRefresh } from '../kit/use-letter-unlock-refresh'
import { isAnsweredCapsule } from './letter-view'
import type { Reading } from './use-reading'

interface Places {
  paper(): HTMLElement | null | undefined
  list(): HTMLElement | null | undefined
}

/** Where the reader was: kept in the page's route, so that leaving and coming back lose nothing. */
export function useReaderPlace(reading: Reading, { paper, list }: Places) {
  const { props, isListShown, motion } = reading
  const { patchRouteProps } = useShellNavigation()
  const routeKey = useRouteFrameKey()
  const isScrolled = ref(false)

  function save(): void {
    const isOpened = motion.phase.value === 'opened'
    patchRouteProps(routeKey, {
      letterView: isListShown.value ? 'correspondence' : isOpened ? 'reading' : 'cover',
      correspondenceFromReading: isListShown.value && isOpened,
      readingOffset: paper()?.scrollTop ?? props.readingOffset ?? 0,
      threadOffset: list()?.scrollTop ?? props.threadOffset ?? 0,
    })
  }

  async function restore(): Promise<void> {
    // The elements have to be rendered before they can take a scroll offset.
    await nextTick()
    if (!reading.isActive.value) return
    const [box, offset] = [paper(), props.readingOffset ?? 0]
    if (motion.phase.value === 'opened' && box) {
      box.scrollTop = offset
      isScrolled.value = offset > 1
    }
    if (isListShown.value && list()) list()!.scrollTop = props.threadOffset ?? 0
  }

  function noteScroll({ target }: Event): void {
    if (target instanceof Element && target === paper()) isScrolled.value = target.scrollTop > 1
  }

  return { isScrolled, save, restore, noteScroll }
}

/** What happens when the page comes, is covered, seen again and closed. */
export function useReaderVisits(
  reading: Reading,
  place: ReturnType<typeof useReaderPlace>,
  openAnswer: (id: string) => Promise<void>,
): void {
  const { props, state, scope, actions, letterId, letter, isActive, isTopPage } = reading
  let isHeld = true

  function release(): void {
    // Being covered and then unmounted calls this twice; the flag lets only the first call through
    // until the page is on top again.
    if (isHeld) actions.releaseLetter(letterId.value)
    isHeld = false
  }

  useLetterUnlockRefresh(
    () => (letter.value ? [letter.value] : []),
    () => isTopPage.value,
    reading.refresh,
  )

  // Synchronous, so the place is read before the next render can change the elements.
  watch(
    isTopPage,
    (isTop) => {
      if (isTop) {
        isHeld = true
        return
      }
      place.save()
      reading.isImmersive.value = false
      release()
    },
    { flush: 'sync' },
  )
  watch(isActive, (isSeen, wasSeen) => {
    // The first time the page is seen belongs to the mount hook below; without this check both
    // would refresh and load the thread.
    if (!isSeen || wasSeen || !hasArrived) return
    if (scope.value) {
      void reading.refresh()
      void reading.loadThread()
    }
    void place.restore()
  })

  let hasArrived = false
  onMounted(async () => {
    const isCurrent = reading.mark()
    const isFresh = reading.isRead.value && reading.isReadable.value && !state.value.readingStale
    if (!isFresh || reading.isLoading.value) await reading.refresh()
    hasArrived = true
    // If another letter took over during the refresh, the rest of this arrival no longer applies.
    // `hasArrived` is set before that, so later visits still refresh.
    if (!isCurrent()) return
    const answer = letter.value?.replyLetterPublicId
    const isAnswered = letter.value && isAnsweredCapsule(letter.value, props.mailboxTab)
    // A saved open view of an answered capsule leads on to the answer.
    if (reading.motion.phase.value === 'opened' && isAnswered && answer && isActive.value) {
      await openAnswer(answer)
    }
    void reading.loadThread()
    void place.restore()
  })
  onBeforeUnmount(release)
}
