/*
 * Checks the cover helpers with small layouts and fixed dates: title spans, placing and moving,
 * box positions, colours, sticker lists, names and angles. Layouts are compared as short `id@slot`
 * strings, which show order and position together. Where a function promises to return the same
 * list, `toBe` checks identity and not just equal content.
 */
import { expect, test } from 'vitest'
import { COLLECT_STICKER_ASSET_IDS, type CollectCoverItem, type CoverSlot } from '../data/collect-records'
import { coverColorVars } from './cover-colors'
import {
  defaultCoverLayout,
  firstFreeCoverSlot,
  moveCoverItem,
  normalizeCoverLayout,
  placeCoverItem,
} from './cover-layout'
import { coverItemAtSlot, coverSlotStyle, coverTitleSlotStyle, titleSpanSlots } from './cover-slots'
import { defaultNotebookName, normalizeCoverRotation, notebookCountText } from './notebook-texts'
import { COLLECT_STICKER_CATALOG } from './sticker-catalog'
import { STICKER_DRAWINGS } from './sticker-drawings'

/**
 * The id defaults to the starting slot, so after a move `top-left@center` tells where the item
 * came from.
 */
const sticker = (slot: CoverSlot, id: string = slot): CollectCoverItem => ({
  id,
  kind: 'sticker',
  slot,
  rotation: 0,
  assetId: 'tulip',
  colorHex: null,
})
const title = (slot: CoverSlot) => ({ ...defaultCoverLayout()[0]!, slot })
const places = (layout: readonly CollectCoverItem[]) =>
  layout.map(({ id, slot }) => `${id}@${slot}`).join(' ')

/**
 * With the title in the center, these fill all the slots outside its row, plus `middle-left`
 * inside it.
 */
const SLOTS = [
  'top-left',
  'top-center',
  'top-right',
  'middle-left',
  'bottom-left',
  'bottom-center',
  'bottom-right',
] as const

test('the name label covers its row, or half of it', () => {
  expect(titleSpanSlots('bottom-right')).toEqual(['bottom-center', 'bottom-right'])
  expect(titleSpanSlots('top-center')).toEqual(['top-left', 'top-center', 'top-right'])
  const layout = defaultCoverLayout()
  expect(coverItemAtSlot(layout, 'middle-left')).toBe(layout[0])
  expect(firstFreeCoverSlot(layout)).toBe('top-left')
})

test('what is placed takes the place of what was there', () => {
  // The centred title spans the whole middle row, so a sticker at `middle-left` removes it.
  expect(places(placeCoverItem(defaultCoverLayout(), 'middle-left', sticker('center', 's')))).toBe(
    's@middle-left',
  )
  const full = [...defaultCoverLayout(), sticker('top-left'), sticker('top-center')]
  // The sticker at `top-center` is replaced, and the one at `top-left`, now under the title, moves
  // to the first free slot.
  expect(places(placeCoverItem(full, 'top-center', title('center')))).toBe(
    'top-left@middle-left title@top-center',
  )
})

test('items change places, and those under the name label make room', () => {
  const layout = [title('center'), sticker('top-left'), sticker('top-center')]
  // After the swap the title at `top-left` also covers `top-center`, so that sticker moves on to
  // `top-right`.
  expect(places(moveCoverItem(layout, 'top-left', 'center'))).toBe(
    'title@top-left top-left@center top-center@top-right',
  )
  // The centred title already covers `middle-left`, so it is its own occupant and the list comes
  // back untouched.
  expect(moveCoverItem(layout, 'title', 'middle-left')).toBe(layout)
  expect(moveCoverItem(layout, 'gone', 'center')).toBe(layout)
  const everywhere = [title('center'), ...SLOTS.map((slot) => sticker(slot))]
  // No slot is free outside the title's row, so the covered sticker keeps its place.
  expect(places(normalizeCoverLayout(everywhere))).toContain('middle-left@middle-left')
})
test('coils and bands push the boxes aside', () => {
  // Left is 19 + 4 and width is 27 - 2 for the spiral style.
  expect(Object.values(coverSlotStyle('spiral', 'top-left'))).toEqual(['23%', '9%', '25%', '24%'])
  expect(coverSlotStyle('elastic', 'middle-right')['--slot-left']).toBe('72%')
  expect(Object.values(coverTitleSlotStyle('spiral', 'middle-right'))).toEqual(['69%', '37%', '50%', '30%'])
})

test('a cover lends its colour to its pages', () => {
  expect(Object.values(coverColorVars('#f5e7ae'))).toEqual(['#F5E7AE', '#FEFCF4', '#FBF4DB'])
  // An unreadable colour falls back to the oat colour.
  expect(coverColorVars('red')).toEqual(coverColorVars('#E2D3BC'))
})

test('every sticker that can be stored is drawn', () => {
  const ids = COLLECT_STICKER_CATALOG.map(({ id }) => id)
  expect([...ids].sort()).toEqual([...COLLECT_STICKER_ASSET_IDS].sort())
  expect([...STICKER_DRAWINGS.keys()].sort()).toEqual([...ids].sort())
})

test('names, numbers and angles', () => {
  const march = new Date(2026, 2, 5)
  const taken = [' 三月手帐 ', '三月碎片', '春日小记', '三月心情收藏', '三月5日']
  expect(defaultNotebookName([], march)).toBe('三月手帐')
  // All five ideas for 5 March are taken, the first only after trimming, so numbering starts at 2.
  expect(defaultNotebookName(taken, march)).toBe('三月手帐 2')
  expect(defaultNotebookName([...taken, '三月手帐 2'], march)).toBe('三月手帐 3')
  const months = { 0: '一月', 11: '十二月', 5: '六月', 8: '九月' }
  // Integer keys are iterated in ascending order, so the months come as 0, 5, 8, 11.
  const seasons = Object.entries(months).map(([month, name]) =>
    defaultNotebookName([`${name}手帐`, `${name}碎片`], new Date(2026, Number(month), 1)),
  )
  expect(seasons).toEqual(['冬日小记', '夏日小记', '秋日小记', '冬日小记'])
  expect([3.4, -2, NaN].map(notebookCountText)).toEqual(['3 条收藏', '0 条收藏', '0 条收藏'])
  expect([180, -181, 359.6, NaN].map(normalizeCoverRotation)).toEqual([-180, 179, 0, 0])
})
