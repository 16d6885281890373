/*
 * Mounts the sticker panel in the document and works it as a finger would, with taps, long presses
 * and swipes. `open` gives it two single stickers and three packs, one of them switched off, and
 * passes the server actions as mocks that succeed unless a test replaces them. Fake timers carry
 * the long press. The last test checks the popover's position by itself, without a panel.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { globalToast } from '@/ui/toast/global-toast'
import type { Sticker, StickerPack } from '../data/sticker-records'
import { popoverAnchor } from './popover-anchor'
import WechatStickerPanel from './WechatStickerPanel.vue'

const sticker = (id: string): Sticker => ({
  id,
  title: id,
  semanticText: id,
  imageUrl: `/${id}.png`,
  mimeType: null,
  width: null,
  height: null,
  isAnimated: false,
})
/**
 * The pack's one sticker is named after it, so `mine` holds `mine-s`.
 */
const pack = (id: string, creatorType: StickerPack['creatorType'], enabled = true): StickerPack => ({
  id,
  title: id,
  description: '',
  coverStickerId: null,
  sortOrder: 0,
  creatorType,
  enabled,
  items: [{ id: `${id}-1`, packId: id, stickerId: `${id}-s`, sortOrder: 0, sticker: sticker(`${id}-s`) }],
})

/**
 * Makes a new mock each time, so the calls of one action are not counted for another.
 */
const work = () => vi.fn(() => Promise.resolve())

async function open(props: object = {}) {
  const panel = mount(WechatStickerPanel, {
    attachTo: document.body,
    props: {
      standaloneStickers: [sticker('own'), sticker('official')],
      userStandaloneStickers: [sticker('own')],
      packs: [pack('bun', 'official'), pack('mine', 'user'), pack('off', 'user', false)],
      loading: false,
      errorText: '',
      deleteUserPack: work(),
      deleteUserSticker: work(),
      moveStandaloneStickerToFront: work(),
      movePackStickerToFront: work(),
      setStickerPackEnabled: work(),
      canCreateStandaloneSticker: true,
      canCreateUserPack: true,
      panelOpen: true,
      ...props,
    },
  })
  const named = (name: string) => panel.get(`[aria-label="${name}"]`)
  return {
    panel,
    named,
    active: () => panel.get('[aria-selected="true"]').attributes('aria-label'),
    // Holds for 420 ms, then sends the release and the click that a browser fires after it. The
    // buttons are sought in the whole document; an empty list means that the popover offers none.
    async hold(name: string) {
      await named(name).trigger('pointerdown', { button: 0, isPrimary: true })
      vi.advanceTimersByTime(420)
      await nextTick()
      await named(name).trigger('pointerup')
      await named(name).trigger('click')
      return [...document.querySelectorAll<HTMLElement>('.wechat-sticker-popover button')]
    },
  }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  document.body.replaceChildren()
})

test('a tap sends; a long press shows the sticker, with more for its owner', async () => {
  const { panel, named, hold } = await open()
  await named('own').trigger('click')
  // A single sticker is sent with null as the second value.
  expect(panel.emitted('select')).toMatchObject([[{ id: 'standalone:own', stickerId: 'own' }, null]])
  // `official` is missing from the user's own stickers, so its preview has no buttons.
  expect(await hold('official')).toEqual([])
  await panel.setProps({ panelOpen: false })
  expect(document.querySelector('.wechat-sticker-popover')).toBeNull()
  await panel.setProps({ panelOpen: true })

  const [move, remove] = await hold('own')
  // Still one: the click that ends a long press must not send the sticker.
  expect(panel.emitted('select')).toHaveLength(1)
  move?.click()
  // Moving the clock by zero lets pending promises settle, after which the popover is gone.
  await vi.advanceTimersByTimeAsync(0)
  expect(panel.props('moveStandaloneStickerToFront')).toHaveBeenCalledWith('own')
  expect(remove?.isConnected).toBe(false)
  panel.unmount()
})

