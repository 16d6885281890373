/*
 * Pins down the generated city, the geometry of the first way and the rider's turning rule with
 * exact values, so a change to the number generator, the seed handling or a layout constant shows
 * up here.
 */
import { expect, test } from 'vitest'
import { buildCity, seededNumbers } from './city'
import { headingFor, riderWayOf, viewOf, wayNumber } from './rider-way'

test('the city is the same on every phone', () => {
  const next = seededNumbers(20261008)
  expect([next(), next(), next()].map((number) => +number.toFixed(5))).toEqual([0.94067, 0.49959, 0.03098])
  const { blocks, trees } = buildCity()
  expect([blocks.length, trees.length]).toEqual([96, 91])
  expect(blocks.filter(({ radius }) => radius === 20)).toHaveLength(13)
  expect(blocks[0]).toMatchObject({ x: -131, y: -131, w: 102, h: 102 })
})

test('the first way bends around its corners and fits into the view', () => {
  expect(wayNumber('')).toBe(0)
  const way = riderWayOf('')
  expect(way.routePath).toBe('M126 150 L288 150 Q300 150 300 162 L300 228 Q300 240 312 240 L420 240')
  expect(way.approachPath).toBe('M80 390 L80 162 Q80 150 92 150 L126 150')
  const view = viewOf(way.points, 350 / 260)
  expect([view.x, view.y, view.w, view.h].map((value) => +value.toFixed(2))).toEqual([
    -67.69, -10, 635.38, 472,
  ])
  // At aspect 2 the 472 high view would need a width of 944, so the width is capped at 820 and the
  // height becomes 410.
  expect(viewOf(way.points, 2)).toEqual({ x: -140, y: 21, w: 820, h: 410 })
})

// The first angle lies just under 30 degrees, the most a heading tolerates.
test.each([
  ['stays for a hint of a turn', 0, Math.cos(Math.PI / 6), Math.sin(Math.PI / 6 - 1e-9), 0],
  ['turns into the bend', 2, 3, 3, 1],
  ['turns around', 0, -5, 0, 4],
  ['keeps looking when standing', 3, 0.1, 0, 3],
])('the rider %s', (_, before, dx, dy, after) => {
  expect(headingFor(before, dx, dy)).toBe(after)
})
