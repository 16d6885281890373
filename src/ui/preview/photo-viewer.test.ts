/*
 * Drives the fullscreen viewer with made-up touches under fake timers and reads the result from
 * its styles and emitted events. The stage transform shows the paging, the frame transform the
 * zoom and pan of the photo. `send` builds the raw events, and `drag`, `tap` and `pinch` put
 * gestures together from them; `drag` and `pinch` leave the fingers down, so a test can look at
 * the middle of a gesture before it sends `touchend`.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import CwFullscreenPhotoPreview from './CwFullscreenPhotoPreview.vue'

type Point = [x: number, y: number]

/**
 * Its centre, (200, 400), is where `tap` falls by default and where `pinch` is centred, so such a
 * zoom moves the photo nowhere.
 */
const STAGE = { width: 400, height: 800 }
/**
 * Hoisted, because the mock below is moved above the imports; a test switches it through the
 * object.
 */
const reduced = vi.hoisted(() => ({ motion: false }))
vi.mock('@/platform/display/reduced-motion', () => ({ prefersReducedMotion: () => reduced.motion }))

let viewer: ReturnType<typeof open>

function open(props: object = {}) {
  const items = ['a', 'b', 'c'].map((id) => ({ id, src: `/${id}.jpg` }))
  return mount(CwFullscreenPhotoPreview, {
    props: {
      items,
      currentId: 'b',
      'onUpdate:currentId': (currentId: string) => viewer.setProps({ currentId }),
      ...props,
    },
    slots: { default: '<button data-preview-chrome>menu</button>' },
    attachTo: document.body,
  })
}

const find = (name: string) => document.querySelector<HTMLElement>(`.chat-image-preview-${name}`)
const transforms = () => [find('stage')?.style.transform, find('frame')?.style.transform]

beforeEach(() => {
  vi.useFakeTimers()
  reduced.motion = false
  // Nothing is laid out here: the photo is as wide as the stage, and half as high.
  const size = (name: string, stage: number, photo: number) =>
    vi.spyOn(HTMLElement.prototype, name as 'clientWidth', 'get').mockImplementation(function (
      this: Element,
    ) {
      return this.matches('img') ? photo : stage
    })
  for (const name of ['clientWidth', 'offsetWidth']) size(name, STAGE.width, STAGE.width)
  // The photo is 400 by 400, so at scale 2 it just fills the height and has no room to move up or
  // down.
  for (const name of ['clientHeight', 'offsetHeight']) size(name, STAGE.height, STAGE.height / 2)
  viewer = open()
  // Vue takes no click in the same millisecond in which it drew what is clicked.
  vi.advanceTimersByTime(5)
  return () => {
    viewer.unmount()
    vi.useRealTimers()
  }
})

/**
 * For `touchend`, `points` are the fingers still down and `lifted` those that left. A finger's id
 * is its place in the list, so the first one is the same finger from event to event.
 */
function send(type: string, points: Point[], lifted: Point[] = []): Event {
  const touches = (list: Point[]) =>
    list.map(([clientX, clientY], identifier) => ({ identifier, clientX, clientY }))
  const event = Object.assign(new Event(type, { bubbles: true, cancelable: true }), {
    touches: touches(points),
    changedTouches: touches(type === 'touchend' ? lifted : points),
  })
  find('stage')?.dispatchEvent(event)
  return event
}

function drag(from: Point, to: Point): void {
  send('touchstart', [from])
  send('touchmove', [to])
}

async function tap(point: Point = [200, 400]): Promise<void> {
  send('touchstart', [point])
  send('touchend', [], [point])
  // Touches made by script bring no click of their own, so it is sent by hand.
  find('stage')?.click()
  await nextTick()
}

/**
 * The numbers are distances between the fingers: from 50 to 100 doubles the scale.
 */
async function pinch(from: number, to: number): Promise<void> {
  const fingers = (spread: number): Point[] => [
    [200 - spread / 2, 400],
    [200 + spread / 2, 400],
  ]
  send('touchstart', fingers(from))
  send('touchmove', fingers(to))
  await nextTick()
}

test('a swipe turns the page; at the edge the photo resists and comes back', async () => {
  drag([300, 400], [200, 390])
  await nextTick()
  expect(transforms()[0]).toBe('translateX(-100px)')
  send('touchend', [], [[200, 390]])
  await vi.advanceTimersByTimeAsync(200)
  expect(viewer.props('currentId')).toBe('c')
  drag([300, 400], [200, 400])
  await nextTick()
  // Nothing follows `c`, so the photo gives way by only 35 of the 100 pixels.
  expect(transforms()[0]).toBe('translateX(-35px)')
  send('touchend', [], [[200, 400]])
  await vi.advanceTimersByTimeAsync(200)
  // One update in all: the pull at the edge has asked for no other page.
  expect([transforms()[0], viewer.emitted('update:currentId')]).toEqual(['translateX(0px)', [['c']]])

  reduced.motion = true
  drag([100, 400], [200, 400])
  send('touchend', [], [[200, 400]])
  // With reduced motion no time has to pass before the page changes.
  await nextTick()
  expect(viewer.props('currentId')).toBe('b')
})

