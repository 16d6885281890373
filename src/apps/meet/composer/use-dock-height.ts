/*
 * Measures the dock and its text field, reports the dock's height and works out whether the text
 * needs more than one line. It measures on mounting and whenever the observer sees the dock change
 * size; callers can also measure at once or after the next render.
 */
import { computed, nextTick, onBeforeUnmount, onMounted, ref, type Ref } from 'vue'
import { logComposerEvent } from '../data/meet-log'

const ONE_LINE_PX = 37

/** Tells how high the dock stands, and whether the text has outgrown one line. */
export function useDockHeight(
  dock: Readonly<Ref<HTMLElement | null>>,
  field: Readonly<Ref<HTMLTextAreaElement | null>>,
  text: () => string,
  report: (height: number) => void,
) {
  const scrollHeight = ref(0)
  const baseline = ref(0)
  let logged = 0

  const isMultiline = computed(() => {
    // One pixel of slack over the empty field's height. Until the field has been measured empty,
    // the fixed height stands in.
    const limit = baseline.value ? baseline.value + 1 : ONE_LINE_PX
    return text().includes('\n') || scrollHeight.value > limit
  })

  function measure(): void {
    scrollHeight.value = field.value?.scrollHeight ?? 0
    if (!text()) baseline.value = scrollHeight.value
    const height = Math.max(0, Math.round(dock.value?.getBoundingClientRect().height ?? 0))
    // Zero means that the dock is absent or not laid out, which is no height to report.
    if (!height) return
    report(height)
    // Reports go out at each measuring, log entries only when the height changes.
    if (height === logged) return
    logged = height
    logComposerEvent('layout:height', {
      dockH: height,
      inputH: field.value?.clientHeight,
      scrollH: scrollHeight.value,
      baseline: baseline.value,
      len: text().length,
      multiline: isMultiline.value,
    })
  }

  let observer: ResizeObserver | undefined
  onMounted(() => {
    measure()
    if (typeof ResizeObserver === 'undefined' || !dock.value) return
    observer = new ResizeObserver(measure)
    observer.observe(dock.value)
  })
  onBeforeUnmount(() => observer?.disconnect())

  return { isMultiline, measure, measureSoon: () => void nextTick(measure) }
}
