/*
 * Mounts the photo field on a real draft and drives it with pointer events and fake timers.
 * `field` gives the cells a made-up layout and returns the gestures, so a test can say where a
 * finger goes and read the order back as letters.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import CharacterReferencePhotosField from './CharacterReferencePhotosField.vue'
import { useReferencePhotoDraft } from './use-reference-photo-draft'

vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => ({}) }))

/**
 * One letter is one photo: 'abc' gives the keys a, b and c.
 */
const photosOf = (keys: string) => [...keys].map((objectKey) => ({ objectKey, url: `/${objectKey}` }))

function field(keys: string, photoMax: number, given: object = {}) {
  const photos = useReferencePhotoDraft({ items: shallowRef(photosOf(keys)), generation: () => 0 })
  photos.photoMax.value = photoMax
  photos.ready.value = true
  const props = { photos, ...given }
  const wrapper = mount(CharacterReferencePhotosField, { props, attachTo: document.body })
  const cells = () => wrapper.findAll('.cell')
  // Each cell is 100 px wide, all in one row.
  cells().forEach(({ element }, index) => {
    element.getBoundingClientRect = () => new DOMRect(index * 100, 0, 100, 100)
    // Dispatched events have no active pointer behind them to capture.
    element.setPointerCapture = () => undefined
  })
  const point = (type: string, x: number) =>
    new PointerEvent(type, { clientX: x, clientY: 50, pointerId: 1, isPrimary: true, bubbles: true })
  return {
    wrapper,
    cells,
    // Presses the middle of a cell: 50 for the first, 150 for the second.
    press: (index: number) => cells()[index]!.element.dispatchEvent(point('pointerdown', index * 100 + 50)),
    move: (x: number) => window.dispatchEvent(point('pointermove', x)),
    release: (x: number) => window.dispatchEvent(point('pointerup', x)),
    order: () => photos.items.value.map(({ objectKey }) => objectKey).join(''),
    isSheetOpen: () => !!document.querySelector('.cw-action-sheet-content'),
  }
}

beforeEach(() => vi.useFakeTimers())

// With `quota` the free places fill up to the limit, but 3 photos of 2 all stay. With `one` a
// single free place follows, and none once 4 of 4 are there.
test.each([
  ['a', 4, 'quota', 4],
  ['abc', 2, 'quota', 3],
  ['a', 4, 'one', 2],
  ['', 0, 'one', 0],
  ['abcd', 4, 'one', 4],
])('photos "%s" of %i with places "%s" fill %i cells', (keys, photoMax, slots, count) => {
  const { wrapper, cells } = field(keys, photoMax, { slots })
  expect(cells()).toHaveLength(count)
  expect(wrapper.text().includes('当前不能添加照片。')).toBe(count === 0)
})

test('a long press lifts a photo, which stays where it is let go', async () => {
  const { press, move, release, order, cells, isSheetOpen } = field('abc', 5)
  press(0)
  vi.advanceTimersByTime(500)
  move(460)
  release(460)
  // The click that follows a drop must not open the photo's sheet; once the timers have run, a
  // click does.
  await cells()[0]!.trigger('click')
  expect([order(), isSheetOpen()]).toEqual(['bca', false])

  vi.runAllTimers()
  await cells()[0]!.trigger('click')
  expect(isSheetOpen()).toBe(true)
})

test('a finger that scrolls lifts nothing, and a busy screen puts a lifted photo back', async () => {
  const { press, move, release, order, wrapper } = field('abc', 5)
  press(0)
  // Nine pixels from the press at 50, before the 500 ms are over, already count as scrolling.
  move(59)
  vi.advanceTimersByTime(500)
  move(250)
  release(250)

  press(0)
  vi.advanceTimersByTime(500)
  move(250)
  await wrapper.setProps({ disabled: true })
  release(250)
  expect(order()).toBe('abc')
})
