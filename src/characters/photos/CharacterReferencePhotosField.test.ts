import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { pickImages } from '@/ui/media/pick-images'
import CharacterReferencePhotosField from './CharacterReferencePhotosField.vue'

vi.mock('@/ui/media/pick-images', () => ({ pickImages: vi.fn(async () => []) }))

const photosOf = (keys: string) => [...keys].map((objectKey) => ({ objectKey, url: `/${objectKey}` }))

function field(keys: string, photoMax: number, given: object = {}) {
  const props = { items: photosOf(keys), photoMax, ready: true, uploading: false, ...given }
  const wrapper = mount(CharacterReferencePhotosField, { props, attachTo: document.body })
  const cells = () => wrapper.findAll('.cell')
  // Each cell is 100 px wide, all in one row.
  cells().forEach(({ element }, index) => {
    element.getBoundingClientRect = () => new DOMRect(index * 100, 0, 100, 100)
    element.setPointerCapture = () => undefined
  })
  const point = (type: string, x: number) =>
    new PointerEvent(type, { clientX: x, clientY: 50, pointerId: 1, isPrimary: true, bubbles: true })
  return {
    wrapper,
    cells,
    press: (index: number) => cells()[index]!.element.dispatchEvent(point('pointerdown', index * 100 + 50)),
    move: (x: number) => window.dispatchEvent(point('pointermove', x)),
    release: (x: number) => window.dispatchEvent(point('pointerup', x)),
    reorders: () => wrapper.emitted('reorder')?.map(([change]) => change),
    isSheetOpen: () => !!document.querySelector('.cw-action-sheet-content'),
  }
}

beforeEach(() => vi.useFakeTimers())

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

test('the picker offers no more than there is room for', async () => {
  const { cells } = field('ab', 3)
  await cells()[2]!.trigger('click')
  expect(pickImages).toHaveBeenCalledWith(expect.objectContaining({ limit: 1, truncateToLimit: true }))
})

test('a long press lifts a photo, which stays where it is let go', async () => {
  const { press, move, release, reorders, cells, isSheetOpen } = field('abc', 5)
  press(0)
  vi.advanceTimersByTime(500)
  move(460)
  release(460)
  await cells()[0]!.trigger('click')
  expect([reorders(), isSheetOpen()]).toEqual([[{ fromIndex: 0, toIndex: 2 }], false])

  vi.runAllTimers()
  await cells()[0]!.trigger('click')
  expect(isSheetOpen()).toBe(true)
})

test('a finger that scrolls lifts nothing, and an upload puts a lifted photo back', async () => {
  const { press, move, release, reorders, wrapper } = field('abc', 5)
  press(0)
  move(59)
  vi.advanceTimersByTime(500)
  move(250)
  release(250)

  press(0)
  vi.advanceTimersByTime(500)
  move(250)
  await wrapper.setProps({ uploading: true })
  release(250)
  expect(reorders()).toBeUndefined()
})
