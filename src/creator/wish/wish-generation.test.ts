/*
 * Runs the wish task from start to outcome against a mocked server, uploads and toasts, on fake
 * timers. The task under test belongs to its module and is shared by the tests, so the setup
 * clears it and gives the mocks their defaults again. The tests then override single answers, move
 * the clock and look at the phase, the ids sent to the server and the pictures deleted.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setPageVisible } from '@/core/gateway/page-visibility'
import { UnansweredError } from '@/platform/call-outcome'
import { useWishGenerationTask, type WishStartRequest } from './wish-generation'

/**
 * Vitest moves vi.mock calls above the imports, so what their factories use has to be hoisted as
 * well.
 */
const server = vi.hoisted(() => ({
  createWishCharacterDraft: vi.fn(),
  uploadImage: vi.fn(),
  deleteUploadedMedia: vi.fn(async () => undefined),
  fetchWishDraft: vi.fn(),
  toast: vi.fn(),
}))
vi.mock('@/core/root/use-tuijian', () => ({ useTuijian: () => ({ actions: server }) }))
vi.mock('@/ui/media/upload-image', () => ({ uploadImage: server.uploadImage }))
vi.mock('@/ui/media/upload-media', () => ({ deleteUploadedMedia: server.deleteUploadedMedia }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: server.toast }))
vi.mock('./wish-draft', () => ({ fetchWishDraft: server.fetchWishDraft }))

const task = useWishGenerationTask()
/**
 * Even with 0 ms this lets pending promises run on, which carries a started wish as far as its
 * first timer.
 */
const later = (ms = 0) => vi.advanceTimersByTimeAsync(ms)
const draft = (status: string, more = {}) => ({ id: 'd', status, ...more })
/**
 * The second argument of the submit call is the wish id.
 */
const ids = () => server.createWishCharacterDraft.mock.calls.map(([, id]) => id as string)

function sentence(wishText: string, ...names: string[]): WishStartRequest {
  // A fixed lastModified makes files of the same name count as the same picture in the wish's key.
  const images = names.map((name) => ({ file: new File(['x'], name, { lastModified: 1 }), previewUrl: '' }))
  return { mode: 'sentence', wishText, images }
}

beforeEach(() => {
  vi.useFakeTimers()
  // The reset also drops the mocks' implementations, so the defaults have to be set after it.
  vi.resetAllMocks()
  task.clear()
  setPageVisible(true)
  server.deleteUploadedMedia.mockResolvedValue(undefined)
  server.createWishCharacterDraft.mockResolvedValue({ ok: true, draftId: 'd' })
  server.uploadImage.mockImplementation(async ({ name }: File) => ({ objectKey: `k/${name}` }))
  server.fetchWishDraft.mockResolvedValue(draft('pending'))
  // Vitest runs a function returned from beforeEach as cleanup after the test.
  return () => vi.useRealTimers()
})

test('a wish comes true, and nobody asks while the page is hidden', async () => {
  task.start(sentence('一个会做饭的同桌', 'a.png'))
  await later()
  expect(server.createWishCharacterDraft.mock.calls[0]?.[0]).toEqual({
    mode: 'sentence',
    wishText: '一个会做饭的同桌',
    imageObjectKeys: ['k/a.png'],
  })
  expect([task.phase.value, server.fetchWishDraft.mock.calls.length]).toEqual(['polling', 1])
  // The first delay is 2000 ms, so this brings the second question. The next timer, of 3000 ms,
  // already runs when the page is hidden; it ends, but the third question waits for the page.
  await later(2000)
  setPageVisible(false)
  await later(60_000)
  expect(server.fetchWishDraft).toHaveBeenCalledTimes(2)
  server.fetchWishDraft.mockResolvedValue(draft('generated'))
  setPageVisible(true)
  await later()
  expect([task.ready.value, task.draft.value?.status]).toEqual([true, 'generated'])
})

test('a picture that fails takes the others from the server, and nothing is wished', async () => {
  server.uploadImage.mockImplementation(async ({ name }: File) => {
    if (name === 'b') throw new Error('太大了')
    return { objectKey: name }
  })
  task.start(sentence('', 'a', 'b', 'c'))
  await later()
  expect([task.phase.value, task.error.value]).toEqual(['failed', '太大了'])
  expect(server.deleteUploadedMedia.mock.calls).toEqual([['a'], ['c']])
  expect(server.createWishCharacterDraft).not.toHaveBeenCalled()
})

test('the same wish keeps its id until there is an answer; a failed one is wished anew, once', async () => {
  const wish = sentence('同一个愿望')
  // The submission fails without an answer, so the id is kept and the second start sends it again.
  // The server then knows the wish, but its draft has failed, which makes the task submit once
  // more under a new id: three calls, the first two alike.
  server.createWishCharacterDraft.mockRejectedValueOnce(new Error('signal_submit_timeout'))
  task.start(wish)
  await later()
  server.createWishCharacterDraft.mockResolvedValueOnce({ ok: true, draftId: 'd', deduped: true })
  server.fetchWishDraft.mockResolvedValueOnce(draft('failed')).mockResolvedValueOnce(draft('generated'))
  task.start(wish)
  await later()
  const [first, second, third] = ids()
  expect([first === second, second === third, ids().length]).toEqual([true, false, 3])
  expect(task.phase.value).toBe('ready')
})

test('a question without an answer ends no wish; one that somebody came of is another wish', async () => {
  const wish = sentence('还是那个愿望')
  // The unanswered question counts as no news, and the next one, 2 seconds later, finds the draft
  // generated.
  server.fetchWishDraft.mockRejectedValueOnce(new UnansweredError('offline'))
  server.fetchWishDraft.mockResolvedValueOnce(draft('generated'))
  task.start(wish)
  await later(2000)
  expect(task.phase.value).toBe('ready')

  server.createWishCharacterDraft.mockResolvedValueOnce({ ok: true, draftId: 'd', deduped: true })
  server.fetchWishDraft.mockResolvedValueOnce(draft('generated', { characterId: 'c' }))
  task.start(wish)
  await later()
  // Success dropped the first id, so the repeat began with a second; its draft already had a
  // character, which called for a third. That last wish is pending, hence still polling.
  expect([new Set(ids()).size, task.phase.value]).toEqual([3, 'polling'])
})

test.each([
  ['a failed draft is left to the records', draft('failed', { errorMessage: '没有成形' }), []],
  ['a wish without an end is told', draft('pending'), [['生成超时，可到许愿记录查看结果']]],
])('unseen, %s', async (_, answer, toasts) => {
  task.start({ mode: 'template', sourceTemplateId: 't', pronoun: '她' })
  task.minimize()
  server.fetchWishDraft.mockResolvedValue(answer)
  // Questions come after 0, 2, 5, 10, 18, 30 and 50 seconds, then 20 seconds apart. The first one
  // past the limit of 300 comes at 310, so 330 seconds are enough.
  await later(330_000)
  expect(server.toast.mock.calls).toEqual(toasts)
  expect(task.active.value).toBe(false)
})

test('a wish that was given up takes its pictures along', async () => {
  let finish: (answer: object) => void = () => {}
  // The upload stays open until finish is called, so the task can be cleared in the middle of it.
  server.uploadImage.mockReturnValue(new Promise((resolve) => (finish = resolve)))
  task.start(sentence('算了', 'a'))
  task.clear()
  finish({ objectKey: 'a' })
  await later()
  expect(server.deleteUploadedMedia).toHaveBeenCalledOnce()
  expect([server.createWishCharacterDraft.mock.calls.length, task.phase.value]).toEqual([0, 'idle'])
})
