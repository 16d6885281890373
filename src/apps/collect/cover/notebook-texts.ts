/**
 * Builds the item count text and a default name for a notebook, and brings a cover item's rotation
 * into a single turn.
 */
const MONTHS = '一月 二月 三月 四月 五月 六月 七月 八月 九月 十月 十一月 十二月'.split(' ')
const SEASONS = ['冬日', '春日', '夏日', '秋日']

export function notebookCountText(count: number): string {
  return `${Number.isFinite(count) ? Math.max(0, Math.round(count)) : 0} 条收藏`
}

/** A name for a new notebook that no other has. */
export function defaultNotebookName(existing: readonly string[], now = new Date()): string {
  const taken = new Set(existing.map((name) => name.trim()))
  const month = MONTHS[now.getMonth()]
  // The shift by one groups December with January and February: month 11 gives 0, and March, month
  // 2, gives 1.
  const season = SEASONS[Math.floor(((now.getMonth() + 1) % 12) / 3)]
  const ideas = [
    `${month}手帐`,
    `${month}碎片`,
    `${season}小记`,
    `${month}心情收藏`,
    `${month}${now.getDate()}日`,
  ]
  const free = ideas.find((name) => !taken.has(name))
  if (free) return free
  let count = 2
  while (taken.has(`${month}手帐 ${count}`)) count++
  return `${month}手帐 ${count}`
}

/** Whole degrees, -180 to 179. */
export function normalizeCoverRotation(degrees: number): number {
  if (!Number.isFinite(degrees)) return 0
  // The remainder keeps its sign in JavaScript, hence the added 360: -181 becomes -1, then 359,
  // then 179.
  return ((((Math.round(degrees) + 180) % 360) + 360) % 360) - 180
}
