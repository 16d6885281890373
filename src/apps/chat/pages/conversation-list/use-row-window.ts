import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'

/** Rows beyond the screen that are there before a finger brings them in. */
const MARGIN = 6
/** Few at a time, so that no frame has much to render. */
const STEP = 2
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
      onCleanup(() => {
        element.removeEventListener('scroll', measure)
        resizes.unobserve(element)
      })
    },
    { flush: 'post', immediate: true },
  )

  const within = (index: number) => Math.min(count(), Math.max(0, index))
  return {
    renderedFrom: computed(() => within(Math.floor(first.value / STEP) * STEP - MARGIN)),
    renderedTo: computed(() => within(Math.ceil(end.value / STEP) * STEP + MARGIN)),
    visibleFrom: computed(() => within(first.value)),
    visibleTo: computed(() => within(end.value)),
  }
}
