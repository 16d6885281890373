/*
 * Checks the crop arithmetic with a 3000 x 2000 photo on a 400 x 700 stage, going through the
 * public functions only.
 */
import { expect, test } from 'vitest'
import { createCropState, cropFrame, displayedPhoto, framedPart, reconcileCropState } from './crop-geometry'

const sizes = { imageWidth: 3000, imageHeight: 2000, stageWidth: 400, stageHeight: 700, aspectRatio: 1 }
const state = createCropState(sizes)
/**
 * The numbers come in the order in which `framedPart` writes its keys: x, width, y, height.
 */
const part = (of = state) => Object.values(framedPart(of)).map(Math.round)
const moved = (scaleFactor: number, offsetX = 0, offsetY = 0) =>
  reconcileCropState({ ...state, imageTransform: { scaleFactor, offsetX, offsetY } })

test('a photo starts centred, just covering the frame, and never leaves a part of it free', () => {
  const frame = cropFrame(state)
  const photo = displayedPhoto(state)
  expect([frame.width, frame.height]).toEqual([336, 336])
  expect([photo.height, photo.x + photo.width / 2]).toEqual([336, 200])
  // The scale is 336 / 2000 = 0.168, so the photo is 504 px wide; 84 px hang over on each side,
  // and 84 / 0.168 = 500.
  expect(part()).toEqual([500, 2000, 0, 2000])

  // Sideways there are 84 px of room, up and down none, so 999 becomes 84 and 50 becomes 0.
  const { x, y } = displayedPhoto(moved(1, 999, 50))
  expect([x, y].map(Math.round)).toEqual([frame.x, frame.y])
  expect(part(moved(1, -999))).toEqual([1000, 2000, 0, 2000])
  expect([moved(9), moved(0.2)].map(({ imageTransform }) => imageTransform.scaleFactor)).toEqual([6, 1])
  // At twice the scale, 0.336, the frame spans 336 / 0.336 = 1000 photo px each way.
  expect(part(moved(2))).toEqual([1000, 1000, 500, 1000])
})

test('a wide frame stays within its margins, and a shape that is none counts as a square', () => {
  const wide = cropFrame(createCropState({ ...sizes, aspectRatio: 3 }))
  expect([wide.width, wide.height]).toEqual([336, 112])
  expect(cropFrame(createCropState({ ...sizes, aspectRatio: 0 })).height).toBe(336)
})
