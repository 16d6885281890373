import { computed, nextTick, onScopeDispose, ref, watch, type Ref } from 'vue'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'

/** So near to a page it counts as being there. */
const SNAP_PX = 2

/** Full pages side by side; the first is the bottle, the others are people to wish for. */
export function useWishPager(element: Readonly<Ref<HTMLElement | null>>, lastPage: () => number) {
  const page = ref(0)
  const visible = ref({ from: 0, to: 0 })
  /** Where the pager itself is going. */
  const target = ref<number | null>(null)
  let frame = 0

  const clamp = (value: number) => Math.min(Math.max(value, 0), lastPage())
  const closeKeyboard = () => (document.activeElement as HTMLElement | null)?.blur()

  function measure(): void {
    const pager = element.value
    if (!pager?.clientWidth) return
    const exact = pager.scrollLeft / pager.clientWidth
    const nearest = Math.round(exact)
    const at = Math.abs(exact - nearest) * pager.clientWidth <= SNAP_PX ? nearest : exact
    visible.value = { from: clamp(Math.floor(at)), to: clamp(Math.ceil(at)) }
    if (target.value !== null) {
      if (at !== target.value) return
      page.value = target.value
      target.value = null
    } else if (clamp(nearest) !== page.value) {
      page.value = clamp(nearest)
      closeKeyboard()
    }
  }

  function onScroll(): void {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(measure)
  }
  onScopeDispose(() => cancelAnimationFrame(frame))

  function goTo(wanted: number, isSmooth = !prefersReducedMotion()): void {
    const next = clamp(wanted)
    if (next !== page.value) closeKeyboard()
    if (!isSmooth) page.value = next
    target.value = isSmooth && next !== page.value ? next : null
    const left = next * (element.value?.clientWidth ?? 0)
    element.value?.scrollTo({ left, behavior: isSmooth ? 'smooth' : 'instant' })
  }

  // The pager is drawn anew whenever the user comes back to it.
  watch(element, async (pager) => {
    if (!pager) return
    await nextTick()
    goTo(page.value, false)
    measure()
  })

  return {
    page,
    onScroll,
    goTo,
    /** The user takes over. */
    onPointerdown(): void {
      if (target.value === null) return
      target.value = null
      measure()
    },
    isNear: computed(() => {
      const { from, to } = visible.value
      const centres = [page.value, target.value ?? page.value]
      return (at: number) =>
        (at >= from - 1 && at <= to + 1) || centres.some((centre) => Math.abs(at - centre) <= 1)
    }),
  }
}
