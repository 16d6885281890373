/*
 * Places the content of a host entry, with one way each for wallets, voice memos, receipts and
 * plain words with media. They share a pattern: work out the height of a piece, make room for it
 * on the sheets, then push it through the entry's writer. The first push changes the writer's head
 * height, so heights are worked out right before the piece they belong to. Long content is cut to
 * what is free, and the sheet is turned while some is left.
 */
import type { CollectItem, CollectItemMedia, WalletSnapshot } from '../data/collect-records'
import { sliceTarvoReceiptPage, tarvoReceiptMinPageUnits } from '../data/receipt/receipt-pages'
import { isFriendCircleSource } from '../data/source-labels'
import { walletDetailRows } from '../data/wallet-views'
import type { AlbumSheets } from './album-sheets'
import { breakAlbumText, breakAtWord, countAlbumLines } from './break-album-text'
import { CONTINUED_HEAD, type EntryWriter } from './entry-writer'

const TOP_SPACE = 8
const BOTTOM_SPACE = 10
const IMAGE = 88
const POSTED_IMAGE = 42
const AUDIO = 30
const MEMO_AUDIO = 16
const MEMO_TEXT_LINES = 3
const WALLET_HEAD = 19
const WALLET_ROW = 3
const MIN_LINES = 2
const MAX_RECEIPT_SLICES = 40

/** The card, then its details, each of which may stand on the next page. */
export function placeWallet(sheets: AlbumSheets, writer: EntryWriter, snapshot: WalletSnapshot): void {
  const { lineUnits, lineWidth, capacity } = sheets
  const wallet = { kind: 'wallet', walletSnapshot: snapshot, title: null, zhTranslation: null } as const
  // Two text lines are reserved in the card. With meta units of 16 and lines of 7.87 it takes 16 +
  // 19 + 15.74 + 10 = 60.74.
  const headUnits = writer.metaUnits + WALLET_HEAD + 2 * lineUnits + BOTTOM_SPACE
  sheets.makeRoom(headUnits)
  writer.push({ ...wallet, units: headUnits, walletDetailRowKeys: [] })
  // Values get about half of the line: of 16 places, 8 are left for them, and never fewer than 4.
  const width = Math.max(4, Math.floor(lineWidth * 0.55))
  for (const { key, value, secondary } of walletDetailRows(snapshot)) {
    const lines = countAlbumLines([value, secondary].filter(Boolean).join('\n'), width)
    // Capped at a full page, so that no row asks for more than a page can give.
    const units = Math.min(capacity, lines * lineUnits + WALLET_ROW)
    sheets.makeRoom(units)
    writer.push({ ...wallet, units, walletDetailRowKeys: [key] })
  }
}

/** One block: what was said, then its words. */
export function placeVoiceMemo(
  sheets: AlbumSheets,
  writer: EntryWriter,
  { media, bodyText }: CollectItem,
): void {
  const { lineUnits, lineWidth } = sheets
  const recordings = media.filter(({ kind }) => kind === 'audio')
  const textLines = bodyText ? countAlbumLines(bodyText, lineWidth, MEMO_TEXT_LINES) : 0
  const pieces = [
    ...recordings.map((each) => ({ kind: each.kind, media: each, units: MEMO_AUDIO })),
    ...(bodyText ? [wholeText(bodyText, textLines * lineUnits)] : []),
    ...media
      .filter(({ kind }) => kind !== 'audio')
      .map((each) => ({ kind: each.kind, media: each, units: IMAGE })),
  ]
  const inner = pieces.reduce((sum, { units }) => sum + units, 0)
  // Asks for the height of the whole block before the first piece is pushed, which keeps recording
  // and words together.
  if (pieces.length) sheets.makeRoom(writer.metaUnits + inner + BOTTOM_SPACE)
  pieces.forEach((piece, index) => {
    if (piece.kind === 'image' && sheets.hasImage) sheets.turn()
    // The space above goes to the first piece and the space below to the last, so the pieces add
    // up to the room asked for. Two recordings and two lines under 16 meta units give 32 + 16 +
    // 25.74 = 73.74.
    const above = index ? 0 : writer.metaUnits
    const below = index === pieces.length - 1 ? BOTTOM_SPACE : 0
    writer.push({ ...piece, units: above + piece.units + below })
  })
}

const wholeText = (text: string, units: number) =>
  ({ kind: 'text', text, sourceStart: 0, sourceEnd: [...text].length, units }) as const

