/*
 * Picks the grouping class of one bubble by comparing its row with the rows directly before and
 * after it.
 */
import type { XDmMessage } from '../data/x-records'

export type BubblePlace = 'is-single' | 'is-top' | 'is-middle' | 'is-bottom'

type Row = Pick<XDmMessage, 'senderBloggerId' | 'messageKind'>

const belongs = (a: Row | undefined, b: Row | undefined): boolean =>
  !!a && !!b && a.senderBloggerId === b.senderBloggerId && a.messageKind === b.messageKind

/** Where a bubble stands among those of the same sender. */
export function bubblePlace(messages: readonly Row[], index: number): BubblePlace {
  // At index 0 this reads messages[-1], which is undefined; belongs answers false for it, so the
  // ends need no check.
  const before = belongs(messages[index - 1], messages[index])
  const after = belongs(messages[index], messages[index + 1])
  if (before && after) return 'is-middle'
  return before ? 'is-bottom' : after ? 'is-top' : 'is-single'
}
