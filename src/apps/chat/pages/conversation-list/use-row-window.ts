import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'

/** Rows are rendered in steps of this many, so that most scrolling renders nothing. */
const STEP = 6
const FIRST_ROWS = 12

/** Which rows of a long list of equal heights lie on the screen, and which of them are rendered. */
export function useRowWindow(
  scroller: Readonly<Ref<HTMLElement | null>>,
  list: Readonly<Ref<HTMLElement | null>>,
  count: () => number,
  rowHeight: number,
) {
  const first = ref(0)
  const end = ref(FIRST_ROWS)

  function measure(): void {
    if (!scroller.value?.clientHeight || !list.value) return
    const above = scroller.value.getBoundingClientRect().top - list.value.getBoundingClientRect().top
    first.value = Math.floor(above / rowHeight)
    end.value = Math.ceil((above + scroller.value.clientHeight) / rowHeight)
  }

  const resizes = new ResizeObserver(measure)
  onScopeDispose(() => resizes.disconnect())
  watch(
    [scroller, list],
    ([element], _former, onCleanup) => {
      if (!element) return
      element.addEventListener('scroll', measure, { passive: true })
      resizes.observe(element)
      measure()
      onCleanup(() => {
        element.removeEventListener('scroll', measure)
        resizes.unobserve(element)
      })
    },
    { flush: 'post', immediate: true },
  )

  const within = (index: number) => Math.min(count(), Math.max(0, index))
  return {
    renderedFrom: computed(() => within((Math.floor(first.value / STEP) - 1) * STEP)),
    renderedTo: computed(() => within((Math.ceil(end.value / STEP) + 1) * STEP)),
    visibleFrom: computed(() => within(first.value)),
    visibleTo: computed(() => within(end.value)),
  }
}
