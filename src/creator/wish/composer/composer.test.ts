/*
 * Covers how spoken words are joined to a text and how the example guide runs and is dismissed.
 * Fake timers drive the typing, and storage is emptied before each test because a dismissal
 * outlasts the guide.
 */
import { effectScope, nextTick, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { insertSpoken } from './insert-spoken'
import { useExampleGuide } from './use-example-guide'

test.each([
  ['', 0, '温柔的人', '温柔的人'],
  ['我想要', 3, '温柔的人', '我想要，温柔的人'],
  ['你好。', 3, '温柔的人', '你好。温柔的人'],
  ['前后', 1, '中', '前，中后'],
  ['字'.repeat(998), 998, '温柔的人', `${'字'.repeat(998)}，温`],
])('speech goes into "%s" at %i', (text, at, spoken, result) => {
  expect(insertSpoken(text, at, spoken)).toBe(result)
})

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  // Vitest runs a function returned from here as the cleanup after the test.
  return () => vi.useRealTimers()
})

test('examples type themselves until the field is touched, and never again after that', async () => {
  const scope = effectScope()
  const isEmpty = ref(true)
  const guide = scope.run(() =>
    useExampleGuide(
      () => true,
      () => isEmpty.value,
    ),
  )!
  await vi.advanceTimersByTimeAsync(120 * 8)
  expect(guide.text.value).toBe('我要一个霸道总裁')
  // The hold, eight deletions and one spare step; the pause before the next example is longer than
  // that, so the text is still empty.
  await vi.advanceTimersByTimeAsync(2800 + 64 * 8 + 64)
  expect(guide.text.value).toBe('')
  isEmpty.value = false
  await nextTick()
  expect(guide.isShown.value).toBe(false)
  guide.dismiss()
  scope.stop()
  const later = effectScope()
  expect(
    later.run(() =>
      useExampleGuide(
        () => true,
        () => true,
      ),
    )!.isShown.value,
  ).toBe(false)
  later.stop()
})
