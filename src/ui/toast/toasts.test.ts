/*
 * Checks with fake timers how long toasts stay, for the app-wide toast and for the one that a page
 * owns.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useToast } from '@/ui/input/use-toast'
import { globalToast, installCwGlobalToastBridge, showCwGlobalToast } from './global-toast'

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  // The global toast's state outlives a test, so a pending hide timer must fire before real timers
  // return.
  vi.runAllTimers()
  vi.useRealTimers()
})

test('a newer global toast takes the place and gets its full time', () => {
  showCwGlobalToast('已保存', undefined, { layer: 'above-preview' })
  vi.advanceTimersByTime(1000)
  installCwGlobalToastBridge()
  window.__cw_toast?.('  已复制 ')
  showCwGlobalToast('   ')
  // The first toast would have gone 1200 ms into the second. Still showing after 2199 ms proves
  // that its timer was cancelled and that the blank text changed nothing.
  vi.advanceTimersByTime(2199)
  expect(globalToast).toEqual({ message: '已复制', layer: 'default' })
  vi.advanceTimersByTime(1)
  expect(globalToast.message).toBe('')
})

test("a page's toast restarts with each message and can be cleared", () => {
  const { toastMsg, showToast, clearToast } = effectScope().run(() => useToast())!
  showToast('first')
  vi.advanceTimersByTime(1000)
  showToast('second')
  vi.advanceTimersByTime(2499)
  expect(toastMsg.value).toBe('second')
  vi.advanceTimersByTime(1)
  expect(toastMsg.value).toBe('')
  showToast('third')
  clearToast()
  expect(toastMsg.value).toBe('')
})
