/*
 * Places a comment under its host in two stages. The first looks for a page that takes it whole,
 * turning the sheet if need be; when the comment is too tall for any page, or splitting is worth
 * it, the second cuts body and translation side by side. Both stages push through one writer,
 * which numbers the pieces and tracks their offsets in the body.
 */
import type { CollectItem } from '../data/collect-records'
import { trimCollectText } from '../data/collect-translations'
import type { AlbumSheets } from './album-sheets'
import { breakAlbumText, breakAtWord, countAlbumLines } from './break-album-text'

const HEAD = 16
const FRAME_ABOVE = 6
const FRAME_BELOW = 5
/** A comment goes over two pages only when both get this much of it. */
const MIN_LINES_HERE = 4
/**
 * With 60 units free and lines of 7.87, 60 - 27 leaves 4 lines here. A body of 6 lines is then
 * split 4 and 2, while one of 5 moves whole, as a single line would be left over.
 */
const MIN_LINES_LEFT = 2

interface Piece {
  text: string
  zhText: string
  /**
   * The larger line count of body and translation, so either can be shown without changing the
   * page.
   */
  reservedTextLines: number
}

/** Below its entry: whole where that is possible, else over several pages. */
export function placeComment(sheets: AlbumSheets, comment: CollectItem): void {
  if (!comment.bodyText) return
  const zh = trimCollectText(comment.zhTranslation)
  const { lineUnits } = sheets
  const push = pieceWriter(sheets, comment)

  for (;;) {
    // Asked for again after a turn, as the width comes from the sheets and not from the comment.
    const width = sheets.commentLineWidth
    const bodyLines = countAlbumLines(comment.bodyText, width)
    const zhLines = zh ? countAlbumLines(zh, width) : 0
    const reservedTextLines = Math.max(bodyLines, zhLines)
    const units = HEAD + FRAME_ABOVE + reservedTextLines * lineUnits + FRAME_BELOW
    if (units > sheets.capacity) break
    if (sheets.fits(units)) return push({ text: comment.bodyText, zhText: zh, reservedTextLines })
    const linesHere = Math.floor((sheets.free - HEAD - FRAME_ABOVE - FRAME_BELOW) / lineUnits)
    const isWorthSplitting = linesHere >= MIN_LINES_HERE && bodyLines - linesHere >= MIN_LINES_LEFT
    // A translation longer than the body would pile up in the last piece, so such a comment is
    // moved whole while a page can hold it.
    if (isWorthSplitting && zhLines <= bodyLines) break
    sheets.turn()
  }

  let rest = comment.bodyText
  let zhRest = zh
  for (let head = HEAD; rest; head = 0) {
    const frame = head + FRAME_ABOVE + FRAME_BELOW
    sheets.makeRoom(frame + countAlbumLines(rest, sheets.commentLineWidth, 2) * lineUnits)
    const width = sheets.commentLineWidth
    // At least one line is taken even on a page that is too full, so the loop always gets further.
    const limit = Math.max(1, Math.floor(Math.max(lineUnits, sheets.free - frame) / lineUnits))
    const slice = breakAtWord(breakAlbumText(rest, limit, width))
    // Where the words end, all that is left of their translation has to stand.
    const zhLimit = slice.rest ? limit : Infinity
    const zhSlice = zhRest ? breakAlbumText(zhRest, zhLimit, width) : { text: '', rest: '', lines: 0 }
    push({
      text: slice.text,
      zhText: zhSlice.text,
      reservedTextLines: Math.max(slice.lines, zhSlice.lines),
    })
    rest = slice.rest
    zhRest = zhSlice.rest
    if (rest) sheets.turn()
  }
}

function pieceWriter(sheets: AlbumSheets, comment: CollectItem) {
  let partIndex = 0
  let sourceStart = 0
  return ({ text, zhText, reservedTextLines }: Piece): void => {
    const isFirst = partIndex === 0
    // Counts code points, not UTF-16 units: an emoji moves the offset by one.
    const sourceEnd = sourceStart + [...text].length
    const { id, occurredAt, relatedCharacterName, sourceAppId, appearance, zhTranslation } = comment
    sheets.push({
      key: `${id}:text:${partIndex}`,
      kind: 'text',
      itemId: id,
      partIndex,
      continued: !isFirst,
      showHeader: isFirst,
      title: null,
      occurredAt,
      relatedCharacterName,
      sourceAppId,
      sourceKind: 'comment',
      appearance,
      zhTranslation,
      units: (isFirst ? HEAD : 0) + FRAME_ABOVE + reservedTextLines * sheets.lineUnits + FRAME_BELOW,
      text,
      zhText,
      reservedTextLines,
      sourceStart,
      sourceEnd,
      parentCommentItemId: comment.parentCommentItemId,
      parentCommentAuthorName: comment.parentCommentAuthorName,
    })
    partIndex++
    sourceStart = sourceEnd
  }
}
