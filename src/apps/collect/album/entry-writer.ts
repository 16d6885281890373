/*
 * Turns the parts of one collected item into fragments on the sheets, filling in what they share,
 * such as ids, time and translation. Its one changing state is a part counter: it tells the first
 * piece, which gets the header, from those that continue. Placing code has to read the head's
 * height before it pushes, since a push moves the counter on.
 */
import type { CollectItem } from '../data/collect-records'
import {
  isFriendCircleSource,
  isVoiceMemoSource,
  momentSourceLabel,
  sourceBadgeLabel,
} from '../data/source-labels'
import type { AlbumFragment } from './album-records'
import type { AlbumSheets } from './album-sheets'

const META_LINE = 8
const TITLE = 12
const TOP_SPACE = 8
export const CONTINUED_HEAD = 14

/** Writes the pieces of one entry, in their order, and knows what stands above each. */
export class EntryWriter {
  /** Above the first piece. */
  readonly metaUnits: number
  private readonly titleUnits: number
  private readonly title: string | null
  private partIndex = 0

  constructor(
    private readonly sheets: AlbumSheets,
    private readonly item: CollectItem,
  ) {
    const badge = sourceBadgeLabel(item)
    const hasMeta =
      item.occurredAt ||
      item.relatedCharacterName ||
      badge ||
      isFriendCircleSource(item) ||
      isVoiceMemoSource(item) ||
      momentSourceLabel(item)
    this.title = isVoiceMemoSource(item) ? null : item.title?.trim() || null
    // A badge takes away the title's extra height, yet the title itself is still handed on.
    this.titleUnits = this.title && !badge ? TITLE : 0
    this.metaUnits = (hasMeta ? META_LINE : 0) + TOP_SPACE
  }

  get isFirst(): boolean {
    return this.partIndex === 0
  }

  /**
   * With meta and a counted title the first piece needs 8 + 8 + 12 = 28 units above it, later ones
   * 14.
   */
  get headUnits(): number {
    return this.isFirst ? this.metaUnits + this.titleUnits : CONTINUED_HEAD
  }

  push(piece: Pick<AlbumFragment, 'kind' | 'units'> & Partial<AlbumFragment>): void {
    const { isFirst, partIndex } = this
    const { id, occurredAt, relatedCharacterName, sourceAppId, sourceKind, appearance, zhTranslation } =
      this.item
    // The piece is spread last and so wins over the shared fields: a wallet sets its title to null
    // this way.
    this.sheets.push({
      key: `${id}:${piece.kind}:${partIndex}`,
      itemId: id,
      partIndex,
      continued: !isFirst,
      showHeader: isFirst,
      title: this.title,
      occurredAt,
      relatedCharacterName,
      sourceAppId,
      sourceKind,
      appearance,
      zhTranslation,
      ...piece,
    })
    this.partIndex++
  }
}
