import { computed, shallowRef, type Ref } from 'vue'
import type { ChatBubbleBlock } from '../../data/rules/bubble-blocks'
import { blockAt, blockWindow } from './block-window'
import type { ReadingPlace } from './use-reading-place'

/** Rendered beyond the edges of the screen. */
const MARGIN_PX = 1400
/** With less than this left, the next part is rendered. */
const RESERVE_PX = 500
const USUAL_HEIGHT_PX = 76

/** Renders the blocks of a long chat that are near the reader; the others are only room. */
export function useBlockWindow(
  listRef: Readonly<Ref<HTMLElement | null>>,
  columnRef: Readonly<Ref<HTMLElement | null>>,
  blocks: Readonly<Ref<readonly ChatBubbleBlock[]>>,
  isAtEnd: Readonly<Ref<boolean>>,
  place: ReadingPlace,
) {
  const measured = new Map<string, number>()
  /** Where the reader is headed, while nothing is rendered there. Each new one draws the part anew. */
  const target = shallowRef({ index: 0 })

  const heights = () => blocks.value.map(({ id }) => measured.get(id) ?? USUAL_HEIGHT_PX)
  const viewHeight = () => listRef.value?.clientHeight || window.innerHeight

  function firstOnScreen(): number | null {
    const { index } = target.value
    if (isAtEnd.value) return null
    const seen = new Set(place.ids())
    const now = blocks.value.findIndex(({ messages }) => messages.some(({ id }) => seen.has(id)))
    return now < 0 ? Math.min(index, blocks.value.length - 1) : now
  }

  const range = computed(() => blockWindow(heights(), firstOnScreen(), viewHeight(), MARGIN_PX))

  function measure(): void {
    for (const block of columnRef.value?.querySelectorAll<HTMLElement>('[data-block-id]') ?? []) {
      const { height } = block.getBoundingClientRect()
      if (height) measured.set(block.dataset.blockId!, height)
    }
  }

  return {
    /** The blocks to render, with the room before and after them. */
    shown: computed(() => {
      const { from, to, above, below } = range.value
      return { blocks: blocks.value.slice(from, to), above, below }
    }),
    measure,
    /** To be called whenever the reader has moved. */
    follow(): void {
      const list = listRef.value
      const first = columnRef.value?.querySelector('[data-block-id]')
      if (isAtEnd.value || !list?.clientHeight || !first) return
      measure()
      const { from, to, above, below } = range.value
      const view = list.getBoundingClientRect()
      const start = first.getBoundingClientRect().top
      const rendered = heights()
        .slice(from, to)
        .reduce((total, height) => total + height, 0)
      const isShortAbove = from > 0 && view.top - start < RESERVE_PX
      const isShortBelow = below > 0 && start + rendered - view.bottom < RESERVE_PX
      if (isShortAbove || isShortBelow) {
        target.value = { index: blockAt(heights(), above + view.top - start) }
      }
    },
    /** False when no block holds the message. */
    showMessage(messageId: string): boolean {
      const index = blocks.value.findIndex(({ messages }) => messages.some(({ id }) => id === messageId))
      if (index < 0) return false
      place.forget()
      target.value = { index }
      return true
    },
    forget: () => measured.clear(),
  }
}

export type BlockWindowView = ReturnType<typeof useBlockWindow>
