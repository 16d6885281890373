/*
 * Checks the crop geometry on a stage of 400×600, where the inner box is 304×456 at (48, 72). The
 * cases cover placing, clamping, resizing, moving and a change of the stage's size, with results
 * rounded to whole px.
 */
import { expect, test } from 'vitest'
import {
  displayedPicture,
  initialCropState,
  moveCropRect,
  normalizeCropState,
  rescaleCropState,
  resizeCropRect,
} from './crop-state'
import { cutPart } from './export-sticker-crop'

const sizes = { imageWidth: 400, imageHeight: 400, stageWidth: 400, stageHeight: 600 }
const square = initialCropState(sizes)
const rect = { x: 100, y: 200, width: 200, height: 120 }
/**
 * The arrays expected below follow the order in which the functions build their objects: x, y,
 * width, height for a box, but x, width, y, height for `cutPart`.
 */
const rounded = (box: object) => Object.values(box).map((value: number) => Math.round(value))

test('the picture fits its box, small ones enlarged, and the first cut lies inside', () => {
  expect(rounded(displayedPicture(square))).toEqual([48, 148, 304, 304])
  expect(rounded(displayedPicture({ ...square, imageWidth: 40, imageHeight: 20 }))).toEqual([
    48, 224, 304, 152,
  ])
  const { x, y, width, height } = square.cropRect
  expect([x, width].map(Math.round)).toEqual([66, 268])
  // The inner box would allow a cut about 420 high; the picture, only 304 high, shortens it.
  expect([y, y + height].map(Math.round)).toEqual([148, 452])
})

test('neither picture nor cut can leave its place', () => {
  const thrown = normalizeCropState({
    ...square,
    imageTransform: { scaleFactor: 2, offsetX: 900, offsetY: -900 },
    cropRect: { x: -50, y: 900, width: 10, height: 10 },
  })
  // Twice as large it has 152 px to each side, and 76 px up and down.
  expect(rounded(thrown.imageTransform)).toEqual([2, 152, -76])
  // The picture now spans 48 to 656 across and -80 to 528 down, so a cut of the least side 48 can
  // start no lower than 480.
  expect(rounded(thrown.cropRect)).toEqual([48, 480, 48, 48])
  const pinched = normalizeCropState({
    ...square,
    imageTransform: { scaleFactor: 0.3, offsetX: 9, offsetY: 0 },
  })
  expect(rounded(pinched.imageTransform)).toEqual([1, 0, 0])
})

test.each([
  ['se', 30, 10, false, [100, 200, 230, 130]],
  ['nw', 30, 10, false, [130, 210, 170, 110]],
  ['n', 99, -20, false, [100, 180, 200, 140]],
  ['e', 40, 0, true, [100, 200, 240, 240]],
  ['e', -40, 0, true, [100, 200, 160, 160]],
  ['nw', -20, 0, true, [80, 100, 220, 220]],
  ['w', 190, 0, false, [290, 200, 48, 120]],
] as const)('the handle %s drawn by %i, %i (square: %s)', (handle, dx, dy, squareLocked, expected) => {
  // With the square lock the longer side counts: `nw` by -20 makes 220×120, then 220×220, and the
  // lower right corner stays at (300, 320).
  expect(rounded(resizeCropRect(rect, handle, dx, dy, { ...sizes, squareLocked }))).toEqual(expected)
})

test('a square keeps the middle, and a cut that is moved stops at the edge', () => {
  const locked = normalizeCropState({ ...square, cropRect: rect, squareLocked: true })
  expect(rounded(locked.cropRect)).toEqual([140, 200, 120, 120])
  // Only the stage limits a move here: y may become 0 although the picture starts at 148.
  expect(rounded(moveCropRect(rect, 500, -500, sizes))).toEqual([200, 0, 200, 120])
})

test('on a turned phone the same part of the picture stays cut', () => {
  const state = normalizeCropState({ ...square, cropRect: { x: 48, y: 148, width: 152, height: 152 } })
  expect(rounded(cutPart(state))).toEqual([0, 200, 0, 200])
  const wider = rescaleCropState(state, { stageWidth: 800, stageHeight: 1200 })
  // At the first size 152 px of the stage are 200 px of the picture (scale 0.76); at the doubled
  // size 304 px are (scale 1.52).
  expect(rounded(cutPart(wider))).toEqual([0, 200, 0, 200])
})
