import { computed, shallowRef, type Ref } from 'vue'
import type { ChatBubbleBlock } from '../../data/rules/bubble-blocks'
import { blockAt, blockWindow } from './block-window'

/** Rendered beyond the edges of the screen. */
const MARGIN_PX = 1400
/** With less than this left, the next part is rendered. */
const RESERVE_PX = 500
const USUAL_HEIGHT_PX = 76

/** Renders the blocks of a long chat that are near the screen; the others are only room. */
export function useBlockWindow(
  listRef: Readonly<Ref<HTMLElement | null>>,
  columnRef: Readonly<Ref<HTMLElement | null>>,
  blocks: Readonly<Ref<readonly ChatBubbleBlock[]>>,
) {
  const measured = new Map<string, number>()
  /** The block at the upper edge of the screen; none while the end of the chat is shown. */
  const place = shallowRef<{ id: string; index: number } | null>(null)

  const heights = () => blocks.value.map(({ id }) => measured.get(id) ?? USUAL_HEIGHT_PX)
  const viewHeight = () => listRef.value?.clientHeight || window.innerHeight

  function indexOfPlace(): number | null {
    if (!place.value) return null
    const { id, index } = place.value
    const now = blocks.value.findIndex((block) => block.id === id)
    return now < 0 ? Math.min(index, blocks.value.length - 1) : now
  }

  const shown = computed(() => blockWindow(heights(), indexOfPlace(), viewHeight(), MARGIN_PX))

  function measure(): void {
    for (const block of columnRef.value?.querySelectorAll<HTMLElement>('[data-block-id]') ?? []) {
      measured.set(block.dataset.blockId!, block.getBoundingClientRect().height)
    }
  }

  function showFrom(index: number): void {
    const block = blocks.value[index]
    if (block) place.value = { id: block.id, index }
  }

  /** To be called whenever the list has been scrolled. */
  function follow(): void {
    const list = listRef.value
    const { from, to, above, below } = shown.value
    if (!list || (from === 0 && to === blocks.value.length)) return
    const first = columnRef.value?.querySelector('[data-block-id]')
    if (!first) return
    measure()
    const view = list.getBoundingClientRect()
    const start = first.getBoundingClientRect().top
    const rendered = heights()
      .slice(from, to)
      .reduce((total, height) => total + height, 0)
    const isShortAbove = from > 0 && view.top - start < RESERVE_PX
    const isShortBelow = below > 0 && start + rendered - view.bottom < RESERVE_PX
    if (isShortAbove || isShortBelow) showFrom(blockAt(heights(), above + view.top - start))
  }

  return {
    /** The blocks to render, with the room before and after them. */
    shown: computed(() => {
      const { from, to, above, below } = shown.value
      return { blocks: blocks.value.slice(from, to), above, below }
    }),
    measure,
    follow,
    showTail: () => void (place.value = null),
    /** False when no block holds the message. */
    showMessage(messageId: string): boolean {
      const index = blocks.value.findIndex(({ messages }) => messages.some(({ id }) => id === messageId))
      showFrom(index)
      return index >= 0
    },
    forget(): void {
      measured.clear()
      place.value = null
    },
  }
}

export type BlockWindowView = ReturnType<typeof useBlockWindow>
