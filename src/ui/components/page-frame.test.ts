/*
 * Mounts the navigation bar and the page shell and checks what a user's back press or drag does to
 * them. The back test uses the real interceptor registry under the current route's key, so it has
 * to clean up after itself.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { registerBackInterceptor } from '@/shell/navigation/back-interceptors'
import { currentRoute } from '@/shell/navigation/route-stack'
import { drag } from '@/ui/input/test-touch'
import CwNavBar from './CwNavBar.vue'
import CwPageShell from './CwPageShell.vue'

afterEach(() => vi.restoreAllMocks())

test('back goes to what is open on the page; a page that intercepts it hears it alone', async () => {
  const handled = vi.fn(() => true)
  const remove = registerBackInterceptor(currentRoute.value.routeKey, handled)
  const bar = mount(CwNavBar, { props: { title: '设置', showBack: true } })
  await bar.get('.cw-navbar-back').trigger('click')
  expect(handled).toHaveBeenCalledOnce()
  // From here the bar emits back instead of asking the registry, so the handler's count stays at
  // one.
  await bar.setProps({ interceptBack: true })
  await bar.get('.cw-navbar-back').trigger('click')
  expect(handled).toHaveBeenCalledOnce()
  expect(bar.emitted('back')).toHaveLength(1)
  // The registry outlives this test, and a handler left in it could answer a later back press.
  remove()
})

// When both are given, the blend variant replaces the transparent look instead of adding to it.
test.each([
  [{ transparent: true }, 'cw-navbar--transparent'],
  [{ transparent: true, variant: 'blend' as const }, 'cw-navbar--blend'],
])('%o', (props, look) => {
  const bar = mount(CwNavBar, { props })
  expect(bar.classes()).toEqual(['cw-navbar', look])
  expect(bar.find('h1').exists()).toBe(false)
})

test('the body gives way at its end and stays put for other drags', async () => {
  const shell = mount(CwPageShell, { attachTo: document.body })
  await shell.vm.$nextTick()
  const body = shell.get('.cw-page-shell__body').element as HTMLElement
  const shifts: string[] = []
  body.addEventListener('touchmove', () => shifts.push(body.style.transform))
  drag(body, [
    [100, 100],
    [100, 103],
    [106, 110],
    [100, 200],
    [100, 400],
  ])
  // One reading per move. The first two, 3 and 10 px down, shift nothing; at 100 px the body moves
  // 24 px and at 300 px only 44, so it yields less the further it is pulled.
  expect(shifts).toEqual(['', '', 'translateY(24px)', 'translateY(44px)'])
  expect(body.style.transform).toBe('')
  shell.unmount()
})
