/**
 * Limits how many picked files go on: the limit becomes a whole number from 1 to 14, then a longer
 * list is cut or refused with a message naming that number.
 */
export const MAX_PICKED_IMAGES = 14

export type PickCount<Item> = { ok: true; files: Item[] } | { ok: false; error: string }

export function checkPickCount<Item>(
  files: readonly Item[],
  limit: number | undefined,
  truncateToLimit = false,
): PickCount<Item> {
  const allowed = wholeLimit(limit, 1)
  if (files.length <= allowed || truncateToLimit) return { ok: true, files: files.slice(0, allowed) }
  return { ok: false, error: `image_pick_too_many: 本次最多还能选择 ${allowed} 张图片` }
}

/** Between one and the most that any pick allows. */
export function wholeLimit(limit: number | undefined, otherwise: number): number {
  // Zero and NaN fall to `otherwise`; 3.9 gives 3, -2 gives 1, 20 gives 14.
  return Math.min(MAX_PICKED_IMAGES, Math.max(1, Math.trunc(Number(limit)) || otherwise))
}
