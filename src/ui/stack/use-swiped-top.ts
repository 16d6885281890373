import { inject, onBeforeUnmount, provide } from 'vue'
import type { InjectionKey, Ref } from 'vue'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import type { HeldPage } from '@/ui/input/use-edge-swipe-back'
import { createMovingPage } from './moving-page'
import type { MovingPage } from './moving-page'

/** A page that was swiped away and then wasn't closed comes back after this long. */
const CLOSE_LIMIT_MS = 1200

interface Stack {
  root: () => HTMLElement | null
  pageCount: () => number
  hold: () => HeldPage | null
}

const OUTER_STACK: InjectionKey<Set<Stack>> = Symbol('outer stack')

export interface SwipedTopOptions {
  root: Readonly<Ref<HTMLElement | null>>
  shade: Readonly<Ref<HTMLElement | null>>
  pageCount: () => number
  /** The page below is about to show. */
  onHold: () => void
  /** The page is back in its place. */
  onReturn: () => void
}

/** Lets a swipe move the top page; of a stack within that page, the swipe takes the pages first. */
export function useSwipedTop({ root, shade, pageCount, onHold, onReturn }: SwipedTopOptions) {
  const innerStacks = new Set<Stack>()
  provide(OUTER_STACK, innerStacks)
  let swiped: MovingPage | null = null
  /** Its way out of sight, once it has been let go. */
  let leaving: Promise<void> | null = null
  let closeTimer: ReturnType<typeof setTimeout> | undefined

  const frame = (mark: string) => root.value?.querySelector<HTMLElement>(`:scope > .${mark}`) ?? null

  function reset(): void {
    clearTimeout(closeTimer)
    swiped?.reset()
    swiped = null
    leaving = null
  }

  async function comeBack(page: MovingPage): Promise<void> {
    leaving = null
    await page.glide('back')
    if (page === swiped) onReturn()
  }

  function hold(): HeldPage | null {
    const top = frame('is-active')
    const inner = [...innerStacks].find((stack) => stack.pageCount() > 1 && top?.contains(stack.root()))
    if (inner) return inner.hold()
    if (!top || !shade.value || leaving || pageCount() < 2 || prefersReducedMotion()) return null
    reset()
    onHold()
    const page = createMovingPage({ page: top, findBelow: () => frame('is-under'), shade: shade.value })
    swiped = page
    let isInHand = true
    const isHeld = (): boolean => isInHand && !leaving && page === swiped
    return {
      isHeld,
      follow: page.follow,
      release(leaves) {
        if (!isHeld()) return
        isInHand = false
        if (!leaves) return void comeBack(page)
        leaving = page.glide('away')
        closeTimer = setTimeout(() => void comeBack(page), CLOSE_LIMIT_MS)
      },
    }
  }

  /** The page is closed for good: it leaves from where it is. False when no swipe has moved it. */
  function close(onGone: () => void): boolean {
    const page = swiped
    if (!page) return false
    clearTimeout(closeTimer)
    leaving ??= page.glide('away')
    void leaving.then(() => page === swiped && onGone())
    return true
  }

  const stack: Stack = { root: () => root.value, pageCount, hold }
  const outerStack = inject(OUTER_STACK, null)
  outerStack?.add(stack)
  onBeforeUnmount(() => {
    outerStack?.delete(stack)
    reset()
  })

  return { hold, close, reset, isSwiped: () => swiped !== null }
}
