/*
 * Drives the whole photo flow through its public methods and the real page markup, with the host,
 * the viewer and the thumbnail maker replaced. `start` creates a flow with a host that has no
 * photos; each test overrides only what it is about. The local record runs on an in-memory
 * IndexedDB. Results are read from the mocks' calls and from the elements under `root`.
 */
import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showBatteryInsufficientBanner } from '@/core/notices/global-action-banner'
import type { HistoryPhoto, PhotoHistorySource, ShotMeta } from '@/pose/composer/mount-types'
import pageText from '@/pose/composer/page/coupleselfie'
import { fillCoupleSelfieRoot } from '@/pose/composer/page/fill-couple-selfie-root'
import { setQualityRoot } from '@/pose/composer/quality/quality-root'
import { openPhotoPreview } from '../preview/open-photo-preview'
import { createPhotoFlow } from './create-photo-flow'
import type { PhotoFlow, PhotoFlowOptions } from './photo-flow-types'

vi.mock('@/core/notices/global-action-banner')
vi.mock('@/pose/engine/history/make-thumbnail', () => ({ makeThumbnail: async () => new Blob(['thumb']) }))
// The viewer does nothing by itself, so the tests call the handlers it was given.
vi.mock('../preview/open-photo-preview', () => ({ openPhotoPreview: vi.fn(() => ({ close: vi.fn() })) }))

const root = document.createElement('div')
const element = <T extends HTMLElement>(id: string) => root.querySelector<T>(`#${id}`)!
const meta = (change: Partial<ShotMeta> = {}) => ({ view: 'orbit', eyeView: '', ...change }) as ShotMeta
let flow: PhotoFlow

/**
 * Numbered from `from`: `photos(2, 1)` gives just `p2`, which follows on from `photos(0, 2)`.
 */
const photos = (from: number, count: number): HistoryPhoto[] =>
  Array.from({ length: count }, (_, at) => ({
    id: `p${from + at}`,
    imageUrl: 'https://x/p',
    thumbUrl: 'https://x/t',
    objectKey: '',
    createdAt: '2026-03-09T00:05:00Z',
  }))

/**
 * `change` is spread last, so it can replace the whole host, even with undefined; `source` swaps
 * single methods of the default one.
 */
function start(change: Partial<PhotoFlowOptions> = {}, source: Partial<PhotoHistorySource> = {}) {
  const options = {
    DEZAZ_THEME: true,
    app: { exportBlob: vi.fn() },
    showToast: vi.fn(),
    shareOrDownload: vi.fn(),
    applyDezazSheet: vi.fn(),
    setEditMode: vi.fn(),
    setShotPreview: vi.fn(),
    getLastShot: () => new Blob(['shot']),
    getLastShotMeta: () => meta(),
    state: { editMode: true },
    lockRefs: true,
    generate: vi.fn(async () => null),
    historySource: {
      list: vi.fn(async () => ({ photos: [], nextCreatedAt: '', nextId: '' })),
      completedPhoto: vi.fn(() => null),
      open: vi.fn(),
      openCompleted: vi.fn(async () => true),
      ...source,
    },
    ...change,
  } satisfies PhotoFlowOptions
  flow = createPhotoFlow(options)
  return options
}

/**
 * An address without a blob is enough for a person to count as present.
 */
const showBoth = () => {
  flow.setRef('A', null, { persist: false, displayUrl: 'https://x/a' })
  flow.setRef('B', null, { persist: false, displayUrl: 'https://x/b' })
}

beforeEach(() => {
  // Clears the recorded calls only; the mocked implementations stay in place.
  vi.clearAllMocks()
  // Fresh markup for each test, and set as the root before `start`, because the flow looks up its
  // elements while it is being created.
  fillCoupleSelfieRoot(root, pageText)
  setQualityRoot(root)
})
afterEach(() => flow.release())

test.each([
  ['both', meta(), '请上传双方照片'],
  ['the partner', meta({ view: 'selfie', eyeView: 'A' }), '请上传照片'],
])('a shot of %s wants their reference photos', async (_who, shotMeta, text) => {
  const { showToast, generate } = start({ getLastShotMeta: () => shotMeta })
  await flow.handleCouplePhoto()
  expect(showToast).toHaveBeenCalledWith(text)
  // Adds only B. In the selfie seen through A's eyes B is the one person needed, so the second try
  // generates; in the shot of both, A is still missing.
  flow.setRef('B', null, { persist: false, displayUrl: 'https://x/b' })
  await flow.handleCouplePhoto()
  expect(generate).toHaveBeenCalledTimes(text === '请上传照片' ? 1 : 0)
})

test('one photo at a time; it covers the composer until the host shows it', async () => {
  const { generate, historySource, setEditMode } = start()
  showBoth()
  // Not awaited: the call runs up to its first wait, by which time it is busy and the cover is up.
  // The second call then returns at once.
  const made = flow.handleCouplePhoto()
  void flow.handleCouplePhoto()
  expect(element('photo-loading').hidden).toBe(false)
  expect(element<HTMLButtonElement>('shot-preview-save').disabled).toBe(true)
  await made
  expect(generate).toHaveBeenCalledOnce()
  expect(setEditMode).toHaveBeenCalledWith(false)
  expect(historySource.openCompleted).toHaveBeenCalledOnce()
  // The bar was filled to 100 before the cover went away.
  expect([element('photo-loading').hidden, flow.getProgress()]).toEqual([true, 100])
})

