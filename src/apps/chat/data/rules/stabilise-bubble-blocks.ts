import type { ChatBubbleBlock } from './bubble-blocks'

/** These ids name what the block is and never change. */
const keepsItsId = ({ id }: ChatBubbleBlock) => /^(vct|sys|tmp):/.test(id)

/**
 * Gives each run the id under which it was first shown, so that it keeps its element when older messages
 * join it or its first one goes. No two runs take the same earlier id.
 */
export function stabiliseBubbleBlockIds(
  previous: readonly ChatBubbleBlock[],
  next: readonly ChatBubbleBlock[],
): ChatBubbleBlock[] {
  const shownIn = new Map<string, string>()
  for (const block of previous) {
    if (!keepsItsId(block)) for (const { id } of block.messages) shownIn.set(id, block.id)
  }
  const claimed = new Set<string>()
  return next.map((block) => {
    if (keepsItsId(block)) return block
    const earlier = block.messages.map(({ id }) => shownIn.get(id))
    // A run may have lost its own id to another; then one of its messages names it.
    const own = [block.id, ...block.messages.map(({ id }) => `blk:${id}`)]
    const id = [...earlier, ...own].find((each) => each !== undefined && !claimed.has(each)) ?? block.id
    claimed.add(id)
    return id === block.id ? block : { ...block, id }
  })
}
