/*
 * Checks `layoutDesktopSlots` by drawing its result as text, with a gap after every four cells, so
 * that a whole grid can be compared with one short string.
 */
import { expect, test } from 'vitest'
import { layoutDesktopSlots } from './desktop-slots'
import type { HomeWidgetItem, HomeWidgetSize } from './home-widgets'

const apps = (count: number) => Array.from({ length: count }, (_, index) => ({ appId: String(index) }))
const widget = (size: HomeWidgetSize, key = 'W'): HomeWidgetItem => ({
  kind: 'widget',
  key,
  component: {},
  size,
  sizeClass: '',
})

/** One sign a cell: an app's number, a widget, a cell it covers, or nothing. */
const draw = (appCount: number, ...widgets: HomeWidgetItem[]) =>
  layoutDesktopSlots(apps(appCount), widgets)
    .map((slot) => {
      // The ids are the apps' numbers from 0, so a drawing keeps one sign a cell for up to ten
      // apps.
      if (slot.kind === 'app') return slot.item.appId
      return slot.kind === 'widget' ? slot.key : slot.kind === 'covered' ? '+' : '.'
    })
    .join('')
    .replace(/(.{4})(?=.)/g, '$1 ')

// A '1x1' widget is one column wide but two rows high: after two apps it takes cell 2 and covers
// cell 6, which is why a + stands under the W.
test.each([
  ['a square below a few apps', draw(3, widget('2x2')), '012. W+.. ++.. ....'],
  ['a square beside many apps', draw(6, widget('2x2')), '01W+ 23++ 45.. ....'],
  ['a bar beside many apps', draw(6, widget('2x1')), '0123 45W+ .... ....'],
  ['a small one right after the apps', draw(2, widget('1x1')), '01W. ..+. .... ....'],
  ['the later of two in one place', draw(6, widget('2x1'), widget('2x1', 'V')), '0123 45V+ .... ....'],
])('widgets stand in the grid: %s', (_, drawn, expected) => {
  expect(drawn).toBe(expected)
})

test('every app finds a cell, however many there are', () => {
  // 20 apps are more than the 16 cells of the smallest grid, so it has to grow to five full rows.
  const slots = layoutDesktopSlots(apps(20), [])
  expect(slots.map(({ kind }) => kind)).toEqual(Array(20).fill('app'))
})
