/*
 * Holds the geometry of cutting a part out of a picture, as pure functions that return new values.
 * The picture is fitted into an inner box of the stage, then enlarged and shifted by its
 * transform; the cut is a box in px of the same stage. Moving and resizing hold the cut only to
 * the stage, so their result has to pass through `normalizeCropState`, which also holds it to the
 * picture.
 */
import type { CropBox, CropTransform } from '@/ui/media/crop-geometry'

export interface StickerCropState {
  imageWidth: number
  imageHeight: number
  stageWidth: number
  stageHeight: number
  /** 1 fits the picture into the inner box; offsets count from its middle. */
  imageTransform: CropTransform
  /** What is cut out, in px of the stage. */
  cropRect: CropBox
  squareLocked: boolean
}

export type CropHandle = 'nw' | 'n' | 'ne' | 'w' | 'e' | 'sw' | 's' | 'se'

type Stage = Pick<StickerCropState, 'stageWidth' | 'stageHeight'>
type Picture = Omit<StickerCropState, 'cropRect' | 'squareLocked'>

/**
 * A share of the stage's width or height, left free on each side: a stage of 400×600 gives an
 * inner box of 304×456 at (48, 72).
 */
const INSET = 0.12
/**
 * A share of the inner box's shorter side, left around the first cut.
 */
const MARGIN = 0.06
/**
 * In px of the stage, so a strongly enlarged picture can be cut into parts of far fewer px of its
 * own.
 */
const LEAST_SIDE = 48

/** The upper limit wins where the two cross. */
const within = (value: number, low: number, high: number): number => Math.min(high, Math.max(low, value))

/** The part of the stage that the fitted picture fills. */
export function innerBox({ stageWidth, stageHeight }: Stage): CropBox {
  return {
    x: INSET * stageWidth,
    y: INSET * stageHeight,
    width: Math.max(1, stageWidth * (1 - 2 * INSET)),
    height: Math.max(1, stageHeight * (1 - 2 * INSET)),
  }
}

/** Screen px per px of the picture. */
export function pictureScale({ imageTransform, ...state }: Picture): number {
  const { width, height } = innerBox(state)
  const { imageWidth, imageHeight } = state
  const isMeasured = Math.min(width, height, imageWidth, imageHeight) > 0
  // The smaller ratio lets the whole picture fit: 400×400 in 304×456 gives min(0.76, 1.14) = 0.76.
  // A picture without a size would divide by zero, so it gets 1.
  const fit = isMeasured ? Math.min(width / imageWidth, height / imageHeight) : 1
  return fit * Math.max(1, imageTransform.scaleFactor)
}

/** Where the picture lies on the stage. */
export function displayedPicture(state: Picture): CropBox {
  const box = innerBox(state)
  const scale = pictureScale(state)
  const width = state.imageWidth * scale
  const height = state.imageHeight * scale
  const { offsetX, offsetY } = state.imageTransform
  return {
    x: box.x + (box.width - width) / 2 + offsetX,
    y: box.y + (box.height - height) / 2 + offsetY,
    width,
    height,
  }
}

/** The picture moves only where it is larger than the inner box, and never leaves a gap in it. */
export function clampTransform(state: Picture): CropTransform {
  const box = innerBox(state)
  const { width, height } = displayedPicture(state)
  const { scaleFactor, offsetX, offsetY } = state.imageTransform
  // Half of what juts out of the box can be shifted to either side: a width of 608 in a box of 304
  // leaves 152 each way. A smaller picture has no room and stays centred.
  const roomX = Math.max(0, (width - box.width) / 2)
  const roomY = Math.max(0, (height - box.height) / 2)
  return {
    scaleFactor: Math.max(1, scaleFactor),
    offsetX: within(offsetX, -roomX, roomX),
    offsetY: within(offsetY, -roomY, roomY),
  }
}

export function initialCropState(
  sizes: Omit<StickerCropState, 'imageTransform' | 'cropRect' | 'squareLocked'>,
  imageTransform: CropTransform = { scaleFactor: 1, offsetX: 0, offsetY: 0 },
): StickerCropState {
  const box = innerBox(sizes)
  const margin = MARGIN * Math.min(box.width, box.height)
  const width = Math.max(LEAST_SIDE, box.width - 2 * margin)
  const height = Math.max(LEAST_SIDE, box.height - 2 * margin)
  const cropRect = {
    x: box.x + (box.width - width) / 2,
    y: box.y + (box.height - height) / 2,
    width,
    height,
  }
  // The first cut is measured by the inner box alone; normalizing shortens it where the picture
  // fills less of that box.
  return normalizeCropState({ ...sizes, imageTransform, cropRect, squareLocked: false })
}

