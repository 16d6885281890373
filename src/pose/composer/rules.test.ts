/*
 * Checks small rules of the composer that need no mounted stage: reading host options, names in
 * labels, slider and popover geometry, the order of poses and the notes on a shot.
 */
import { expect, it } from 'vitest'
import { emptyHands } from '../engine/layout/pose-rig'
import { placeBeside } from './hands/hand-popover'
import { valueAt } from './people/height-slider'
import { listPoseGroups, orderPoses } from './poses/pose-groups'
import { poseThumbIds } from './poses/pose-thumbs'
import { hasBothHeights, readNames, readSettings, readSwatches, withNames } from './read-mount-options'
import { handNoteOf, roundHeight } from './shot/shot-meta'

it('takes from the host only what holds', () => {
  expect(readNames({ maskName: '  ' })).toEqual({ A: 'Ruvi', B: 'Halden' })
  expect(readSettings({ colorA: ' #C3B2CE ', colorB: '#5a5a64', heightA: 172 })).toEqual({
    colorA: '#c3b2ce',
    colorB: '#5a5a64',
    heightA: 172,
    heightB: 185,
    hasHostColors: true,
  })
  // `grey` is no hex colour, so neither host colour counts and both defaults appear. The text
  // given as a height falls back to 185.
  const oneColor = { colorA: '#c3b2ce', colorB: 'grey', heightA: 172, heightB: 'abc' as never }
  expect(readSettings(oneColor)).toMatchObject({ colorA: '#91a7bd', colorB: '#d6b1ba', heightB: 185 })
  expect(hasBothHeights(oneColor)).toBe(false)
  expect(
    readSwatches([
      { color: '#FFF', label: 'x' },
      { color: '#FFFFFF', label: ' 白 ' },
    ]),
  ).toEqual([{ color: '#ffffff', label: '白' }])
})

it('puts names into labels in one pass', () => {
  // The names are swapped on purpose: two replacements, one after the other, would turn the first
  // result back again.
  expect(withNames('Ruvi的视角', { A: 'Halden', B: 'Ruvi' })).toBe('Halden的视角')
  // In a replacement string `$&` would insert the matched text; it has to come out as typed.
  expect(withNames('Halden抱Ruvi', { A: '$&', B: 'Ruvi' })).toBe('Ruvi抱$&')
})

// The slider spans 60 cm over 200 px, so 100 px gives 140 + 30 = 170. Positions beyond either end
// stop at the minimum or maximum.
it.each([
  [100, '170'],
  [-20, '140'],
  [900, '200'],
])('reads the height at %d px of the slider', (x, height) => {
  const slider = Object.assign(document.createElement('input'), { type: 'range', min: '140', max: '200' })
  expect(String(valueAt(x, { left: 0, width: 200 }, slider))).toBe(height)
})

// The list is 300 by 260 and centred on the finger: 200 − 150 = 50, with its top at 400 − 260 − 16
// = 124. Near the upper edge it goes 20 px below the finger instead. Sideways it keeps 10 px from
// the page's edges, which gives 80 at the right and 10 at the left.
it.each([
  ['above the finger', { x: 200, y: 400 }, { left: 50, top: 124 }],
  ['below it at the upper edge', { x: 380, y: 100 }, { left: 80, top: 120 }],
  ['inside a low page', { x: 0, y: 800 }, { left: 10, top: 524 }],
])('opens the list of a hand %s', (_, tap, place) => {
  expect(placeBeside(tap, { width: 300, height: 260 }, { width: 390, height: 844 })).toEqual(place)
})

it('has a picture for every pose, and shows some last', () => {
  const ids = listPoseGroups().flatMap(({ actions }) => actions.map(({ id }) => id))
  expect(ids).toHaveLength(45)
  // A pose without a thumbnail would show up here by its id.
  expect(ids.filter((id) => !poseThumbIds().includes(id))).toEqual([])
  // The same poses that come last in the full list may lead their own group, as the final check
  // shows.
  const all = orderPoses(ids, '全部', (id) => id)
  expect(all[0]).toBe('scene-stroll')
  expect(all.slice(-3)).toEqual(['scene-eye-level-a', 'scene-eye-level-b', 'scene-shirt'])
  expect(orderPoses(ids, '靠近', (id) => id)[0]).toBe('scene-eye-level-a')
})

it('notes what is in their hands', () => {
  const own = emptyHands()
  Object.assign(own.A, { left: 'balloon', right: 'none' })
  const occupied = emptyHands()
  Object.assign(occupied.B, { right: 'phone' })
  // A person's own prop shows where nothing else occupies the hand, and `none` adds no words.
  expect(handNoteOf(occupied, own)).toBe('面具左气球 对方右手机')
  expect([139.6, 200.4, NaN].map(roundHeight)).toEqual([140, 200, null])
})
