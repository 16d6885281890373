/*
 * Runs the real runner, store and task steps against a faked clock, with fetch, the acting
 * identity and the sending actions replaced. Each test puts tasks into local storage, loads the
 * modules anew as after an app start, moves the time on and looks at what was sent and what is
 * left. Each ends with stop(), so that no listener or timer of one test wakes in the next.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { ImageSummaryJob } from './image-summary-jobs'
import { freshTask, type ChatPhotoTask, type CirclePostTask } from './pending-media-task'

/**
 * Hoisted, because vi.mock is lifted above the other statements and its factories need these
 * values. It is an object so that a test can switch the persona later.
 */
const acting = vi.hoisted(() => ({ character: 'c-me' }))
const wechat = vi.hoisted(() => ({
  sendImageMessage: vi.fn(),
  confirmSentMessage: vi.fn(),
  refreshMessagesBestEffort: vi.fn(),
}))
const createPost = vi.hoisted(() => vi.fn())
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => wechat }))
vi.mock('@/core/root/use-friendcircle', () => ({ useFriendcircle: () => ({ actions: { createPost } }) }))
vi.mock('@/platform/journey-events', () => ({ trackJourneyEvent: vi.fn() }))
vi.mock('@/core/session/acting-identity', () => ({
  getActingCharacterId: () => acting.character,
  getActingVirtualAccountId: () => 'me',
}))

/**
 * Must equal the key in the task store, which isn't exported; otherwise the store would load
 * nothing.
 */
const KEY = 'corvane.pendingMediaTasks.v1'
const answers = vi.fn(async (_url: unknown, _init?: RequestInit): Promise<Response> => Response.json({}))
/**
 * Builds a new Response for each call, since a body can be read only once. The spaces around the
 * text show that it is trimmed before sending.
 */
const job = (changes: Partial<ImageSummaryJob> = {}) =>
  answers.mockImplementation(async () =>
    Response.json({ id: 'j', status: 'succeeded', text: ' 一只猫 ', ...changes }),
  )

const common = { ...freshTask(), userId: 'u', summaryRequestId: 'r', objectKeys: ['k'] }
const photo = (changes: Partial<ChatPhotoTask> = {}): ChatPhotoTask => ({
  ...common,
  id: 'wechat:t',
  surface: 'wechat',
  finalClientEventId: 't',
  createdAt: Date.now(),
  updatedAt: Date.now(),
  target: {
    conversationLocalId: 'dm:ann:me',
    imageUrl: '/k.jpg',
    objectKey: 'k',
    senderCharacterId: 'c-me',
    senderVirtualAccountId: 'me',
    senderDisplayName: null,
    senderAvatarUrl: null,
  },
  ...changes,
})

