/*
 * Walks fake time through the sensitive-input notice: a further blocked text restarts the
 * countdown, and a passing text clears the notice at once.
 */
import { expect, it, vi } from 'vitest'
import { useSensitiveInputNotice } from './use-sensitive-input-notice'

it('shows the notice until a clean text or the time after the last blocked one', () => {
  vi.useFakeTimers()
  const { noticeText, checkOrNotice, checkManyOrNotice } = useSensitiveInputNotice({ autoClearMs: 3_000 })
  expect(checkManyOrNotice(['你好', '约炮'])).toBe(false)
  vi.advanceTimersByTime(2_000)
  // Blocked again at 2,000 ms, so the notice ends at 5,000 instead of 3,000.
  expect(checkOrNotice('约炮')).toBe(false)
  vi.advanceTimersByTime(2_999)
  expect(noticeText.value).toBe('内容包含敏感词，请修改后再发送')
  vi.advanceTimersByTime(1)
  expect(noticeText.value).toBe('')

  // A negative time sets no timer at all.
  const lasting = useSensitiveInputNotice({ autoClearMs: -1 })
  lasting.checkOrNotice('约炮')
  vi.runAllTimers()
  expect(lasting.noticeText.value).not.toBe('')
  expect(lasting.checkOrNotice('你好')).toBe(true)
  expect(lasting.noticeText.value).toBe('')
  vi.useRealTimers()
})
