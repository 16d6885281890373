import type { CollectItem, CollectItemMedia, WalletSnapshot } from '../data/collect-records'
import { sliceTarvoReceiptPage, tarvoReceiptMinPageUnits } from '../data/receipt/receipt-pages'
import { isFriendCircleSource } from '../data/source-labels'
import { walletDetailRows } from '../data/wallet-views'
import type { AlbumSheets } from './album-sheets'
import { breakAlbumText, countAlbumLines } from './break-album-text'
import type { EntryWriter } from './entry-writer'

const TOP_SPACE = 8
const BOTTOM_SPACE = 10
const IMAGE = 88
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
  const headUnits = writer.metaUnits + WALLET_HEAD + 2 * lineUnits + BOTTOM_SPACE
  sheets.makeRoom(headUnits)
  writer.push({ ...wallet, units: headUnits, walletDetailRowKeys: [] })
  const width = Math.max(4, Math.floor(lineWidth * 0.55))
  for (const { key, value, secondary } of walletDetailRows(snapshot)) {
    const lines = countAlbumLines([value, secondary].filter(Boolean).join('\n'), width)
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
  if (pieces.length) sheets.makeRoom(writer.metaUnits + inner + BOTTOM_SPACE)
  pieces.forEach((piece, index) => {
    if (piece.kind === 'image' && sheets.hasImage) sheets.turn()
    const above = index ? 0 : writer.metaUnits
    const below = index === pieces.length - 1 ? BOTTOM_SPACE : 0
    writer.push({ ...piece, units: above + piece.units + below })
  })
}

const wholeText = (text: string, units: number) =>
  ({ kind: 'text', text, sourceStart: 0, sourceEnd: [...text].length, units }) as const

/** Whole lines on each page, every part a receipt of its own. */
export function placeReceipt(sheets: AlbumSheets, writer: EntryWriter, body: string): void {
  let dishOffset = 0
  for (let count = 0; count < MAX_RECEIPT_SLICES; count++) {
    const extra = (writer.isFirst ? TOP_SPACE : 0) + BOTTOM_SPACE
    sheets.makeRoom(tarvoReceiptMinPageUnits(body, dishOffset) + extra)
    const slice = sliceTarvoReceiptPage(body, dishOffset, Math.max(1, sheets.free - extra))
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
    if (done || nextDishOffset <= dishOffset) return
    dishOffset = nextDishOffset
    sheets.turn()
  }
}

export function placeWords(sheets: AlbumSheets, writer: EntryWriter, item: CollectItem): void {
  const { lineUnits, lineWidth } = sheets
  let rest = item.bodyText
  let sourceStart = 0
  while (rest) {
    const around = writer.headUnits + BOTTOM_SPACE
    sheets.makeRoom(around + countAlbumLines(rest, lineWidth, MIN_LINES) * lineUnits)
    const limit = Math.max(1, Math.floor(Math.max(lineUnits, sheets.free - around) / lineUnits))
    const slice = breakAlbumText(rest, limit, lineWidth)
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
  for (const media of item.media) placeMedia(sheets, writer, media, isFriendCircleSource(item))
}

function placeMedia(
  sheets: AlbumSheets,
  writer: EntryWriter,
  media: CollectItemMedia,
  staysTogether: boolean,
): void {
  const isImage = media.kind === 'image'
  if (isImage && sheets.hasImage && !staysTogether) sheets.turn()
  const units = writer.headUnits + (isImage ? IMAGE : AUDIO + BOTTOM_SPACE)
  sheets.makeRoom(units)
  writer.push({ kind: media.kind, media, units })
}