// An ordinary failure gives a toast, a battery shortage the banner instead, and leaving the page
// neither.
test.each([
  ['model_busy', '合照失败，请重试'],
  ['battery_insufficient', ''],
  ['couple_selfie_left', ''],
])('after "%s" the user reads "%s"', async (message, text) => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const { showToast, setShotPreview } = start({
    generate: async () => {
      throw new Error(message)
    },
  })
  showBoth()
  await flow.handleCouplePhoto()
  expect(vi.mocked(showToast).mock.calls.flat()).toEqual(text ? [text] : [])
  expect(showBatteryInsufficientBanner).toHaveBeenCalledTimes(message === 'battery_insufficient' ? 1 : 0)
  // The preview is closed when making starts. A failure brings it back, but after leaving nothing
  // more is called, so the last value stays false.
  expect(setShotPreview).toHaveBeenLastCalledWith(message !== 'couple_selfie_left')
})

test('of two photos picked for one person the later one stays', async () => {
  // Holds the resolvers, so the test decides in which order the two uploads are answered.
  const answers: ((url: string) => void)[] = []
  start({ onPickRef: () => new Promise((resolve) => answers.push(resolve)) })
  const tile = root.querySelector('.shot-ref[data-who=A]')!
  const pick = () => {
    const input = tile.querySelector<HTMLInputElement>('input[type=file]')!
    // `files` can't simply be assigned an array, so the property is redefined; `configurable` lets
    // the second pick do it again.
    Object.defineProperty(input, 'files', { configurable: true, value: [new File([''], 'me.png')] })
    input.dispatchEvent(new Event('change'))
  }
  pick()
  pick()
  answers[1]?.('https://x/second')
  await vi.waitFor(() => expect(tile.querySelector('img')?.src).toBe('https://x/second'))
  // The first upload is still open, and the button waits for it although its result will be
  // dropped.
  expect(element<HTMLButtonElement>('shot-preview-save').disabled).toBe(true)
  answers[0]?.('https://x/first')
  await vi.waitFor(() => expect(element<HTMLButtonElement>('shot-preview-save').disabled).toBe(false))
  // The late answer must not replace the newer photo.
  expect(tile.querySelector('img')?.src).toBe('https://x/second')
})

test('the record loads on while it is too short to scroll, and back closes it', async () => {
  const list = vi
    .fn()
    .mockResolvedValueOnce({ photos: photos(0, 2), nextCreatedAt: 't', nextId: 'p1' })
    .mockResolvedValueOnce({ photos: photos(2, 1), nextCreatedAt: '', nextId: '' })
  const { historySource } = start({}, { list })
  const rows = element('photo-history-list')
  // An element without layout reports a height of 0, which the sheet takes as not displayed and so
  // wouldn't load on.
  Object.defineProperty(rows, 'clientHeight', { value: 300 })
  await flow.openPhotoHistory()
  // `show` doesn't wait for the further page, so the test has to.
  await vi.waitFor(() => expect(rows.childElementCount).toBe(3))
  // The cursor is made from the two `next` fields of the first answer. The second answer leaves
  // them empty, which ends the loading.
  expect(list).toHaveBeenLastCalledWith({ cursor: { createdAt: 't', id: 'p1' } })
  // 00:05 UTC reads as 08:05, eight hours ahead.
  expect(rows.querySelector('time')?.textContent).toBe('3月9日 08:05')

  // The first call closes the sheet; the second finds nothing open.
  expect([flow.closeTopLayer(), flow.closeTopLayer()]).toEqual([true, false])
  // Each row here has only its open button, so index 2 is the third photo. The rows stay in the
  // list after the sheet is closed.
  rows.querySelectorAll('button')[2]?.click()
  // The host gets the photos of both pages, not just the one that was tapped.
  const shown = ['p0', 'p1', 'p2'].map((id) => expect.objectContaining({ id }))
  expect(historySource.open).toHaveBeenCalledWith('p2', shown)
})

test('without a host photos stay on this device until they are deleted', async () => {
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:photo')
  // Undefined removes the default host, so the flow uses the local shelf.
  const { shareOrDownload } = start({ historySource: undefined, generate: async () => new Blob(['photo']) })
  showBoth()
  await flow.handleCouplePhoto()
  // Making a photo ends by opening it, so the viewer's options are already there.
  const { items, currentId, onSave } = vi.mocked(openPhotoPreview).mock.lastCall![0]
  expect(items.map(({ id }) => id)).toEqual([currentId])
  onSave(currentId)
  expect(shareOrDownload).toHaveBeenCalledWith(expect.anything(), `梦女合照-${currentId}.png`)

  await flow.openPhotoHistory()
  const rows = element('photo-history-list')
  rows.querySelector<HTMLElement>('.photo-history-delete')?.click()
  expect(element('photo-confirm').hidden).toBe(false)
  // Only this confirmation deletes; the row's button merely asks. Deleting and reloading go on in
  // the background, hence the wait for an empty list.
  element('photo-confirm-ok').click()
  await vi.waitFor(() => expect(rows.childElementCount).toBe(0))
  expect(element('photo-history-empty').hidden).toBe(false)
})
