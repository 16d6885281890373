/*
 * Keeps the crop state of one picture in step with its stage, the gestures and the crop mode.
 * Outside crop mode gestures change a preview transform; entering makes a working state from the
 * cut made before or from the preview, and that state takes all changes until it is confirmed or
 * dropped. What is shown is the working state, else the committed one, else the uncut picture. The
 * stage has to be measured before gestures or crop mode can begin.
 */
import { computed, onBeforeUnmount, onMounted, ref, shallowRef, watch, type Ref } from 'vue'
import type { CropTransform } from '@/ui/media/crop-geometry'
import { usePanAndPinch } from '@/ui/media/use-pan-and-pinch'
import {
  initialCropState,
  moveCropRect,
  normalizeCropState,
  rescaleCropState,
  resizeCropRect,
  type CropHandle,
  type StickerCropState,
} from './crop-state'

interface StickerCropOptions {
  stage: Readonly<Ref<HTMLElement | null>>
  picture: () => { url: string; imageWidth: number; imageHeight: number }
}

const untouched = (): CropTransform => ({ scaleFactor: 1, offsetX: 0, offsetY: 0 })

/** The picture on its stage: looked at, cut out in crop mode, or shown with the cut that was made. */
export function useStickerCrop({ stage, picture }: StickerCropOptions) {
  const stageSize = shallowRef({ stageWidth: 0, stageHeight: 0 })
  const committed = shallowRef<StickerCropState | null>(null)
  /** Only in crop mode. */
  const working = shallowRef<StickerCropState | null>(null)
  // The state at entering crop mode, to which `restore` goes back.
  const atStart = shallowRef<StickerCropState | null>(null)
  /** Of the picture while nothing is cut. */
  const preview = shallowRef(untouched())
  const hasChanges = ref(false)

  const hasStage = computed(() => stageSize.value.stageWidth > 0 && stageSize.value.stageHeight > 0)
  const uncut = computed(() => {
    const { imageWidth, imageHeight } = picture()
    // The preview is stored as the gesture gave it; its limits are applied here, each time the
    // stage, the picture or the preview changes.
    return initialCropState({ imageWidth, imageHeight, ...stageSize.value }, preview.value)
  })
  const shown = computed(() => working.value ?? committed.value ?? uncut.value)

  function measure(): void {
    const { clientWidth: stageWidth = 0, clientHeight: stageHeight = 0 } = stage.value ?? {}
    // Hidden for a moment: what was cut stays as it is.
    if (!stageWidth || !stageHeight) return
    stageSize.value = { stageWidth, stageHeight }
    // The starting state is rescaled too, or restoring after a change of size would bring back a
    // cut for the old stage.
    for (const state of [working, atStart, committed]) {
      if (state.value) state.value = rescaleCropState(state.value, stageSize.value)
    }
  }

  const resizing = new ResizeObserver(measure)
  onMounted(() => {
    measure()
    if (stage.value) resizing.observe(stage.value)
  })
  onBeforeUnmount(() => resizing.disconnect())

  watch(
    () => Object.values(picture()).join(),
    () => {
      committed.value = working.value = atStart.value = null
      preview.value = untouched()
      hasChanges.value = false
    },
  )

  const gestures = usePanAndPinch({
    // What is cut lies still until it is cut again.
    isLocked: () => !hasStage.value || (!working.value && committed.value !== null),
    read() {
      // Gestures start from the clamped transform that is on the screen.
      const { scaleFactor, offsetX, offsetY } = shown.value.imageTransform
      return { scale: scaleFactor, x: offsetX, y: offsetY }
    },
    change({ scale, x, y }) {
      const before = working.value?.imageTransform ?? preview.value
      const imageTransform = {
        scaleFactor: Math.max(1, scale ?? before.scaleFactor),
        offsetX: x ?? before.offsetX,
        offsetY: y ?? before.offsetY,
      }
      if (working.value) working.value = normalizeCropState({ ...working.value, imageTransform })
      else preview.value = imageTransform
      hasChanges.value = true
    },
  })

  /** One finger on the frame moves or resizes it; a second one makes it a pinch. */
  function grab(event: PointerEvent, handle?: CropHandle): void {
    const state = working.value
    // Other mouse buttons than the main one don't grab.
    if (!state || event.button) return
    // The distances count from where the pointer came down, so they are added to the box of that
    // moment. Added to the current box they would pile up: 10 px, then 15, would move it by 25.
    const { cropRect: start } = state
    gestures.onPointerdown(event, (dx, dy) => {
      // Crop mode may have ended while the finger was still down.
      if (!working.value) return
      const cropRect = handle
        ? resizeCropRect(start, handle, dx, dy, working.value)
        : moveCropRect(start, dx, dy, working.value)
      working.value = normalizeCropState({ ...working.value, cropRect })
    })
  }

  function leave(): void {
    // The committed cut and the preview aren't touched, so after a cancel the view from before is
    // shown again.
    working.value = atStart.value = null
  }

  return {
    shown,
    committed,
    isCropping: computed(() => working.value !== null),
    hasChanges,
    gestures,
    grab,
    enter(): void {
      if (!hasStage.value) return
      // The cut made before is taken up again; without one, the first cut is laid on the picture
      // as it was zoomed.
      working.value = normalizeCropState({ ...(committed.value ?? uncut.value), ...stageSize.value })
      atStart.value = working.value
    },
    toggleSquare(): void {
      if (!working.value) return
      working.value = normalizeCropState({ ...working.value, squareLocked: !working.value.squareLocked })
      hasChanges.value = true
    },
    restore: () => void (working.value = atStart.value),
    cancel: leave,
    confirm(): void {
      // Must come before `leave`, which clears the working state. Call it only in crop mode:
      // without a working state the committed cut would be replaced by null.
      committed.value = working.value
      hasChanges.value = true
      leave()
    },
  }
}
