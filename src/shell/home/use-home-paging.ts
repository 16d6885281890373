import { nextTick, onBeforeUnmount, onMounted, ref, watch, type Ref } from 'vue'
import { glide } from '@/platform/display/reduced-motion'

const SAVE_DELAY_MS = 140

export interface HomePagingOptions {
  pageCount: () => number
  /** The screen that was open when the user left. */
  savedIndex: () => number | undefined
  save: (index: number) => void
}

/**
 * The home screen's pages, which lie side by side in a scroller that snaps to each. A page with more
 * apps than the phone has room for is marked `data-tall`, as it must scroll by itself.
 */
export function useHomePaging(scroller: Readonly<Ref<HTMLElement | null>>, options: HomePagingOptions) {
  const pageIndex = ref(0)
  /** The screen to which a tap on its dot leads, while the scroller is on its way there. */
  let target: number | null = null
  let isRestored = false
  let saveTimer: ReturnType<typeof setTimeout> | undefined

  const hasPages = () => options.pageCount() > 1
  const clamp = (index: number) => Math.min(Math.max(index, 0), options.pageCount() - 1)

  function measure(): void {
    const { scrollLeft = 0, clientWidth = 0 } = scroller.value ?? {}
    if (target === null) pageIndex.value = clamp(Math.round(scrollLeft / (clientWidth || 1)))
  }

  function save(): void {
    clearTimeout(saveTimer)
    if (pageIndex.value !== (options.savedIndex() ?? 0)) options.save(pageIndex.value)
  }

  /** So that the way back leads to the screen from which an app was opened. */
  function keepPage(): void {
    target = null
    measure()
    save()
  }

  /** A finger or a wheel decides anew where the scroller goes. */
  function onPress(): void {
    target = null
  }

  function onScroll(): void {
    if (!hasPages()) return
    measure()
    clearTimeout(saveTimer)
    saveTimer = setTimeout(onScrollEnd, SAVE_DELAY_MS)
  }

  function onScrollEnd(): void {
    if (!hasPages()) return
    // Whatever stopped the scroller on its way was no finger.
    if (target !== null) scrollTo(target, 'instant')
    keepPage()
  }

  function scrollTo(index: number, behavior: ScrollBehavior): void {
    scroller.value?.scrollTo({ left: index * scroller.value.clientWidth, behavior })
  }

  function goToPage(index: number): void {
    if (!hasPages()) return
    target = pageIndex.value = clamp(index)
    scrollTo(target, glide())
  }

  function restore(): void {
    if (isRestored || !scroller.value?.clientWidth) return
    isRestored = true
    pageIndex.value = clamp(options.savedIndex() ?? 0)
  }

  async function realign(): Promise<void> {
    await nextTick()
    const element = scroller.value
    if (!element) return
    restore()
    if (!hasPages()) pageIndex.value = 0
    scrollTo(pageIndex.value, 'instant')
    target = null
    if (hasPages()) measure()
    for (const page of element.children) {
      page.toggleAttribute('data-tall', page.scrollHeight > page.clientHeight + 1)
    }
  }

  onMounted(() => {
    restore()
    void realign()
    window.addEventListener('resize', realign)
  })
  watch(options.pageCount, realign)
  onBeforeUnmount(() => {
    window.removeEventListener('resize', realign)
    clearTimeout(saveTimer)
  })

  return { pageIndex, onPress, onScroll, onScrollEnd, goToPage, keepPage }
}
