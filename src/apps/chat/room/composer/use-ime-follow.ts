/*
 * Watches the message list frame by frame while the keyboard moves, and scrolls to the tail when
 * the list changes height or its content grows. A change of phase starts or stops the loop,
 * callers may do so too, and the loop ends itself once `isMoving` fails. Apart from it, a quiet
 * timer asks for one more scroll after things have calmed down. The loop's state is shared: a
 * `frame` other than 0 means that it runs, and `seen` holds the sizes of the frame before.
 */
import { onScopeDispose, watch, type Ref } from 'vue'
import { logAndroidImeDebug } from '@/ui/input/android-ime-log'
import type { KeyboardPhase } from '@/ui/input/keyboard-state'
import type { TailScroll } from '../contracts'

const QUIET_MS = 280

type Fields = Record<string, string | number | boolean | null | undefined>

/** On Android the window shrinks bit by bit while the keyboard comes: the newest message stays in view. */
export function useImeFollow(
  listRef: Readonly<Ref<HTMLElement | null>>,
  phase: Readonly<Ref<KeyboardPhase>>,
  isFocused: Readonly<Ref<boolean>>,
  tail: TailScroll,
) {
  let frame = 0
  let ticks = 0
  let seen = { clientHeight: 0, scrollHeight: 0 }
  let quietTimer: ReturnType<typeof setTimeout> | undefined

  function log(event: string, extra: Fields = {}): void {
    const list = listRef.value
    const viewport = window.visualViewport
    logAndroidImeDebug(event, {
      phase: phase.value,
      focused: isFocused.value,
      stick: tail.followingTail.value,
      ih: Math.round(window.innerHeight),
      vv: viewport ? Math.round(viewport.height) : undefined,
      clientH: list ? Math.round(list.clientHeight) : undefined,
      top: list ? Math.round(list.scrollTop) : undefined,
      extra: {
        imeUp: isFocused.value || phase.value === 'opening' || phase.value === 'open',
        vvTop: viewport ? Math.round(viewport.offsetTop) : undefined,
        scrollH: list?.scrollHeight,
        lastFollowH: seen.clientHeight,
        followOn: frame !== 0,
        ...extra,
      },
    })
  }

  // With focus the loop goes on in all the listed phases, so also under a fully open keyboard;
  // without focus only 'opening' counts. Once the tail is no longer followed, it ends in either
  // case.
  const isMoving = () =>
    tail.followingTail.value &&
    (phase.value === 'opening' || (isFocused.value && ['closing', 'open', 'idle'].includes(phase.value)))

  const measure = () => {
    const { clientHeight = 0, scrollHeight = 0 } = listRef.value ?? {}
    return { clientHeight, scrollHeight }
  }

  function stop(): void {
    cancelAnimationFrame(frame)
    frame = 0
    ticks = 0
    seen = { clientHeight: 0, scrollHeight: 0 }
  }

  function onFrame(): void {
    if (!isMoving()) {
      log('follow:stop', { ticks })
      stop()
      return
    }
    ticks += 1
    const now = measure()
    // Only growth of the content counts: 2000 to 2100 px scrolls, 2100 to 2000 px alone doesn't.
    // The list's own height counts in both directions.
    const hasGrown = now.scrollHeight > seen.scrollHeight
    if (now.clientHeight !== seen.clientHeight || hasGrown) {
      log('follow:height', { from: seen.clientHeight, to: now.clientHeight, ticks, grown: hasGrown })
      tail.scrollToTail('android-ime-opening')
    }
    seen = now
    frame = requestAnimationFrame(onFrame)
  }

  function start(): void {
    // A second loop would overwrite `frame`, and `stop` could then cancel only one of the two.
    if (frame) return
    seen = measure()
    ticks = 0
    log('follow:start', { from: seen.clientHeight })
    frame = requestAnimationFrame(onFrame)
  }

  function armQuietSettle(tag: string): void {
    // Each call starts the wait again, so of several within 280 ms only the last one fires.
    clearTimeout(quietTimer)
    quietTimer = setTimeout(() => {
      // Both conditions are read when the timer fires, as the user may have scrolled away or
      // closed the keyboard since.
      if (!tail.followingTail.value) return log('settle:skip', { why: 'not-sticky' })
      if (phase.value !== 'open') return log('settle:skip', { why: 'phase-not-open' })
      log('settle:fire')
      tail.requestTailScroll(`android-quiet-settle:${tag}:open`)
    }, QUIET_MS)
  }

  // Only the phase is watched; a change of focus alone starts nothing, and needs a call of
  // `start`.
  watch(phase, (to, from) => {
    log('phase', { from, to })
    if (isMoving()) start()
    else stop()
  })
  onScopeDispose(() => {
    clearTimeout(quietTimer)
    stop()
  })

  return { start, stop, armQuietSettle, cancelQuietSettle: () => clearTimeout(quietTimer), log }
}
