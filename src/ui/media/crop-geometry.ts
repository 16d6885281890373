export interface CropTransform {
  /** 1 just covers the frame. */
  scaleFactor: number
  /** From the frame's centre to the photo's, in px of the screen. */
  offsetX: number
  offsetY: number
}

export interface CropState {
  imageWidth: number
  imageHeight: number
  stageWidth: number
  stageHeight: number
  /** Width by height of the frame. */
  aspectRatio: number
  /** Share of the stage that stays free on each side of the frame. */
  marginRatio: number
  imageTransform: CropTransform
}

export interface CropBox {
  x: number
  y: number
  width: number
  height: number
}

const MAX_SCALE = 6
const MARGIN_RATIO = 0.08

const clamp = (value: number, low: number, high: number): number => Math.min(high, Math.max(low, value))
const positive = (value: number): number => (value > 0 ? value : 1)

export function createCropState(
  state: Omit<CropState, 'imageTransform' | 'marginRatio'> & { marginRatio?: number },
): CropState {
  const marginRatio = Number.isFinite(state.marginRatio) ? Number(state.marginRatio) : MARGIN_RATIO
  const imageTransform = { scaleFactor: 1, offsetX: 0, offsetY: 0 }
  return reconcileCropState({ ...state, marginRatio, imageTransform })
}

/** Moves the photo back to where it covers the whole frame; run after every change. */
export function reconcileCropState(state: CropState): CropState {
  const frame = cropFrame(state)
  const { offsetX, offsetY } = state.imageTransform
  const scaleFactor = clamp(state.imageTransform.scaleFactor, 1, MAX_SCALE)
  const scale = coverScale(state) * scaleFactor
  const roomX = Math.max(0, (state.imageWidth * scale - frame.width) / 2)
  const roomY = Math.max(0, (state.imageHeight * scale - frame.height) / 2)
  return {
    ...state,
    imageTransform: {
      scaleFactor,
      offsetX: clamp(offsetX, -roomX, roomX),
      offsetY: clamp(offsetY, -roomY, roomY),
    },
  }
}

/** The largest frame of its shape that leaves the margins free, in the middle of the stage. */
export function cropFrame({ stageWidth, stageHeight, aspectRatio, marginRatio }: CropState): CropBox {
  const ratio = positive(aspectRatio)
  const free = 1 - 2 * marginRatio
  const width = Math.min(stageWidth * free, stageHeight * free * ratio)
  const height = width / ratio
  return { x: (stageWidth - width) / 2, y: (stageHeight - height) / 2, width, height }
}

/** Screen px per photo px at which the photo just covers the frame. */
export function coverScale(state: CropState): number {
  const frame = cropFrame(state)
  const { imageWidth, imageHeight } = state
  if (Math.min(imageWidth, imageHeight, frame.width, frame.height) <= 0) return 1
  return Math.max(frame.width / imageWidth, frame.height / imageHeight)
}

/** Where the photo lies on the stage. */
export function displayedPhoto(state: CropState): CropBox {
  const frame = cropFrame(state)
  const { scaleFactor, offsetX, offsetY } = state.imageTransform
  const scale = coverScale(state) * clamp(scaleFactor, 1, MAX_SCALE)
  const width = state.imageWidth * scale
  const height = state.imageHeight * scale
  return {
    x: frame.x + (frame.width - width) / 2 + offsetX,
    y: frame.y + (frame.height - height) / 2 + offsetY,
    width,
    height,
  }
}

/** The framed part, in px of the photo. */
export function framedPart(state: CropState): CropBox {
  const frame = cropFrame(state)
  const photo = displayedPhoto(state)
  const scale = photo.width / state.imageWidth
  const horizontal = within((frame.x - photo.x) / scale, frame.width / scale, state.imageWidth)
  const vertical = within((frame.y - photo.y) / scale, frame.height / scale, state.imageHeight)
  return { x: horizontal.start, width: horizontal.length, y: vertical.start, height: vertical.length }
}

function within(from: number, length: number, size: number): { start: number; length: number } {
  const start = clamp(from, 0, size)
  return { start, length: clamp(length - (start - from), 0, size - start) }
}
