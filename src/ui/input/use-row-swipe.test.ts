/*
 * Drives the row swipe with hand-made pointer events and checks where a row lies, whether it stays
 * open and whether a tap counts.
 */
import { expect, test } from 'vitest'
import { useRowSwipe } from './use-row-swipe'

type Point = [x: number, y: number]

function createRows() {
  const swipe = useRowSwipe({ openPx: 72, releasePx: 60, slackPx: 20 })
  const element = document.createElement('div')
  // The swipe captures the pointer once it begins, so the element needs this method.
  element.setPointerCapture = () => undefined
  const at = ([clientX, clientY]: Point) =>
    ({ clientX, clientY, isPrimary: true, button: 0, currentTarget: element }) as unknown as PointerEvent

  /** Returns how far aside the row lay under the finger. */
  function drag(rowId: string, [first, ...moves]: [Point, ...Point[]]): number {
    const { pointerdown, pointermove, pointerup } = swipe.on(rowId)
    pointerdown(at(first))
    for (const point of moves) pointermove(at(point))
    // Read before the release, after which only the resting positions, 0 or -72, are reported.
    const offset = swipe.offsetOf(rowId)
    pointerup()
    return offset
  }
  function tap(rowId: string): boolean {
    drag(rowId, [[200, 100]])
    return swipe.takesTap()
  }
  return { swipe, drag, tap }
}

// The offset stops at -(72 + 20) = -92 and at 0. A release at -70 passes the 60 px mark, -55 does
// not; a sideways drift of 5 px stays below the 8 px start.
test.each<[string, Point[], offset: number, isOpen: boolean]>([
  ['far enough', [[130, 104]], -70, true],
  ['further than it can go', [[20, 100]], -92, true],
  ['not far enough', [[145, 100]], -55, false],
  ['to the right', [[280, 100]], 0, false],
  [
    'down, with some drift',
    [
      [195, 110],
      [195, 190],
    ],
    0,
    false,
  ],
])('a swipe %s', (_, moves, offset, isOpen) => {
  const { swipe, drag } = createRows()
  expect(drag('a', [[200, 100], ...moves])).toBe(offset)
  expect(swipe.isOpen('a')).toBe(isOpen)
})

test('while a row lies aside, a tap on any row only puts it back', () => {
  const { swipe, drag, tap } = createRows()
  // A press on `b` closes `a` on the way down, while one on `a` itself closes it only in
  // `takesTap`.
  for (const tapped of ['a', 'b']) {
    drag('a', [
      [200, 100],
      [100, 100],
    ])
    // A mouse sends a click after the drag.
    expect(swipe.takesTap()).toBe(false)
    expect(swipe.isOpen('a')).toBe(true)
    expect(tap(tapped)).toBe(false)
    expect(swipe.isOpen('a')).toBe(false)
    expect(tap(tapped)).toBe(true)
  }
})
