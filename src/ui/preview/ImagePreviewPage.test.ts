/*
 * Mounts the preview page with a mocked shell navigation, whose `goBack` stands for closing, and
 * checks which photo is shown, what swipes and clicks do and how a failed photo is loaded again.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import ImagePreviewPage from './ImagePreviewPage.vue'

const goBack = vi.hoisted(() => vi.fn())
vi.mock('@/shell/navigation/use-shell-navigation', () => ({ useShellNavigation: () => ({ goBack }) }))

beforeEach(() => void goBack.mockClear())
const images = ['1.jpg', '2.jpg', '3.jpg']

// Blank entries in `images` don't count, so `src` steps in, and a single photo has no counter.
// Index 7 among three photos ends at the last, NaN at the first.
test.each([
  [{ images: [' ', ''], src: 'x.jpg' }, 'x.jpg', undefined],
  [{ images, initialIndex: 7 }, '3.jpg', '3/3'],
  [{ images, initialIndex: NaN }, '1.jpg', '1/3'],
])('%j shows %s', (props, src, counter) => {
  const page = mount(ImagePreviewPage, { props })
  expect(page.get('img').attributes('src')).toBe(src)
  expect(page.find('.counter').exists() ? page.get('.counter').text() : undefined).toBe(counter)
})

test('swipes turn pages and close nothing, even at the edge; anything else closes', async () => {
  const page = mount(ImagePreviewPage, { props: { images } })
  // Adds the click that a browser sends after a touch, so a swipe passes only if that click closes
  // nothing.
  const move = async (dx: number, dy: number) => {
    const touch = (x: number, y: number) => ({ changedTouches: [{ clientX: x, clientY: y }] })
    await page.trigger('touchstart', touch(200, 200))
    await page.trigger('touchend', touch(200 + dx, 200 + dy))
    await page.trigger('click')
    return page.get('.counter').text()
  }
  expect([await move(60, 0), await move(-60, 40), await move(-60, 0), goBack.mock.calls.length]).toEqual([
    '1/3',
    '2/3',
    '3/3',
    0,
  ])
  vi.setSystemTime(Date.now() + 400)
  // As far down as sideways is no swipe: the page stays and the click closes.
  expect(await move(-60, 60)).toBe('3/3')
  expect(goBack).toHaveBeenCalledTimes(1)
  vi.useRealTimers()
})

test('a photo that fails can be loaded again', async () => {
  const page = mount(ImagePreviewPage, { props: { src: 'x.jpg', showLoading: true } })
  expect(page.text()).toContain('正在加载…')
  const first = page.get('img').element
  await page.get('img').trigger('error')
  expect(page.text()).toContain('图片没有加载出来')
  await page.get('.retry').trigger('click')
  expect(page.text()).toContain('正在加载…')
  // A retry has to draw a new `img`, not keep the failed one.
  expect(page.get('img').element).not.toBe(first)
  await page.get('img').trigger('load')
  await nextTick()
  expect(page.find('.state').exists()).toBe(false)
  expect(goBack).not.toHaveBeenCalled()
})
