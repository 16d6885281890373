/*
 * Mounts the youth lock screen and checks when the small desk is offered, how the PIN field takes
 * its input, and what the phone's back button does. A fake phone stands in for the bridge, and a
 * shared snapshot supplies the model name. The request that ends the mode stays open until a test
 * calls answerPin, which lets it act while the PIN is being checked.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { installAndroidBackHandler } from '@/platform/back-button'
import { setAuthSession } from '@/platform/auth-session'
import YouthModeLockScreen from './YouthModeLockScreen.vue'

/**
 * Hoisted, because the mock factories below run before ordinary top-level constants exist.
 */
const phone = await vi.hoisted(async () => new (await import('@/platform/fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)
const snapshot = vi.hoisted(() => ({ modelName: '' }))
vi.mock('@/platform/startup-recovery', () => ({
  getCachedDeviceSnapshot: async () => snapshot,
  notifyStartupMilestone: () => undefined,
}))

/**
 * Assigned when the screen requests /disable, so a test must submit the PIN before calling it.
 */
let answerPin: (answer: Response) => void

async function show(modelName = 'Pixel 9') {
  // Set before mounting, as the screen asks for the model while it starts.
  snapshot.modelName = modelName
  const screen = mount(YouthModeLockScreen, { attachTo: document.body })
  await flushPromises()
  const button = (text: string) => screen.findAll('button').find((each) => each.text() === text)
  const press = async (text: string) => {
    await button(text)?.trigger('click')
    await flushPromises()
  }
  return { screen, button, press }
}

enableAutoUnmount(afterEach)
beforeEach(async () => {
  vi.spyOn(console, 'info').mockReturnValue()
  setAuthSession({ accessToken: 'token', userId: 'anna' })
  phone.become('android')
  vi.spyOn(globalThis, 'fetch').mockImplementation((url) =>
    String(url).endsWith('/disable')
      ? new Promise((resolve) => (answerPin = resolve))
      : Promise.resolve(Response.json({})),
  )
})

// A model name, when there is one, outweighs the browser's text: Pixel 9 gets no desk although the
// browser says Redmi. Pocophone shows that a maker's name inside a longer word doesn't count.
test.each([
  ['Redmi Note 15', 'Android', true],
  ['Pixel 9', 'Redmi', false],
  ['', 'Android 16; OnePlus 13', true],
  ['', 'Android 16; Pocophone', false],
])('model "%s" in browser "%s" offers the small desk: %s', async (modelName, userAgent, isOffered) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  const { screen, button } = await show(modelName)
  expect(button('未成年基础功能') !== undefined).toBe(isOffered)
  expect(screen.text()).toContain(isOffered ? '可使用下方适龄基础内容' : '请由监护人输入密码关闭本模式')
})

test('the PIN is typed in any way a keyboard does it, and stays for correction', async () => {
  const { screen, button, press } = await show()
  await press('关闭未成年人模式')
  const field = screen.get<HTMLInputElement>('#youth-lock-pin')
  await field.setValue('1a2-')
  // The field held 12 and the 3 landed in front of it. The result must be 123, so the new digit is
  // moved to the end.
  await field.setValue('312') // the caret had jumped to the start
  expect(field.element.value).toBe('123')
  expect(button('确认关闭')?.element.disabled).toBe(true)
  await field.setValue('1234')
  // Tapping a place beyond the four typed digits removes nothing, whereas tapping the second place
  // keeps only the digit before it.
  await screen.get('[aria-label="第 5 位"]').trigger('click')
  expect(field.element.value).toBe('1234')
  await screen.get('[aria-label="第 2 位"]').trigger('click')
  expect([field.element.value, document.activeElement]).toEqual(['1', field.element])

  await field.setValue('1999')
  await screen.get('form').trigger('submit')
  answerPin(Response.json({ error: 'youth_mode_pin_locked' }, { status: 429 }))
  await flushPromises()
  expect(screen.get('[role=alert]').text()).toBe('尝试次数过多，请 15 分钟后再试')
  expect(field.element.value).toBe('1999')
})

test("the phone's back button closes the PIN, but not while it is checked, and then leaves the app", async () => {
  const goOn = vi.fn(() => true)
  installAndroidBackHandler(goOn, () => false, vi.fn())
  const { screen, press } = await show()
  await press('关闭未成年人模式')
  await screen.get('#youth-lock-pin').setValue('1234')
  await screen.get('form').trigger('submit')
  // The PIN request is still open here, so this press must leave the form standing.
  phone.emit('App', 'backButton')
  await flushPromises()
  expect(screen.find('form').exists()).toBe(true)
  answerPin(Response.json({}, { status: 500 }))
  await flushPromises()
  phone.emit('App', 'backButton')
  await flushPromises()
  // The second press is used up by closing the form; only the third, with no form left, reaches
  // goOn.
  expect([screen.find('form').exists(), goOn.mock.calls.length]).toEqual([false, 0])
  phone.emit('App', 'backButton')
  expect(goOn).toHaveBeenCalledTimes(1)
})