test('a failed change says why and leaves its question open', async () => {
  // The raw `Failed to fetch` must not reach the user; the panel shows its own text instead.
  const deleteUserSticker = vi.fn(() => Promise.reject(new TypeError('Failed to fetch')))
  const { panel, named, hold } = await open({ deleteUserSticker })
  await named('mine').trigger('click')
  const [, remove] = await hold('mine-s')
  remove?.click()
  await nextTick()
  await panel.get('.sticker-confirm .is-danger').trigger('click')
  await vi.advanceTimersByTimeAsync(0)
  expect(panel.get('.sticker-panel-error').text()).toBe('删除失败，请重试')
  expect(panel.get('.sticker-confirm').text()).toContain('删除这个表情？')
  // Closing the panel also drops the question that the failure had left open.
  await panel.setProps({ panelOpen: false })
  expect(panel.find('.sticker-confirm').exists()).toBe(false)
  panel.unmount()
})

test('a pack that is off only has its switch', async () => {
  const { panel, named, hold } = await open()
  await named('off').trigger('click')
  // A long press in a pack that is off offers nothing, and the click that follows sends nothing.
  expect(await hold('off-s')).toEqual([])
  expect(panel.emitted('select')).toBeUndefined()
  await named('启用表情包').trigger('click')
  expect(panel.props('setStickerPackEnabled')).toHaveBeenCalledWith('off', true)
  panel.unmount()
})

test('swipes turn to the neighbour, and a pack that is gone gives way to the favourites', async () => {
  const { panel, active } = await open({ packs: [pack('bun', 'official'), pack('mine', 'user')] })
  async function swipe(from: number, to: number) {
    const area = panel.get('[role="tabpanel"]')
    await area.trigger('touchstart', { changedTouches: [{ clientX: from, clientY: 0 }] })
    // The 20 px of vertical drift still counts as a sideways swipe.
    await area.trigger('touchend', { changedTouches: [{ clientX: to, clientY: 20 }] })
    return active()
  }
  // The tabs run favourites, `bun`, `mine`: a swipe to the right goes back and one to the left
  // goes on.
  expect(await swipe(0, 200)).toBe('单个表情收藏')
  expect(await swipe(200, 0)).toBe('bun')
  // 30 px is too short to turn.
  expect(await swipe(200, 170)).toBe('bun')
  expect(await swipe(200, 0)).toBe('mine')
  // `mine` is the last tab, and the swipe does not wrap round.
  expect(await swipe(200, 0)).toBe('mine')
  await panel.setProps({ packs: [pack('bun', 'official')] })
  expect(active()).toBe('单个表情收藏')
  // The id is trimmed before it is looked up, and an unknown one leads to the favourites.
  panel.vm.focusPackTab(' bun ')
  await nextTick()
  expect(active()).toBe('bun')
  panel.vm.focusPackTab('unknown')
  await nextTick()
  expect(active()).toBe('单个表情收藏')
  panel.unmount()
})

test('the twenty-first pack is refused', async () => {
  const { panel, named } = await open({ canCreateUserPack: false })
  await named('添加表情包').trigger('click')
  // The tap ends in a toast, and no `create-pack` event goes out.
  expect([globalToast.message, panel.emitted('create-pack')]).toEqual(['最多创建 20 个表情包', undefined])
  panel.unmount()
})

test('the preview stays on the screen while its arrow stays on the sticker', () => {
  // The sticker's centre is 12 + 80 / 2 = 52, but the preview is held at 126, so the arrow moves
  // by 52 - 126 = -74. In the second case the centre is 150 + 40 = 190, which fits as it is.
  expect(popoverAnchor({ left: 12, top: 600, width: 80 }, 390)).toEqual({ x: 126, y: 600, arrowShift: -74 })
  expect(popoverAnchor({ left: 150, top: 600, width: 80 }, 390)).toEqual({ x: 190, y: 600, arrowShift: 0 })
})
