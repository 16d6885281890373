/*
 * Runs the completion composable in a small mounted app, with fake timers and mocked server calls,
 * and checks polling, failure, resumption and what stays in session storage. A helper fills the
 * bridge and mounts the app; the tests then move the clock by hand, and advancing by 0 ms just
 * lets pending promises settle. The last cases check the progress curve alone.
 */
import { computed, createApp, defineComponent, h, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { completionProgressAt } from './completion-progress'
import { readDetailCompletionResume, writeDetailCompletionResume } from './completion-resume'
import {
  resetWriterDetailCompletionBridge,
  type WriterDetailCompletionBridge,
} from './detail-completion-bridge'
import { useWriterDetailCompletion } from './use-writer-detail-completion'

/**
 * Hoisted because the vi.mock factories are moved above the imports and need these functions to
 * exist by then.
 */
const server = vi.hoisted(() => ({ create: vi.fn(), fetch: vi.fn() }))
vi.mock('@/core/root/use-tuijian', () => ({
  useTuijian: () => ({ actions: { createWriterDetailCompletion: server.create } }),
}))
vi.mock('@/core/session/access', async () => {
  const { ref: makeRef } = await import('vue')
  return { getSessionUserId: () => 'u', sessionUserId: makeRef('u') }
})
// The quote must resolve to an amount, since begin does nothing while it is null.
vi.mock('../../../data/detail-completion-api', () => ({
  fetchWriterDetailQuote: () => Promise.resolve({ amount: 3, free: false }),
  fetchWriterDetailCompletion: server.fetch,
}))

const running = { publicId: 'c', status: 'processing', blocks: [] }
const done = { publicId: 'c', status: 'generated', blocks: [{ key: 'work', title: '', content: '开店' }] }
const apply = vi.fn<WriterDetailCompletionBridge['apply']>(() => 'applied')
let stop = () => {}

/**
 * The bridge is a plain object and not reactive, so it has to be ready before the mount; setting
 * ready later would wake no watcher.
 */
async function open(isActive = true) {
  const bridge = {} as WriterDetailCompletionBridge
  resetWriterDetailCompletionBridge(bridge)
  Object.assign(bridge, { ready: true, snapshot: () => ({}), apply })
  const active = ref(isActive)
  let completion!: ReturnType<typeof useWriterDetailCompletion>
  const app = createApp(
    defineComponent(() => {
      completion = useWriterDetailCompletion({ active, priced: computed(() => true), bridge })
      return () => h('i')
    }),
  )
  app.mount(document.createElement('div'))
  stop = () => app.unmount()
  // Lets the quote arrive, without which begin would be refused.
  await vi.advanceTimersByTimeAsync(0)
  return { completion, bridge, active }
}

beforeEach(() => {
  vi.useFakeTimers()
  sessionStorage.clear()
  vi.clearAllMocks()
  server.create.mockResolvedValue({ completionId: 'c' })
  server.fetch.mockResolvedValue(running)
})
afterEach(() => {
  stop()
  vi.useRealTimers()
})

it('asks ever more rarely, hands the answer on and forgets the job', async () => {
  const { completion } = await open()
  completion.begin(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(readDetailCompletionResume('u')).toEqual({ id: 'c', replace: true })
  // The first question comes at once, the next after 2, 3, 5 and 8 seconds. The last delay
  // repeats, so 7999 ms more bring no sixth question and the single millisecond further down does.
  for (const [ms, asked] of [
    [1999, 1],
    [1, 2],
    [3000, 3],
    [5000, 4],
    [8000, 5],
    [7999, 5],
  ] as const) {
    await vi.advanceTimersByTimeAsync(ms)
    expect(server.fetch).toHaveBeenCalledTimes(asked)
  }
  server.fetch.mockResolvedValue(done)
  await vi.advanceTimersByTimeAsync(1)
  expect(apply).toHaveBeenCalledWith(done.blocks, true)
  // The bar needs 500 ms to reach its end before the mask goes.
  await vi.advanceTimersByTimeAsync(600)
  expect(completion.maskVisible.value).toBe(false)
  expect(readDetailCompletionResume('u').id).toBe('')
})

it('sends one request however often it is begun, and tells a failure after it was put aside', async () => {
  const { completion } = await open()
  // The second begin finds a request in flight and merely shows the mask again, hence one call to
  // the server.
  completion.begin()
  expect(completion.dismiss()).toBe(true)
  completion.begin()
  await vi.advanceTimersByTimeAsync(0)
  expect(server.create).toHaveBeenCalledTimes(1)
  completion.dismiss()
  // The question at 2000 ms fails with a network error and is asked again 3000 ms later; that
  // answer, at 5000 ms, says the job has failed and brings the dismissed mask back.
  server.fetch.mockRejectedValueOnce(new Error('offline')).mockResolvedValue({ ...running, status: 'failed' })
  await vi.advanceTimersByTimeAsync(5000)
  expect([completion.maskVisible.value, completion.failed.value]).toEqual([true, true])
  completion.retry()
  await vi.advanceTimersByTimeAsync(0)
  expect(server.create).toHaveBeenCalledTimes(2)
})

it('takes a job up again when its stage is back', async () => {
  writeDetailCompletionResume('u', { id: 'c', replace: true })
  server.fetch.mockResolvedValue(done)
  const { active } = await open(false)
  expect(server.fetch).not.toHaveBeenCalled()
  active.value = true
  await nextTick()
  await vi.advanceTimersByTimeAsync(0)
  expect(apply).toHaveBeenCalledWith(done.blocks, true)
  // Unmounts the first app, so that the second half starts like a freshly loaded page.
  stop()

  writeDetailCompletionResume('u', { id: 'c', replace: false })
  server.fetch.mockRejectedValue(new Error('completion_not_found'))
  const { completion } = await open()
  // A job the server doesn't know is dropped in silence when it is resumed, without the failure
  // mask.
  expect(completion.maskVisible.value).toBe(false)
  expect(readDetailCompletionResume('u').id).toBe('')
})

it.each([
  ['{}', 'c'],
  ['', ''],
])('what was paid waits for the character that is still written (%s)', async (draft, kept) => {
  // The answer is held back until after the unmount, so the request is outdated when the id
  // arrives. The id is then kept if a draft is in session storage and dropped if there is none.
  let answer = (_ack: object): void => undefined
  server.create.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const { completion } = await open()
  completion.begin()
  stop()
  if (draft) sessionStorage.setItem('writer_create_draft_v1:u', draft)
  answer({ completionId: 'c' })
  await vi.advanceTimersByTimeAsync(0)
  expect(readDetailCompletionResume('u').id).toBe(kept)
})

// After 1000 ms the share is 1/30, and 92 × (1 - (29/30)²) is about 6.03; after 10,000 ms it is 92
// × (1 - (2/3)²), about 51.1. Past 30,000 ms the curve stays at 92. A precision of 0 allows a
// difference below 0.5.
it.each([
  [NaN, 0],
  [1000, 6],
  [10_000, 51.1],
  [60_000, 92],
])('after %d ms the bar stands at %d', (ms, percent) => {
  expect(completionProgressAt(ms)).toBeCloseTo(percent, 0)
})
