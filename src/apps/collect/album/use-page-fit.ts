import { onBeforeUnmount, onMounted, ref, type Ref } from 'vue'

const LEAST = 0.6

/** Heights are estimated when pages are cut: one that holds more than fits is drawn a little smaller. */
export function usePageFit(
  box: Readonly<Ref<HTMLElement | null>>,
  entries: Readonly<Ref<HTMLElement | null>>,
) {
  const scale = ref(1)
  /** In px, below the last entry. */
  const room = ref(0)
  let observer: ResizeObserver | undefined

  function measure(): void {
    const has = box.value?.clientHeight ?? 0
    const needs = entries.value?.offsetHeight ?? 0
    if (!has || !needs) return
    scale.value = Math.max(LEAST, Math.min(1, has / needs))
    room.value = Math.max(0, has - needs)
  }
  onMounted(() => {
    observer = new ResizeObserver(measure)
    for (const element of [box.value, entries.value]) if (element) observer.observe(element)
  })
  onBeforeUnmount(() => observer?.disconnect())

  return { scale, room }
}
