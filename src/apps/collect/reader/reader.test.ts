/*
 * Covers how the reader sorts entries for editing, tells whether somebody is browsing, queues
 * looks for saving and turns to a saved entry. Time is faked throughout, so delays pass only when
 * a test advances them, and the toast is a mock that is cleared after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { CollectItemAppearance } from '../data/collect-records'
import { normalizeCollectItem } from '../data/normalize-item'
import { isFolderBeingBrowsed } from './browsing'
import { classifyEditMode, entryMenuActions } from './entry-menu'
import { useAppearanceAutosaveQueue } from './use-appearance-autosave-queue'
import { FIND_BY_DATE_TEXT, useSavedReveal } from './use-saved-reveal'

/**
 * Hoisted because vi.mock is moved above the imports, where an ordinary constant wouldn't exist
 * yet.
 */
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: toast }))
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  toast.mockClear()
})

test.each([
  [{ contentType: 'comment', media: [] }, 'comment', ['美化', '编辑', '删除']],
  [{ sourceAppId: 'tarvo' }, 'blocked', ['美化', '移动', '删除']],
  [{ sourceKind: 'voice_memo' }, 'blocked', ['美化', '编辑', '移动', '删除']],
  [{ title: ' 手写信 ' }, 'blocked', ['美化', '编辑', '移动', '删除']],
  [{ sourceKind: 'manual' }, 'manual', ['美化', '编辑', '移动', '删除']],
  [{ sourceKind: 'message' }, 'snapshot', ['美化', '编辑', '移动', '删除']],
])('an entry with %o is edited as %s', (raw, mode, labels) => {
  const item = normalizeCollectItem(raw)
  expect(classifyEditMode(item)).toBe(mode)
  expect(entryMenuActions(item).map(({ label }) => label)).toEqual(labels)
})

test('somebody reads for as long as their ticket runs', () => {
  const thinking = { f: { t: { expiresAt: 100 } } }
  // A ticket that ends at 100 no longer counts at 100 itself. The blanks around the id show that
  // it is trimmed.
  expect([99, 100].map((now) => isFolderBeingBrowsed(thinking, ' f ', now))).toEqual([true, false])
})

const look = (paperColorHex: string) => ({ paperColorHex }) as CollectItemAppearance

test('of the looks that wait for an entry only the last is saved, and none is lost to another entry', async () => {
  const saved: string[] = []
  const queue = useAppearanceAutosaveQueue(async (itemId, { paperColorHex }) => {
    await new Promise((resolve) => setTimeout(resolve, 10))
    saved.push(`${itemId} ${paperColorHex}`)
  })
  queue.select('a')
  for (const color of ['1', '2', '3']) queue.update(look(color))
  queue.select('b')
  queue.update(look('4'))
  await vi.advanceTimersByTimeAsync(40)
  // The first look is already being saved when the second and third arrive, so the third replaces
  // the second in the waiting list. The look for b joins the same run: three saves of 10 ms fit
  // into the 40.
  expect(saved).toEqual(['a 1', 'a 3', 'b 4'])
})

test('a look that wasn’t saved waits for another try or a newer one', async () => {
  const save = vi.fn().mockRejectedValueOnce(new Error('没网')).mockRejectedValueOnce(new Error(''))
  const queue = useAppearanceAutosaveQueue(save)
  queue.select('a')
  queue.update(look('1'))
  await vi.advanceTimersByTimeAsync(0)
  expect(queue.errorText.value).toBe('没网')
  queue.retry()
  await vi.advanceTimersByTimeAsync(0)
  // The second rejection has an empty message, so the fallback text appears.
  expect(queue.errorText.value).toBe('美化保存失败')
  queue.update(look('2'))
  await vi.advanceTimersByTimeAsync(0)
  // The retry sends the same look again; the newer one then takes its place and clears the
  // failure.
  expect(save.mock.calls).toEqual(['1', '1', '2'].map((color) => ['a', look(color)]))
  expect(queue.errorText.value).toBe('')
})

test('whoever leaves an entry has its look saved once more, or is told', async () => {
  const save = vi.fn().mockRejectedValue(new Error('没网'))
  const queue = useAppearanceAutosaveQueue(save)
  queue.select('a')
  queue.update(look('1'))
  await vi.advanceTimersByTimeAsync(0)
  const leaving = queue.finish()
  // Another entry is selected while the first is still finishing, so the error of a must not
  // appear under b.
  queue.select('b')
  expect(await leaving).toBe(false)
  // Two calls are the first attempt and the single extra try that finish makes.
  expect([save.mock.calls.length, queue.errorText.value]).toEqual([2, ''])
  save.mockResolvedValue(undefined)
  queue.update(look('2'))
  expect(await queue.finish()).toBe(true)
  expect(save.mock.calls.map(([itemId]) => itemId)).toEqual(['a', 'a', 'b'])
})

test('a saved entry is turned to, unless that takes too long or the reader has left', async () => {
  const reveal = vi.fn()
  const answerAfter = (ms: number) => {
    const ensure = () => new Promise<boolean>((resolve) => setTimeout(() => resolve(true), ms))
    // The composable registers a cleanup with onScopeDispose, so it runs inside a scope.
    return effectScope().run(() => useSavedReveal({ ensure, reveal }))!
  }
  const quick = answerAfter(1000)
  void quick.revealSavedItem('quick')
  await vi.advanceTimersByTimeAsync(300)
  // At 300 ms the note, due after 250, is showing, though the search needs 1000.
  expect(quick.isPaging.value).toBe(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect([quick.isPaging.value, reveal.mock.calls]).toEqual([false, [['quick']]])

  const left = answerAfter(1000)
  void left.revealSavedItem('left')
  left.cancel()
  await vi.advanceTimersByTimeAsync(9000)
  // A cancelled search ends silently, with neither a toast nor a reveal.
  expect(toast).not.toHaveBeenCalled()

  void answerAfter(5000).revealSavedItem('slow')
  await vi.advanceTimersByTimeAsync(9000)
  expect(toast.mock.calls).toEqual([[FIND_BY_DATE_TEXT]])
  // The slow search answers at 5000 ms, after the patience of 4000 has run out, so its late
  // success reveals nothing.
  expect(reveal).toHaveBeenCalledOnce()
})