/** The app as it starts, with what an earlier visit has left. */
async function restart(...stored: object[]) {
  // Written before the imports below, because the store reads it once, while its module loads.
  localStorage.setItem(KEY, JSON.stringify(stored))
  // Drops the task list, the timer and the started flag that live at module level.
  vi.resetModules()
  const { setAuthSession } = await import('@/platform/auth-session-state')
  // Must come before the store is imported: it keeps only the tasks of the session's user, here
  // 'u'. The import after the reset gives the same module instance that the store will see.
  setAuthSession({ userId: 'u', accessToken: 'key' })
  // The last import is there for its effect alone: the runner's own dynamic import then finds the
  // module already loaded.
  const [{ startPendingMediaTaskRunner }, store, { pendingFriendCirclePosts }] = await Promise.all([
    import('./pending-media-runner'),
    import('./pending-media-tasks'),
    import('@/apps/feeds/friendcircle/data/pending-posts'),
    import('./run-media-task'),
  ])
  const stop = startPendingMediaTaskRunner()
  // No time passes, but due timers and waiting promises get their turn, so the first round is well
  // under way.
  await vi.advanceTimersByTimeAsync(0)
  return { ...store, stop, pendingFriendCirclePosts, tasks: () => store.pendingMediaTasks.value }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.resetAllMocks()
  vi.stubGlobal('fetch', answers)
  // One of the cases below changes the persona, and resetting mocks does not touch a plain object.
  acting.character = 'c-me'
  wechat.sendImageMessage.mockResolvedValue({ messageId: 'm' })
  wechat.confirmSentMessage.mockResolvedValue({ id: 'm' })
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

test('a photo is sent with the words for it, once the server has found them', async () => {
  job({ status: 'running' })
  const { tasks, stop } = await restart(photo(), photo({ id: 'wechat:t2', finalClientEventId: 't2' }))
  await vi.advanceTimersByTimeAsync(1400)
  // Each has asked once, however much the other one's news has woken it.
  expect(answers.mock.calls.length).toBeLessThan(8)
  expect(tasks().map(({ status }) => status)).toEqual(['summary_running', 'summary_running'])
  job()
  await vi.advanceTimersByTimeAsync(1500)
  // Picks the second and fifth arguments: the words for the picture and the client event id.
  const sent = wechat.sendImageMessage.mock.calls.map(([, text, , , id]) => [text, id])
  // The list is newest first, so the second entry, t2, counts as the older one and is sent first.
  // Sent tasks leave the list.
  expect([sent, tasks()]).toEqual([
    [
      ['一只猫', 't2'],
      ['一只猫', 't'],
    ],
    [],
  ])
  stop()
})

test('a photo that was being sent when the app was left is only looked for', async () => {
  job()
  wechat.confirmSentMessage.mockResolvedValue(null)
  // As left by an app closed in mid-send: the message may or may not have arrived.
  const sending = { status: 'sending', jobId: 'j', sendingStartedAt: Date.now() } as const
  const { tasks, stop } = await restart(photo(sending))
  // Still waiting after 29 seconds and given up by 32, so the limit lies between the two.
  await vi.advanceTimersByTimeAsync(29_000)
  expect(tasks()[0]?.status).toBe('sending')
  await vi.advanceTimersByTimeAsync(3000)
  expect(tasks()[0]).toMatchObject({ status: 'failed', errorText: '发送确认超时，请重试' })
  // Sending again could show the photo twice, so a missing confirmation ends in a failure that the
  // user can see.
  expect(wechat.sendImageMessage).not.toHaveBeenCalled()
  stop()
})

test.each([
  ['another persona', () => void (acting.character = 'c-other'), '当前身份已切换，请重新发送'],
  ['a job that failed', () => job({ status: 'failed', errorCode: 'image_rejected' }), '图片发送失败'],
  ['no words', () => job({ text: ' ' }), '图片发送失败'],
  [
    'an empty battery',
    () => answers.mockResolvedValue(Response.json({ error: 'battery_insufficient' }, { status: 402 })),
    '电量不足，无法发表',
  ],
  ['no connection', () => answers.mockRejectedValue(new TypeError('Failed to fetch')), '网络错误，请重试'],
])('%s: the photo says so', async (_case, happen, text) => {
  job()
  // Comes after job(), so that a case can replace the good answer; the persona case leaves it in
  // place.
  happen()
  const { tasks, stop } = await restart(photo())
  expect(tasks()[0]).toMatchObject({ status: 'failed', errorText: text })
  expect(wechat.sendImageMessage).not.toHaveBeenCalled()
  stop()
})

test('a post waits for its pictures in the feed, and says there what went wrong', async () => {
  // The target is typed loosely, because the stored one is incomplete on purpose: it has a broken
  // image and no visibility or author name.
  const post: Omit<CirclePostTask, 'target'> & { target: object } = {
    ...photo(),
    id: 'friendcircle:p',
    surface: 'friendcircle',
    finalClientEventId: 'p',
    target: {
      body: '晚安',
      images: [{ objectKey: 'k', url: '/k.jpg' }, 'broken'],
      authorCharacterId: 'c-me',
      authorVirtualAccountId: 'me',
    },
  }
  job()
  // Fails once, so the summary succeeds and the error comes from publishing itself.
  createPost.mockRejectedValueOnce(new Error('friendcircle_post_invalid'))
  const { tasks, pendingFriendCirclePosts, patchPendingMediaTask, stop } = await restart(post)
  expect(pendingFriendCirclePosts.value).toMatchObject([
    { id: 'pending:p', status: 'failed', retryable: true },
  ])
  createPost.mockResolvedValue({})
  // This is how a retry works: the status goes from 'failed' back to 'summary_pending', which is a
  // real change, so the store writes and its event wakes the runner.
  patchPendingMediaTask('friendcircle:p', freshTask())
  await vi.advanceTimersByTimeAsync(0)
  // The 'broken' image was dropped on loading, and the client event id goes along as the second
  // argument.
  expect(createPost).toHaveBeenLastCalledWith(
    expect.objectContaining({ imageSummary: '一只猫', images: [{ objectKey: 'k', url: '/k.jpg' }] }),
    'p',
  )
  expect(tasks()).toEqual([])
  // The stored task is gone, yet the feed still shows the post as being published.
  expect(pendingFriendCirclePosts.value).toMatchObject([{ id: 'pending:p', status: 'publishing' }])
  stop()
})

test('a post without pictures needs no words for them, and waits for a line', async () => {
  const post = {
    ...photo({ objectKeys: [] }),
    id: 'friendcircle:p',
    surface: 'friendcircle',
    finalClientEventId: 'p',
    target: { body: '晚安', images: [], authorCharacterId: 'c-me', authorVirtualAccountId: 'me' },
  }
  // This code isn't in the table of known texts, so the sentence expected below comes from
  // errorSentence.
  createPost.mockRejectedValueOnce(new Error('signal_timeout'))
  const { tasks, pendingFriendCirclePosts, patchPendingMediaTask, stop } = await restart(post)
  expect(pendingFriendCirclePosts.value[0]).toMatchObject({
    errorText: '处理时间过长，请重试',
    retryable: true,
  })
  createPost.mockResolvedValue({})
  patchPendingMediaTask('friendcircle:p', freshTask())
  await vi.advanceTimersByTimeAsync(0)
  // The post went out without one request for a summary.
  expect([tasks(), answers.mock.calls]).toEqual([[], []])
  stop()
})

test('what is too old, broken or of another user is not carried on', async () => {
  // Exactly a day old on a clock that stands still: the age must be less than a day, so the limit
  // itself is already too old.
  const dayAgo = Date.now() - 24 * 60 * 60 * 1000
  // In order: too old, another user's, a target without its required fields, and no record at all.
  const { tasks, stop } = await restart(
    photo({ createdAt: dayAgo }),
    photo({ userId: 'other' }),
    { ...photo(), target: {} },
    null as unknown as object,
  )
  expect([tasks(), answers.mock.calls]).toEqual([[], []])
  stop()
})