/** Whole lines on each page, every part a receipt of its own. */
export function placeReceipt(sheets: AlbumSheets, writer: EntryWriter, body: string): void {
  const countLines = (title: string) => countAlbumLines(title, sheets.dishNameWidth)
  let dishOffset = 0
  for (let count = 0; count < MAX_RECEIPT_SLICES; count++) {
    // The first part needs 18 units around it, later ones 10. The writer's head height is not
    // used, since these parts show no header.
    const extra = (writer.isFirst ? TOP_SPACE : 0) + BOTTOM_SPACE
    sheets.makeRoom(tarvoReceiptMinPageUnits(body, dishOffset, countLines) + extra)
    const slice = sliceTarvoReceiptPage(body, dishOffset, Math.max(1, sheets.free - extra), countLines)
    if (!slice) return
    const { text, sourceStart, sourceEnd, units, done, nextDishOffset } = slice
    writer.push({
      kind: 'text',
      text,
      sourceStart,
      sourceEnd,
      units: units + extra,
      showHeader: false,
      relatedCharacterName: null,
      zhTranslation: null,
    })
    // An offset that has not moved on would bring the same dishes again, so that ends the receipt
    // as well.
    if (done || nextDishOffset <= dishOffset) return
    dishOffset = nextDishOffset
    sheets.turn()
  }
}

export function placeWords(sheets: AlbumSheets, writer: EntryWriter, item: CollectItem): void {
  const { lineUnits, lineWidth } = sheets
  let rest = item.bodyText
  let sourceStart = 0
  // Has to come before the first text is measured, as it may change what is free; for anything but
  // a voice note it asks for 0.
  sheets.makeRoom(voiceNoteUnits(sheets, writer, item))
  while (rest) {
    // Read anew for each part: the meta and title height applies to the first, the shorter
    // continued head to the rest.
    const around = writer.headUnits + BOTTOM_SPACE
    sheets.makeRoom(around + countAlbumLines(rest, lineWidth, MIN_LINES) * lineUnits)
    // With 100 units free and 26 around the text, 74 / 7.87 gives 9 lines. The lower bound of one
    // line keeps the loop moving on a page that is too small.
    const limit = Math.max(1, Math.floor(Math.max(lineUnits, sheets.free - around) / lineUnits))
    const slice = breakAtWord(breakAlbumText(rest, limit, lineWidth))
    const sourceEnd = sourceStart + [...slice.text].length
    writer.push({
      kind: 'text',
      text: slice.text,
      sourceStart,
      sourceEnd,
      units: around + slice.lines * lineUnits,
    })
    rest = slice.rest
    sourceStart = sourceEnd
    if (rest) sheets.turn()
  }
  const photos = item.media.filter(({ kind }) => kind === 'image')
  for (const media of item.media) {
    const isPosted = media.kind === 'image' && isFriendCircleSource(item)
    if (isPosted) placePosted(sheets, writer, media, media === photos.at(-1))
    else placeMedia(sheets, writer, media)
  }
}

/** What was said and its words stay together where a page can hold both; 0 for anything else. */
function voiceNoteUnits(
  { lineUnits, lineWidth, capacity }: AlbumSheets,
  { headUnits }: EntryWriter,
  { bodyText, media }: CollectItem,
): number {
  if (!bodyText || !media.length || media.some(({ kind }) => kind !== 'audio')) return 0
  // Each player counts as a continued piece of 14 + 30 + 10 = 54, because the words go first. On a
  // page of 100 with a head of 16, two lines still fit beside one player (95.74); three do not
  // (103.61), and the result is 0.
  const players = media.length * (CONTINUED_HEAD + AUDIO + BOTTOM_SPACE)
  const units = headUnits + countAlbumLines(bodyText, lineWidth) * lineUnits + BOTTOM_SPACE + players
  return units <= capacity ? units : 0
}

/** Photos that were posted together stand two to a row; one that is left over takes a whole one. */
function placePosted(
  sheets: AlbumSheets,
  writer: EntryWriter,
  media: CollectItemMedia,
  isLast: boolean,
): void {
  // An odd number of photos means a half-filled row whose height is already paid for, so the next
  // one costs nothing. Three photos under a head of 14 take 56, 0 and 42 where the page has room.
  const beside = sheets.page.fragments.filter(({ kind }) => kind === 'image').length
  if (beside % 2) return writer.push({ kind: 'image', media, units: 0 })
  // The tall size is for a last photo with no other on its page; after a full row it gets the
  // lower one.
  const photo = isLast && !beside ? IMAGE : POSTED_IMAGE
  const unitsHere = photo + (beside ? 0 : writer.headUnits)
  if (sheets.fits(unitsHere)) return writer.push({ kind: 'image', media, units: unitsHere })
  sheets.turn()
  writer.push({ kind: 'image', media, units: writer.headUnits + (isLast ? IMAGE : POSTED_IMAGE) })
}

function placeMedia(sheets: AlbumSheets, writer: EntryWriter, media: CollectItemMedia): void {
  const isImage = media.kind === 'image'
  if (isImage && sheets.hasImage) sheets.turn()
  // Worked out after a possible turn, but before the push, which would change the head's height.
  const units = writer.headUnits + (isImage ? IMAGE : AUDIO + BOTTOM_SPACE)
  sheets.makeRoom(units)
  writer.push({ kind: media.kind, media, units })
}
