/*
 * Keeps one crop state and derives the inline styles of the frame and the photo from it. Measuring
 * the stage creates the state; later sizes and finger moves are merged into it and pass through
 * reconcileCropState before it is replaced. While the state is null, gestures are locked and both
 * styles are empty.
 */
import { computed, onBeforeUnmount, onMounted, shallowRef, watch, type Ref } from 'vue'
import {
  coverScale,
  createCropState,
  cropFrame,
  displayedPhoto,
  reconcileCropState,
  type CropState,
} from './crop-geometry'
import { usePanAndPinch } from './use-pan-and-pinch'

interface CropPhotoOptions {
  stage: Readonly<Ref<HTMLElement | null>>
  photo: () => Pick<CropState, 'imageWidth' | 'imageHeight' | 'aspectRatio'>
  isLocked: () => boolean
}

const px = (value: number): string => `${value}px`

/** The photo behind its frame: laid out on the stage, moved by fingers, never leaving the frame uncovered. */
export function useCropPhoto({ stage, photo, isLocked }: CropPhotoOptions) {
  const state = shallowRef<CropState | null>(null)

  function layOut(): void {
    const { clientWidth: stageWidth = 0, clientHeight: stageHeight = 0 } = stage.value ?? {}
    // A missing stage or one without a size leaves the state as it was, since no scale can be
    // worked out from zero.
    if (!stageWidth || !stageHeight) return
    const sizes = { ...photo(), stageWidth, stageHeight }
    // The new sizes are spread last and win over the old ones, while the user's imageTransform is
    // carried over from the old state.
    state.value = state.value ? reconcileCropState({ ...state.value, ...sizes }) : createCropState(sizes)
  }

  const resizing = new ResizeObserver(layOut)
  onMounted(() => {
    layOut()
    if (stage.value) resizing.observe(stage.value)
  })
  onBeforeUnmount(() => resizing.disconnect())
  // Joined to one string, so a getter that returns a new object with equal numbers does not reset
  // the crop.
  watch(
    () => Object.values(photo()).join(),
    () => {
      // Without this, layOut would reconcile and the new photo would inherit the zoom and offset
      // of the last one.
      state.value = null
      layOut()
    },
  )

  const gestures = usePanAndPinch({
    isLocked: () => isLocked() || !state.value,
    read() {
      const { scaleFactor = 1, offsetX = 0, offsetY = 0 } = state.value?.imageTransform ?? {}
      return { scale: scaleFactor, x: offsetX, y: offsetY }
    },
    change({ scale, x, y }) {
      if (!state.value) return
      const before = state.value.imageTransform
      const imageTransform = {
        scaleFactor: scale ?? before.scaleFactor,
        offsetX: x ?? before.offsetX,
        offsetY: y ?? before.offsetY,
      }
      // Replaced as a whole, because a shallowRef does not notice changes inside its value.
      state.value = reconcileCropState({ ...state.value, imageTransform })
    },
  })

  const frameStyle = computed(() => {
    if (!state.value) return {}
    const { x, y, width, height } = cropFrame(state.value)
    return { left: px(x), top: px(y), width: px(width), height: px(height) }
  })

  /** Laid out once, at the size that covers the frame; fingers only change the transform. */
  const photoStyle = computed(() => {
    if (!state.value) return {}
    const { imageWidth, imageHeight, imageTransform } = state.value
    const scale = coverScale(state.value)
    const { x, y } = displayedPhoto(state.value)
    return {
      width: px(imageWidth * scale),
      height: px(imageHeight * scale),
      transform: `translate(${x}px, ${y}px) scale(${imageTransform.scaleFactor})`,
    }
  })

  return { state, gestures, frameStyle, photoStyle }
}
