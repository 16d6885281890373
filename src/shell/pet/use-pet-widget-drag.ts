/*
 * Places the pet in its layer, lets a pointer drag it and sends it to the nearer side on release.
 * At rest its place is `side` and `top`; during a drag dragLeft takes over from side, and a null
 * there at release means a tap. A chosen place is stored per user, and from then on giveWay leaves
 * the pet alone. The window listeners live from press to release, the observer until the scope
 * ends.
 */
import { computed, onMounted, onScopeDispose, ref, watch, type Ref } from 'vue'
import { freeTop } from './free-place'
import {
  clampToContainer,
  defaultTop,
  PET_SIZE,
  readPetPosition,
  sideOf,
  storePetPosition,
  type PetWidgetPosition,
} from './pet-position'

const DRAG_FROM_PX = 4
const EDGE_PX = 16

interface Press {
  pointerId: number
  startX: number
  startY: number
  container: DOMRect
}

/** Follows the finger over the whole phone and comes to rest at an edge; a short press is a tap. */
export function usePetWidgetDrag(
  layer: Readonly<Ref<HTMLElement | null>>,
  { getUserId, onTap }: { getUserId: () => string; onTap: () => void },
) {
  const side = ref<PetWidgetPosition['side']>('right')
  const top = ref(0)
  /** From the container's left, while it is dragged. */
  const dragLeft = ref<number | null>(null)
  let press: Press | null = null
  let frame = 0
  let isPlaced = false

  const wrapStyle = computed(() => ({
    top: `${top.value}px`,
    ...(dragLeft.value === null ? { [side.value]: `${EDGE_PX}px` } : { left: `${dragLeft.value}px` }),
  }))

  function place(): void {
    const height = layer.value?.clientHeight ?? 0
    // A layer without height cannot be measured; isPlaced stays false, and the observer tries
    // again once the size changes.
    if (!height) return
    const stored = readPetPosition(getUserId())
    if (stored) side.value = stored.side
    // For a user without a stored place, a pet that already stands somewhere stays there. A stored
    // y of 900 in a height of 800 becomes 736.
    if (stored || !isPlaced) top.value = stored ? clampToContainer(stored.y, height) : defaultTop(height)
    isPlaced = true
  }

  const observer = new ResizeObserver(() => {
    if (!isPlaced) place()
    else if (layer.value) top.value = clampToContainer(top.value, layer.value.clientHeight)
  })
  onMounted(() => {
    place()
    if (layer.value) observer.observe(layer.value)
  })
  watch(getUserId, place)

  /** As long as nobody has chosen its place, it steps aside for the buttons of the page below. */
  function giveWay(): void {
    const element = layer.value
    if (!element || !isPlaced || press || readPetPosition(getUserId())) return
    const former = top.value
    top.value = freeTop(element, defaultTop(element.clientHeight), EDGE_PX)
    if (top.value === former || matchMedia('(prefers-reduced-motion: reduce)').matches) return
    // The new top holds at once and the animation starts from the old one: going from 656 to 600,
    // it begins 56 px lower and slides up.
    const way = [{ transform: `translateY(${former - top.value}px)` }, { transform: 'none' }]
    element.firstElementChild?.animate(way, { duration: 260, easing: 'ease-out' })
  }

  function onPointerDown(event: PointerEvent): void {
    if (press || !layer.value || (event.pointerType === 'mouse' && event.button !== 0)) return
    const { pointerId, clientX: startX, clientY: startY } = event
    press = { pointerId, startX, startY, container: layer.value.getBoundingClientRect() }
    // On window, so the drag goes on outside the pet; not passive, because onMove calls
    // preventDefault.
    window.addEventListener('pointermove', onMove, { passive: false })
    window.addEventListener('pointerup', onRelease)
    window.addEventListener('pointercancel', onRelease)
  }

  function onMove(event: PointerEvent): void {
    if (event.pointerId !== press?.pointerId) return
    const { startX, startY, container } = press
    const { clientX, clientY } = event
    // Applies until the drag has begun: 2 by 3 px is a way of 3.6 and still a tap, 3 by 3 is 4.2
    // and a drag. Coming back to the start later does not undo it.
    if (dragLeft.value === null && Math.hypot(clientX - startX, clientY - startY) < DRAG_FROM_PX) return
    event.preventDefault()
    cancelAnimationFrame(frame)
    const left = clampToContainer(clientX - container.left - PET_SIZE / 2, container.width)
    const y = clampToContainer(clientY - container.top - PET_SIZE / 2, container.height)
    // Set at once and not in the frame, so that a release before the first frame still counts as a
    // drag.
    dragLeft.value ??= left
    frame = requestAnimationFrame(() => {
      dragLeft.value = left
      top.value = y
    })
  }

  function onRelease(event: PointerEvent): void {
    if (event.pointerId !== press?.pointerId) return
    const { width } = press.container
    release()
    if (dragLeft.value === null) {
      if (event.type === 'pointerup') onTap()
      return
    }
    side.value = sideOf(dragLeft.value, width)
    dragLeft.value = null
    storePetPosition(getUserId(), { side: side.value, y: top.value })
  }

  function release(): void {
    press = null
    cancelAnimationFrame(frame)
    window.removeEventListener('pointermove', onMove)
    window.removeEventListener('pointerup', onRelease)
    window.removeEventListener('pointercancel', onRelease)
  }

  onScopeDispose(() => {
    release()
    observer.disconnect()
  })

  return { wrapStyle, side, isDragging: computed(() => dragLeft.value !== null), onPointerDown, giveWay }
}