test('two fingers zoom up to four times; the click after them does nothing, a new tap does', async () => {
  await pinch(50, 100)
  expect(transforms()[1]).toBe('translate(0px, 0px) scale(2)')
  // While zoomed, only the photo itself is drawn, without its neighbours.
  expect(document.querySelectorAll('.chat-image-preview-slot')).toHaveLength(1)
  await pinch(50, 400)
  // The second pinch starts at scale 2 and asks for 2 × 400 / 50 = 16, which is held at 4.
  expect(transforms()[1]).toContain('scale(4)')
  expect(send('touchend', [], [[100, 400]]).defaultPrevented).toBe(true)
  // The click that may follow a pinch; half a second later the viewer must still be open.
  find('stage')?.click()
  await vi.advanceTimersByTimeAsync(500)
  expect(viewer.emitted('close')).toBeUndefined()

  drag([300, 400], [100, 400])
  send('touchend', [], [[100, 400]])
  await nextTick()
  // One finger now moves the photo and not the page. At scale 4 it may go (1600 − 400) / 2 = 600
  // pixels to a side, so the 200 are kept whole.
  expect(transforms()).toEqual(['translateX(0px)', 'translate(-200px, 0px) scale(4)'])
  await pinch(100, 20)
  // 4 × 20 / 100 would be 0.8, but nothing gets smaller than 1.
  expect(transforms()[1]).toBe('translate(0px, 0px) scale(1)')
  send('touchend', [], [[200, 400]])
  await vi.advanceTimersByTimeAsync(500)
  await tap()
  await vi.advanceTimersByTimeAsync(280)
  expect(viewer.emitted('close')).toHaveLength(1)
})

test('a finger that comes back zooms the photo in the middle, wherever the other has drawn it', async () => {
  await pinch(100, 100)
  // The finger at 150 stays down, and its move to 250 then draws the page 100 pixels along.
  send('touchend', [[150, 400]], [[250, 400]])
  send('touchmove', [[250, 400]])
  await nextTick()
  expect(transforms()[0]).toBe('translateX(100px)')
  await pinch(100, 200)
  // The second finger ends the paging: the stage returns to 0 before the zoom counts.
  expect(transforms()).toEqual(['translateX(0px)', 'translate(0px, 0px) scale(2)'])
})

test('two quick taps zoom where they fall, slow ones close', async () => {
  await tap([100, 400])
  await vi.advanceTimersByTimeAsync(250)
  await tap([120, 410])
  // The second tap sets the spot: 120 lies 80 left of the centre, and doubling around it moves the
  // photo 80 to the right. Its 10 pixels below the centre are lost, as there is no room in height.
  expect(transforms()[1]).toBe('translate(80px, 0px) scale(2)')
  await vi.advanceTimersByTimeAsync(1000)
  // A double tap must also cancel the closing that the first tap was waiting for.
  expect(viewer.emitted('close')).toBeUndefined()
  await viewer.setProps({ currentId: 'a' })
  // Another photo starts without the zoom of the last.
  expect(transforms()[1]).toBe('translate(0px, 0px) scale(1)')
  await tap()
  await vi.advanceTimersByTimeAsync(300)
  expect(viewer.emitted('close')).toHaveLength(1)
})

test('holding opens the menu, and then a tap beside it closes only the menu', async () => {
  send('touchstart', [[200, 400]])
  await vi.advanceTimersByTimeAsync(500)
  // The viewer only reports the long press; opening the sheet is up to the parent, played here by
  // the test.
  await viewer.setProps({ sheetOpen: true })
  send('touchend', [], [[200, 400]])
  await tap()
  await vi.advanceTimersByTimeAsync(500)
  const { longpress, openingFingerUp, dismissSheet, close } = viewer.emitted()
  expect([longpress, openingFingerUp, dismissSheet, close]).toEqual([[[]], [[]], [[]], undefined])
  // A click on an element marked as chrome isn't one beside the menu, so the count stays at one.
  document.querySelector<HTMLElement>('[data-preview-chrome]')?.click()
  expect(viewer.emitted('dismissSheet')).toHaveLength(1)
})

test('pulled down far enough the photo goes back into its thumbnail', async () => {
  const box = { left: 0, top: 100, width: 40, height: 40 }
  await viewer.setProps({ closeTo: () => box })
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 200, 400, 400))
  // 60 pixels are too few and the photo springs back; the 200 further down are enough.
  drag([200, 300], [200, 360])
  send('touchend', [], [[200, 360]])
  await nextTick()
  expect(transforms()[1]).toBe('translate(0px, 0px) scale(1)')
  drag([200, 300], [200, 500])
  send('touchend', [], [[200, 500]])
  await nextTick()
  // The collapse is seen first, and `close` comes only when its time is over.
  expect(document.querySelector('.is-collapsing')).not.toBeNull()
  await vi.advanceTimersByTimeAsync(280)
  expect(viewer.emitted('close')).toHaveLength(1)
})
