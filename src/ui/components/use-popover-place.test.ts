/*
 * Checks the popover's place against a faked anchor box: right of the middle, after a scroll, on
 * the left and once hidden. The box is changed in place, so a new value proves that a listener
 * measured again.
 */
import { effectScope, nextTick, reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { usePopoverPlace } from './use-popover-place'

test('hangs from its anchor, within the screen, also while something scrolls', async () => {
  vi.stubGlobal('innerWidth', 390)
  const box = { bottom: 90.4, right: 386, width: 40 }
  const anchorEl = document.createElement('button')
  anchorEl.getBoundingClientRect = () => box as DOMRect
  const options = reactive({ visible: true, anchorEl })
  const scope = effectScope()
  const place = scope.run(() => usePopoverPlace(options))!
  // Only 4 px are left beside the anchor, raised to 8; 90.4 + 8 rounds to 98, and the arrow sits
  // at 40 / 2 - 6 = 14.
  expect(place.value).toMatchObject({ top: '98px', right: '8px', '--cw-popover-arrow-right': '14px' })
  box.bottom = 40
  // This event does not bubble, so on window only a capturing listener hears it.
  document.body.dispatchEvent(new Event('scroll'))
  expect(place.value.top).toBe('48px')
  Object.assign(box, { left: 4, right: 44 })
  window.dispatchEvent(new Event('resize'))
  expect(place.value).toMatchObject({ left: '8px', right: 'auto' })
  options.visible = false
  await nextTick()
  box.bottom = 0
  window.dispatchEvent(new Event('resize'))
  expect(place.value.top).toBe('48px')
  scope.stop()
  vi.unstubAllGlobals()
})
