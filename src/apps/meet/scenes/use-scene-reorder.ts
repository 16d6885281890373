/*
 * Reorders a list by long press and drag. press records the pointer and starts a timer; if the
 * finger stays near its start, begin opens the drag and step then runs once a frame, scrolling the
 * list, moving the row within scenes and keeping it under the finger. end stops everything and
 * saves a changed order, or puts the old one back when the pointer was cancelled. These steps
 * share one pointer record, so a single press is tracked at a time.
 */
import { nextTick, onBeforeUnmount, ref, type Ref } from 'vue'
import type { MeetScene } from '../data/meet-records'
import { dragAutoScrollStep, reorderDropIndex } from './drag-rules'

const LONG_PRESS_MS = 500
const TOLERANCE_PX = 10
const TAP_PAUSE_MS = 350

interface SceneReorderOptions {
  scenes: Ref<MeetScene[]>
  list: Readonly<Ref<HTMLElement | null>>
  isSaving: () => boolean
  save(sceneIds: string[]): void
}

/** A row that is held long enough follows the finger to its new place. */
export function useSceneReorder({ scenes, list, isSaving, save }: SceneReorderOptions) {
  const dragIndex = ref(-1)
  const offset = ref(0)
  let pointer: { id: number; startX: number; startY: number; y: number; index: number } | null = null
  let hasMoved = false
  let snapshot: MeetScene[] = []
  let grabOffset = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let frameId = 0
  let tapsAgainAt = 0
  let listening = new AbortController()

  const isDragging = (): boolean => dragIndex.value >= 0
  const rows = (): HTMLElement[] => [
    ...(list.value?.querySelectorAll<HTMLElement>('.scene-manage-row') ?? []),
  ]
  /** Where the row stands without the way that it has been moved by hand. */
  const topOf = (index: number): number => rows()[index]?.getBoundingClientRect().top ?? 0

  // Adds the gap between where the row is measured and where the finger holds it. The measured box
  // includes transforms, so once offset is applied as one, only the missing part is added: held 20
  // px below its top with the finger at 300, a row measured at 270 gets 10 more.
  const follow = (): void => {
    if (pointer && isDragging()) offset.value += pointer.y - grabOffset - topOf(dragIndex.value)
  }

  function begin(): void {
    if (!pointer || isDragging()) return
    grabOffset = pointer.y - topOf(pointer.index)
    offset.value = 0
    dragIndex.value = pointer.index
    frameId = requestAnimationFrame(step)
  }

  function step(): void {
    const view = list.value
    if (!pointer || !view || !isDragging()) return
    const { top, bottom } = view.getBoundingClientRect()
    // The largest scrollTop. The check for scrolling down leaves a pixel of slack, because
    // scrollTop can be fractional and stop just short of this.
    const most = view.scrollHeight - view.clientHeight
    const by = dragAutoScrollStep({
      pointerY: pointer.y,
      viewportTop: top,
      viewportBottom: bottom,
      canScrollUp: view.scrollTop > 0,
      canScrollDown: view.scrollTop < most - 1,
    })
    if (by) view.scrollTop = Math.min(most, Math.max(0, view.scrollTop + by))
    // Measured after scrolling, so the target fits what is on the screen now.
    const bounds = rows().map((row) => row.getBoundingClientRect())
    const target = reorderDropIndex(bounds, pointer.y, dragIndex.value)
    if (target === null || target === dragIndex.value) follow()
    else {
      const next = [...scenes.value]
      // The inner splice runs first and takes the row out, so target counts places among the
      // others, as reorderDropIndex does: moving 0 to 2 in a, b, c gives b, c, a.
      next.splice(target, 0, ...next.splice(dragIndex.value, 1))
      scenes.value = next
      dragIndex.value = target
      // The row stands in its new place only once Vue has rendered, so measuring it earlier would
      // give the old position.
      void nextTick(follow)
    }
    frameId = requestAnimationFrame(step)
  }

  function move(event: PointerEvent): void {
    if (event.pointerId !== pointer?.id) return
    if (isDragging()) {
      event.preventDefault()
      pointer.y = event.clientY
      return
    }
    if (hasMoved) return
    pointer.y = event.clientY
    const way = Math.hypot(event.clientX - pointer.startX, event.clientY - pointer.startY)
    if (way <= TOLERANCE_PX) return
    // The finger left its place before the press was long enough, so no drag will start. pointer
    // stays set until the finger is lifted, and that lift still pauses taps.
    hasMoved = true
    clearTimeout(timer)
  }

  function stop(): void {
    clearTimeout(timer)
    cancelAnimationFrame(frameId)
    listening.abort()
    pointer = null
    offset.value = 0
    dragIndex.value = -1
  }

  function end(event: PointerEvent): void {
    if (event.pointerId !== pointer?.id) return
    // Read before stop, which resets dragIndex.
    const wasDragging = isDragging()
    stop()
    if (wasDragging || hasMoved) tapsAgainAt = Date.now() + TAP_PAUSE_MS
    if (!wasDragging) return
    const idsOf = (list: MeetScene[]): string[] => list.map(({ sceneId }) => sceneId)
    const [before, now] = [idsOf(snapshot), idsOf(scenes.value)]
    const areSame = before.length === now.length && before.every((id) => now.includes(id))
    if (event.type === 'pointercancel') {
      // Put back only if the same places are still there; otherwise the old array would undo what
      // was added or removed during the drag.
      if (areSame) scenes.value = snapshot
    } else if (before.join() !== now.join()) save(now)
  }

  function press(event: PointerEvent, index: number): void {
    const isOtherButton = event.pointerType === 'mouse' && event.button !== 0
    const isAction = event.target instanceof Element && event.target.closest('.actions') !== null
    // A second finger finds pointer set and is ignored until the first one is lifted.
    if (isSaving() || isDragging() || isOtherButton || pointer || isAction) return
    const { pointerId: id, clientX: startX, clientY: startY } = event
    pointer = { id, startX, startY, y: startY, index }
    hasMoved = false
    // Keeping the reference is enough, because step puts a new array into scenes instead of
    // changing this one.
    snapshot = scenes.value
    // An aborted controller can't be used again, so each press needs its own.
    listening = new AbortController()
    const { signal } = listening
    window.addEventListener('pointermove', move, { passive: false, signal })
    window.addEventListener('pointerup', end, { signal })
    window.addEventListener('pointercancel', end, { signal })
    timer = setTimeout(begin, LONG_PRESS_MS)
  }

  onBeforeUnmount(stop)

  return {
    dragIndex,
    offset,
    press,
    isDragging,
    /** A drag's end isn't a tap. */
    takesTaps: (): boolean => !isDragging() && !isSaving() && Date.now() >= tapsAgainAt,
    /** The finger moves the row then, not the list. */
    holdScroll: (event: TouchEvent): void =>
      void (isDragging() && event.cancelable && event.preventDefault()),
  }
}
