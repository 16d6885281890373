/*
 * Measures a hidden probe text and the page box, and turns them into the metrics that pagination
 * works with. A full measurement waits for fonts and layout, repeats until two readings agree,
 * puts the shown page back in place and then reports ready. Later resizes take a short way without
 * the waiting. A generation number lets a newer measurement, or unmounting, stop one that is still
 * running.
 */
import { nextTick, onBeforeUnmount, onMounted, ref, shallowRef, watch, type Ref } from 'vue'
import { DEFAULT_ALBUM_PAGE_METRICS, measureAlbumPageMetrics } from './album-metrics'

type ElementRef = Readonly<Ref<HTMLElement | null>>

const ATTEMPTS = 10

const nextFrame = (): Promise<unknown> => new Promise(requestAnimationFrame)

/** Finds out how much a page holds, on this screen and in this font. */
export function useAlbumMeasure({
  viewer,
  box,
  probe,
  isFrozen,
  holdPage,
}: {
  viewer: ElementRef
  /** As large as what a page holds. */
  box: ElementRef
  /** Text like that of the entries. */
  probe: ElementRef
  isFrozen: () => boolean
  /** Brings the page that is shown back to where it belongs. */
  holdPage: () => void
}) {
  const metrics = shallowRef(DEFAULT_ALBUM_PAGE_METRICS)
  const isReady = ref(false)
  // Holds the viewer at its height while frozen; null lets it size itself again.
  const pinnedHeight = ref<number | null>(null)
  let isMounted = false
  let generation = 0
  let observer: ResizeObserver | undefined

  /** What was measured, as one text; empty without a layout. */
  function apply(): string {
    const { clientWidth: width = 0, clientHeight: height = 0 } = box.value ?? {}
    if (!width || !height || !probe.value) return ''
    const { fontSize, lineHeight } = getComputedStyle(probe.value)
    const found = measureAlbumPageMetrics({
      width,
      height,
      fontSize: parseFloat(fontSize),
      lineHeight: parseFloat(lineHeight),
    })
    const { capacity, textLineWidth, textLineUnits } = found
    const known = metrics.value
    const isSame =
      capacity === known.capacity &&
      textLineWidth === known.textLineWidth &&
      textLineUnits === known.textLineUnits
    // Equal values keep the old object, so nothing that depends on the metrics is worked out again
    // for nothing.
    if (!isSame) metrics.value = found
    return [width, height, fontSize, lineHeight, capacity, textLineWidth, textLineUnits].join(':')
  }

  async function measure(): Promise<void> {
    const own = ++generation
    isReady.value = false
    await document.fonts?.ready.catch(() => undefined)
    await nextTick()
    let last = ''
    for (let attempt = 0; attempt < ATTEMPTS && own === generation; attempt++) {
      if (attempt) await nextFrame()
      if (own !== generation) return
      const found = apply()
      // An empty reading never counts as settled, even twice in a row. After the last attempt the
      // latest metrics are used as they are.
      if (found && found === last) break
      last = found
    }
    await nextTick()
    await nextTick()
    // Checked again after the waits, or an outdated run could move the page or report ready for
    // the wrong notebook.
    if (own !== generation) return
    holdPage()
    await nextFrame()
    if (own === generation) isReady.value = true
  }

  function onResize(): void {
    if (isFrozen()) return
    holdPage()
    // Until it is ready, the running measurement reads the size itself.
    if (isReady.value) apply()
  }

  watch(isFrozen, (frozen) => {
    pinnedHeight.value = frozen ? (viewer.value?.offsetHeight ?? null) : null
  })
  onMounted(() => {
    isMounted = true
    observer = new ResizeObserver(onResize)
    if (viewer.value) observer.observe(viewer.value)
    void measure()
  })
  onBeforeUnmount(() => {
    isMounted = false
    // Makes a measurement that is still waiting give up at its next check.
    generation++
    observer?.disconnect()
  })

  return {
    metrics,
    isReady,
    pinnedHeight,
    /** For another notebook. */
    restart(): void {
      isReady.value = false
      // Before mounting there is nothing to measure; the mounted hook starts the first run.
      if (isMounted) void measure()
    },
  }
}