/** Run after every change: the picture fills its box, and the cut lies on the picture. */
export function normalizeCropState(state: StickerCropState): StickerCropState {
  // The transform comes first, because the cut is held to the place where the picture lies after
  // clamping.
  const placed = { ...state, imageTransform: clampTransform(state) }
  const rect = state.squareLocked ? squareOf(state.cropRect, state) : clampToStage(state.cropRect, state)
  return { ...placed, cropRect: clampToPicture(rect, displayedPicture(placed)) }
}

export function moveCropRect(start: CropBox, dx: number, dy: number, stage: Stage): CropBox {
  return clampToStage({ ...start, x: start.x + dx, y: start.y + dy }, stage)
}

/** `dx` and `dy` count from where the finger came down. */
export function resizeCropRect(
  start: CropBox,
  handle: CropHandle,
  dx: number,
  dy: number,
  state: Stage & Pick<StickerCropState, 'squareLocked'>,
): CropBox {
  // A corner handle contains two letters and so moves two sides. The letters must stand in the
  // order of the names on the left.
  const [north, south, west, east] = ['n', 's', 'w', 'e'].map((side) => handle.includes(side))
  let { x, y, width, height } = start
  if (north) {
    y += dy
    height -= dy
  }
  if (south) height += dy
  if (west) {
    x += dx
    width -= dx
  }
  if (east) width += dx
  if (state.squareLocked) {
    // The longer side wins, so an edge handle changes the other side as well. With `n` or `w` the
    // opposite edge is then put back: a start of y 200 and height 120 that becomes 220 high gets y
    // = 200 + 120 - 220 = 100.
    width = height = Math.max(width, height)
    if (north) y = start.y + start.height - height
    if (west) x = start.x + start.width - width
  }
  return clampToStage({ x, y, width, height }, state)
}

export function rescaleCropState(
  state: StickerCropState,
  { stageWidth, stageHeight }: Stage,
): StickerCropState {
  const resized = { ...state, stageWidth, stageHeight }
  // A stage that had no size gives no ratio to scale by; only the new size is taken over.
  if (state.stageWidth <= 0 || state.stageHeight <= 0) return resized
  const wider = stageWidth / state.stageWidth
  const higher = stageHeight / state.stageHeight
  const { x, y, width, height } = state.cropRect
  const { scaleFactor, offsetX, offsetY } = state.imageTransform
  // `scaleFactor` is relative to the fitted picture and stays. Offsets and cut are px of the stage
  // and grow with it: twice the width turns an offset of 10 into 20.
  return normalizeCropState({
    ...resized,
    cropRect: { x: x * wider, width: width * wider, y: y * higher, height: height * higher },
    imageTransform: { scaleFactor, offsetX: offsetX * wider, offsetY: offsetY * higher },
  })
}

function clampToStage(rect: CropBox, { stageWidth, stageHeight }: Stage): CropBox {
  // The size is settled first, since the room left for x and y depends on it. On a stage narrower
  // than the least side, the stage's width wins.
  const width = within(rect.width, LEAST_SIDE, stageWidth)
  const height = within(rect.height, LEAST_SIDE, stageHeight)
  return {
    x: within(rect.x, 0, Math.max(0, stageWidth - width)),
    y: within(rect.y, 0, Math.max(0, stageHeight - height)),
    width,
    height,
  }
}

function clampToPicture(rect: CropBox, picture: CropBox): CropBox {
  // Where the picture is thinner than the least side, the cut keeps 48 and juts out: a picture 20
  // wide at x 190 gets a cut from 162 to 210.
  const width = within(rect.width, LEAST_SIDE, Math.max(LEAST_SIDE, picture.width))
  const height = within(rect.height, LEAST_SIDE, Math.max(LEAST_SIDE, picture.height))
  return {
    x: within(rect.x, picture.x, picture.x + picture.width - width),
    y: within(rect.y, picture.y, picture.y + picture.height - height),
    width,
    height,
  }
}

function squareOf({ x, y, width, height }: CropBox, stage: Stage): CropBox {
  // The square takes the shorter side and keeps the middle: 200×120 at x 100 becomes 120×120 at x
  // 140.
  const side = within(Math.min(width, height), LEAST_SIDE, Math.min(stage.stageWidth, stage.stageHeight))
  return clampToStage(
    { x: x + (width - side) / 2, y: y + (height - side) / 2, width: side, height: side },
    stage,
  )
}
