/*
 * Runs the photo source against a scripted fetch, a mocked upload and fake timers. Each serve call
 * queues the next answers and empties the request log, so posts() tells only what was sent since
 * then. Uploads are numbered scene1, scene2 and so on, which shows whether a shot was uploaded
 * again or went out under its old key.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ShotMeta } from '@/pose/composer/mount-types'
import { uploadImage } from '@/ui/media/upload-image'
import { completedPhotoList, isNewCompletedPhoto } from './completed-photo'
import { createPhotoSource } from './create-photo-source'

vi.mock('@/ui/media/upload-image', () => ({ uploadImage: vi.fn() }))

type Answer = Record<string, unknown> | number | 'lost'

const place = { maskCharacterId: 'm', peerCharacterId: 'p', conversationLocalId: 'c' }
const done = { jobId: 'job', status: 'succeeded', imageUrl: 'https://x/1', resultObjectKey: 'k1' }
let asked: { method: string; path: string; scene?: string }[]

/** A server that gives these answers, one after the other; a number is a refusal. */
function serve(...answers: Answer[]): void {
  asked = []
  vi.stubGlobal('fetch', async (address: string, { method = 'GET', body }: RequestInit) => {
    const scene = typeof body === 'string' ? JSON.parse(body).sceneObjectKey : undefined
    asked.push({ method, path: new URL(address, 'http://x').pathname, scene })
    // With the queue used up, each further request hears that the job is still processing; the
    // time limit and page tests rely on this.
    const answer = answers.shift() ?? { jobId: 'job', status: 'processing' }
    if (answer === 'lost') throw new TypeError('Failed to fetch')
    if (typeof answer === 'number') return Response.json({ error: `code_${answer}` }, { status: answer })
    return Response.json(answer)
  })
}

function source() {
  const page = new AbortController()
  const showPhotos = vi.fn()
  const { generate, historySource } = createPhotoSource({ place, signal: page.signal, showPhotos })
  // The default shot is one Blob for every make call of a test, because keys are reused only for
  // the same object.
  const shot = new Blob(['shot'])
  const make = (sceneImage = shot) => {
    const made = generate({ sceneImage, refA: null, refB: null, shotMeta: { night: true } as ShotMeta })
    // Settles to a string either way, so a run that fails while the timers advance leaves no
    // unhandled rejection.
    return made.then(
      () => 'done',
      (error: Error) => error.message,
    )
  }
  return { page, showPhotos, historySource, make }
}

const posts = () => asked.flatMap(({ method, scene }) => (method === 'POST' ? scene : []))

beforeEach(() => {
  vi.useFakeTimers()
  let uploads = 0
  // The counter starts again for each test, so the first upload is scene1 every time.
  vi.mocked(uploadImage).mockImplementation(async () => ({ objectKey: `scene${++uploads}`, url: '' }))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('lost answers end nothing: the same scene is asked about until its photo is there', async () => {
  const { make, historySource, showPhotos } = source()
  // The first POST is lost and the second begins the job; then one GET is lost, one gets 503, one
  // reads as processing and the last succeeds. That makes four pauses of 1500 ms, 6000 in all,
  // within the 10,000 advanced below.
  serve('lost', { jobId: 'job' }, 'lost', 503, { status: 'thinking' }, done)
  const made = make()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await made).toBe('done')
  expect(posts()).toEqual(['scene1', 'scene1'])

  // Now the history list fails, and the finished photo must still be shown by itself.
  serve('lost')
  expect(await historySource.openCompleted()).toBe(true)
  expect(showPhotos).toHaveBeenCalledWith('job', [expect.objectContaining({ imageUrl: 'https://x/1' })])
})

test('a shot goes out again under its key until its job has ended', async () => {
  const { make } = source()
  // Three lost answers use up all tries, with two pauses or 3000 ms between them.
  serve('lost', 'lost', 'lost')
  const first = make()
  await vi.advanceTimersByTimeAsync(5000)
  expect(await first).toBe('网络错误，请重试')

  // The uploaded key outlived the lost answers, so this try posts scene1 again. The failed job
  // then drops the key, and the next try posts scene2.
  serve({ jobId: 'job' }, { status: 'failed', error: 'model_busy' })
  expect(await make()).toBe('model_busy')
  expect(posts()).toEqual(['scene1'])

  serve({ jobId: 'job' }, done)
  expect(await make()).toBe('done')
  expect(posts()).toEqual(['scene2'])
})

test('the wait ends with a refusal, the time limit or the page', async () => {
  const { make, page } = source()
  // A 404 while waiting is a refusal and ends the wait at once, so no timers need to move.
  serve({ jobId: 'job' }, 404)
  expect(await make()).toBe('code_404')

  serve({ jobId: 'job' })
  const endless = make()
  // Just past the limit of 720,000 ms, so the loop finds its deadline gone.
  await vi.advanceTimersByTimeAsync(721_000)
  expect(await endless).toBe('couple_selfie_timeout')

  serve({ jobId: 'job' })
  const left = make()
  await vi.advanceTimersByTimeAsync(2000)
  // Aborted during a pause between two questions; the delay ends early and fails with the page's
  // own message.
  page.abort()
  expect(await left).toBe('couple_selfie_left')
})

test('the photo just made comes first, and once', () => {
  const photo = (id: string) => ({
    id,
    imageUrl: `https://x/${id}`,
    objectKey: '',
    createdAt: '',
    thumbUrl: 't',
  })
  // The listed 'b' goes because it is the completed photo, and 'c' because its address is blank.
  const list = completedPhotoList(photo('b'), [photo('a'), photo('b'), { ...photo('c'), imageUrl: ' ' }])
  expect([list?.id, list?.photos.map(({ id }) => id)]).toEqual(['b', ['b', 'a']])
  expect(completedPhotoList(null, [photo('a')])).toBeNull()
  const pairs = [isNewCompletedPhoto(null, photo('a')), isNewCompletedPhoto(photo('a'), photo('a'))]
  expect(pairs).toEqual([true, false])
})
