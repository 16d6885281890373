/*
 * Cuts a long receipt into pages that can each be read as a receipt. The text is first sorted into
 * shop, meta, dish and tail lines with their offsets; a page is then filled with as many dishes as
 * its capacity allows. The caller begins at dish 0 and passes nextDishOffset on until done is
 * true. Meta lines go on the first page only, the tail on the last, and the shop line is repeated
 * on each.
 */
import { parseTarvoReceipt, type TarvoReceipt } from './parse-receipt'
import { DISH, META_KEYS, RECEIPT_HEADER, SHOP, TAIL_KEYS } from './receipt-text'

export interface TarvoReceiptLines {
  shopLine: string | null
  metaLines: string[]
  /** With their place in the whole text; the end is exclusive. */
  dishLines: { text: string; start: number; end: number }[]
  tailLines: string[]
  tailStart: number | null
}

/** A part of a long receipt, which is a receipt itself. */
export interface TarvoReceiptPage {
  text: string
  units: number
  /** What of the whole text the page covers. */
  sourceStart: number
  sourceEnd: number
  /** The first dish that no page holds yet. */
  nextDishOffset: number
  done: boolean
}

/** On how many lines a dish's name stands; one, unless the paper is measured. */
export type CountDishLines = (title: string) => number

const onOneLine: CountDishLines = () => 1

/** The height of a receipt with so many lines, in the album's units. */
export function tarvoReceiptUnits(metaCount: number, dishLines: number, hasTail: boolean): number {
  // Four meta lines, three dish lines and a tail make 1 + 3 + 4 + 2 = 10 lines in 3 sections, so
  // 14 + 60 + 12 = 86 units. The tail counts as two lines, however many it has.
  const lines = 1 + dishLines + metaCount + (hasTail ? 2 : 0)
  const sections = 2 + (metaCount ? 1 : 0)
  return 14 + 6 * lines + 4 * sections
}

export function splitTarvoReceiptLines(text: string): TarvoReceiptLines | null {
  // The header must be a whole line; a text that merely begins with the same characters is turned
  // away.
  if (text !== RECEIPT_HEADER && !text.startsWith(`${RECEIPT_HEADER}\n`)) return null
  const groups: TarvoReceiptLines = {
    shopLine: null,
    metaLines: [],
    dishLines: [],
    tailLines: [],
    tailStart: null,
  }
  let start = 0
  for (const line of text.split('\n')) {
    const end = start + line.length
    const key = line.split('\t', 1)[0] ?? ''
    if (key === SHOP) groups.shopLine = line
    else if (key === DISH) groups.dishLines.push({ text: line, start, end })
    else if (META_KEYS.includes(key)) groups.metaLines.push(line)
    else if (TAIL_KEYS.includes(key)) {
      groups.tailLines.push(line)
      // Only the first tail line sets the start; later ones leave it as it is.
      groups.tailStart ??= start
    }
    // Steps over the line break: a line of 5 characters at 0 ends at 5, and the next one starts at
    // 6.
    start = end + 1
  }
  return groups
}

/** The page that begins with this dish, as full as it can be. */
export function sliceTarvoReceiptPage(
  text: string,
  dishOffset: number,
  capacity: number,
  countLines = onOneLine,
): TarvoReceiptPage | null {
  const groups = splitTarvoReceiptLines(text)
  if (!groups || !parseTarvoReceipt(text)) return null
  const { shopLine, dishLines, tailLines, tailStart } = groups
  const isFirst = dishOffset <= 0
  const metaLines = isFirst ? groups.metaLines : []
  const start = Math.max(0, dishOffset)
  const left = dishLines.slice(start)
  const lastDishEnd = dishLines.at(-1)?.end ?? 0
  const linesOf = (dishes: typeof left) =>
    dishes.reduce((sum, dish) => sum + countLines(titleOf(dish.text)), 0)
  const measured = (pageText: string, place: Omit<TarvoReceiptPage, 'text' | 'units'>) => {
    // The finished page is parsed again, so its units count what a reader of the page will find. A
    // page that says nothing gives null.
    const receipt = parseTarvoReceipt(pageText)
    return receipt && { text: pageText, units: unitsOf(receipt, countLines), ...place }
  }

  const page = (lines: string[], place: Omit<TarvoReceiptPage, 'text' | 'units'>) => {
    const pageText = [RECEIPT_HEADER, ...(shopLine ? [shopLine] : []), ...lines].join('\n')
    return measured(pageText, place)
  }

  // Reached when earlier pages took all the dishes but had no room for the tail, or when the
  // receipt has none.
  if (!left.length) {
    const place = { sourceStart: tailStart ?? 0, sourceEnd: text.length, nextDishOffset: start, done: true }
    return page(tailLines, place)
  }
  // The last page has to hold the tail as well, so the remaining dishes are measured together with
  // it.
  if (tarvoReceiptUnits(metaLines.length, linesOf(left), true) <= capacity) {
    const place = { nextDishOffset: dishLines.length, done: true }
    // If everything fits on the first page, the text is passed on unchanged, with lines of unknown
    // keys still in it.
    if (isFirst) return measured(text, { ...place, sourceStart: 0, sourceEnd: text.length })
    return page([...left.map((dish) => dish.text), ...tailLines], {
      ...place,
      sourceStart: left[0]?.start ?? 0,
      sourceEnd: Math.max(lastDishEnd, text.length),
    })
  }
  let count = left.length
  // With a capacity of 75, four meta lines and five one-line dishes, the count falls from 5 (86
  // units) over 4 (80) to 3 (74). It stops at 1 even if that dish is too tall, so that a page
  // always moves the offset on.
  while (count > 1 && tarvoReceiptUnits(metaLines.length, linesOf(left.slice(0, count)), false) > capacity) {
    count--
  }
  const chosen = left.slice(0, count)
  // This page is not the last even when it takes all the remaining dishes, because the tail still
  // needs a page of its own.
  return page([...metaLines, ...chosen.map((dish) => dish.text)], {
    sourceStart: isFirst ? 0 : (chosen[0]?.start ?? 0),
    sourceEnd: chosen.at(-1)?.end ?? 0,
    nextDishOffset: start + count,
    done: false,
  })
}

/** What the page that begins with this dish needs at least. */
export function tarvoReceiptMinPageUnits(text: string, dishOffset: number, countLines = onOneLine): number {
  const groups = splitTarvoReceiptLines(text)
  if (!groups) return 0
  const dish = groups.dishLines[Math.max(0, dishOffset)]
  // Past the last dish only the tail is left, which needs 14 + 18 + 8 = 40 units.
  if (!dish) return tarvoReceiptUnits(0, 0, true)
  const metaCount = dishOffset <= 0 ? groups.metaLines.length : 0
  return tarvoReceiptUnits(metaCount, countLines(titleOf(dish.text)), false)
}

const titleOf = (dishLine: string): string => dishLine.split('\t', 2)[1] ?? ''

/**
 * Counts the parsed facts and not the lines, so a blank or unreadable line adds no height. The
 * tail counts only if the paid amount could be read.
 */
function unitsOf(receipt: TarvoReceipt, countLines: CountDishLines): number {
  const { orderNo, orderedOn, buyerName, recipientName, dishes, paidCents } = receipt
  const meta = [orderNo, orderedOn, buyerName, recipientName].filter(Boolean)
  const dishLines = dishes.reduce((sum, { title }) => sum + countLines(title), 0)
  return tarvoReceiptUnits(meta.length, dishLines, paidCents !== null)
}
