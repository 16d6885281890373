/*
 * Checks how loosely shaped stored values become notebooks, entries and payments, and in what
 * order entries stand. Notebooks and entries are repaired field by field, with defaults for what
 * can't be used. A payment is stricter: one bad required field rejects it all. The entries are
 * normalized before they are sorted, because the comparison works on finished records.
 */
import { expect, test } from 'vitest'
import { compareCollectItems } from './item-order'
import { normalizeCollectFolder } from './normalize-folder'
import { normalizeCollectItem } from './normalize-item'
import { normalizeWalletSnapshot } from './wallet-snapshot'

// A valid hex is trimmed, upper-cased and preferred to the named colour; a bad one gives way to
// the name, and an unknown name to the default.
test.each([
  [{ coverColor: 'sky', coverColorHex: '#aabbcc ' }, '#AABBCC'],
  [{ coverColor: 'sky', coverColorHex: 'blue' }, '#C6DBE7'],
  [{ coverColor: 'neon' }, '#E2D3BC'],
])('a notebook with %o has the colour %s', (raw, hex) => {
  expect(normalizeCollectFolder(raw).coverColorHex).toBe(hex)
})

// The title comes first and holds the centre, so the sticker there is dropped. The unknown sticker
// goes before it can claim top-left, which leaves that slot to the photo. A crop that is no number
// becomes 0.5, and 7 is brought down to 1.
test('a cover keeps what can be drawn, one item to a slot', () => {
  const photo = { kind: 'photo', id: 'p', objectKey: ' k ', cropX: 'left', cropY: 7 }
  const { coverLayout } = normalizeCollectFolder({
    coverLayout: [
      { kind: 'title', id: 't', slot: 'center', rotation: 180 },
      { kind: 'sticker', id: 's', slot: 'center', assetId: 'tulip' },
      { kind: 'sticker', id: 'x', slot: 'top-left', assetId: 'unknown' },
      { ...photo, slot: 'top-left', rotation: -180 },
      { ...photo, slot: 'top-right', objectKey: ' ' },
      'noise',
    ],
  })
  expect(coverLayout).toEqual([
    expect.objectContaining({ id: 't', rotation: 0, variant: 'paper', colorHex: null }),
    expect.objectContaining({ id: 'p', rotation: -180, objectKey: 'k', cropX: 0.5, cropY: 1 }),
  ])
})

// The older single-sticker fields are turned into a layout. A sticker in the centre pushes the
// title to top-center, and a custom picture without a usable key falls back to the camellia
// sticker.
test.each([
  [{ isDefault: true }, ['title center tape']],
  [{ coverStickerPosition: 'center' }, ['title top-center paper', 'sticker center camellia']],
  [{ coverStickerPreset: 'heart' }, ['title center paper', 'sticker top-right wax-heart']],
  [
    { coverStickerKind: 'custom', coverStickerObjectKey: 'k', coverStickerPosition: 'top-left' },
    ['title center paper', 'photo top-left k'],
  ],
  [
    { coverStickerKind: 'custom', coverStickerObjectKey: ' ' },
    ['title center paper', 'sticker top-right camellia'],
  ],
])('a notebook from before there were layouts, %o', (raw, items) => {
  const described = normalizeCollectFolder(raw).coverLayout.map((item) =>
    [
      item.kind,
      item.slot,
      item.kind === 'title' ? item.variant : item.kind === 'sticker' ? item.assetId : item.objectKey,
    ].join(' '),
  )
  expect(described).toEqual(items)
})

// The blank name takes the related character's id with it, while the other pair is complete and
// gets its id trimmed.
test('an entry names a character by id and name or not at all', () => {
  const item = normalizeCollectItem({
    relatedCharacterId: 'a',
    relatedCharacterName: ' ',
    audienceCharacterId: ' b ',
    audienceCharacterName: 'B',
  })
  expect(item).toMatchObject({ relatedCharacterId: null, audienceCharacterId: 'b', media: [] })
})

const money = {
  version: 1,
  kind: 'transfer',
  amount: '1205',
  status: 'received',
  statusText: ' 已收款 ',
  createdAt: '2026-01-02T03:04:05+08:00',
  acceptedAt: 'soon',
  note: ' 奶茶 ',
  secret: 1,
}

test('a frozen payment is whole or nothing', () => {
  // The time moves from +08:00 to UTC and so to the day before. The unreadable acceptedAt and the
  // unknown field are left out without spoiling the rest.
  expect(normalizeWalletSnapshot(money)).toEqual({
    version: 1,
    kind: 'transfer',
    amount: 1205,
    status: 'received',
    statusText: '已收款',
    createdAt: '2026-01-01T19:04:05.000Z',
    note: '奶茶',
  })
  const broken = [{ version: 2 }, { amount: 0 }, { amount: 12.5 }, { amount: '' }, { statusText: '' }]
  expect(broken.map((each) => normalizeWalletSnapshot({ ...money, ...each }))).toEqual(broken.map(() => null))
})

// An occurredAt outweighs createdAt: 'early' comes first although it was created last. The two
// undated entries tie on createdAt and fall back to their ids.
test('entries stand by when they happened, undated ones last', () => {
  const items = [
    { id: 'b', createdAt: '2026-01-02' },
    { id: 'a', createdAt: '2026-01-02' },
    { id: 'late', occurredAt: '2026-02-01' },
    { id: 'early', occurredAt: '2026-01-01', createdAt: '2026-03-01' },
  ].map(normalizeCollectItem)
  expect(items.sort(compareCollectItems).map(({ id }) => id)).toEqual(['early', 'late', 'a', 'b'])
})
