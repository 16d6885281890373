/*
 * Tests the portrait helpers without a server or a real picker. The picker and the toast are
 * mocked, while preloading, sending and sleeping are passed in as functions, so the tests decide
 * what arrives when and needn't wait for real pauses.
 */
import { expect, it, vi } from 'vitest'
import { buildPortraitAppearanceText } from './generate/appearance-text'
import { createWriterPortraitLensCache } from './generate/lens-cache'
import { ackWriterPortraitSeenOnce, createWriterPortraitPresenceSync } from './generate/portrait-session'
import { recordTimeLabel } from './generate/record-time'
import { createPortraitDraft, portraitPhotoSource } from './portrait-draft'

/**
 * Vitest moves `vi.mock` above the imports, so the function that its factory uses must be hoisted
 * as well.
 */
const pick = vi.hoisted(() => vi.fn())
vi.mock('@/ui/media/pick-image', () => ({ pickImage: pick }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: vi.fn() }))

const file = (name: string) => new File(['x'], name, { type: 'image/png' })

it('owns only the previews that it has made', async () => {
  const revoke = vi.spyOn(URL, 'revokeObjectURL')
  const draft = createPortraitDraft({ autoDispose: false })
  draft.setPreviewUrl('photo', 'https://a.example/saved.png')
  // The key is blank after trimming, so the draft refuses the photo and stays as it was.
  expect(draft.applyGeneratedPhoto(' https://a.example/new.png ', ' ')).toBe(false)
  expect(draft.applyGeneratedPhoto('https://a.example/new.png', 'key')).toBe(true)
  expect(portraitPhotoSource(draft)).toEqual({ catalogPhoto: false, objectKey: 'key' })
  // Two addresses from outside have been set by now, and replacing the first must not revoke it.
  expect(revoke).not.toHaveBeenCalled()

  let finish = (_picked: File) => {}
  // The executor runs at once, so `finish` is the real resolver before the pick begins.
  pick.mockReturnValue(new Promise<File>((resolve) => (finish = resolve)))
  const picking = draft.pickPhoto()
  draft.pickAvatar(file('dropped.png'))
  expect([draft.avatarFile, draft.pickingKind]).toEqual([null, 'photo'])
  finish(file('own.png'))
  await picking
  expect(portraitPhotoSource(draft)).toEqual({ catalogPhoto: false, objectKey: '' })
  const own = draft.photoPreviewUrl
  draft.remove('photo')
  expect(revoke).toHaveBeenCalledWith(own)
  expect(portraitPhotoSource(draft)).toEqual({ catalogPhoto: true, objectKey: '' })

  // The mock returns the same promise, settled by now. Code after an await still runs later, so
  // `dispose` gets in before the file is stored.
  const late = draft.pickPhoto()
  draft.dispose()
  await late
  expect([draft.photoFile, draft.photoPreviewUrl]).toEqual([null, ''])
})

it('describes the character, or only the looks when all is too long', () => {
  const given = { gender: '女', age: '25', height: '170厘米', occupation: [' 医生 ', ''], personality: '' }
  expect(buildPortraitAppearanceText({ ...given, appearance: '短发' })).toBe(
    '性别女\n年龄25岁\n身高170cm\n职业医生\n短发',
  )
  // The other four lines would add 23 characters with their breaks, 2513 in all. They are left out
  // whole, and the looks come back uncut.
  const appearance = '长'.repeat(2490)
  expect(buildPortraitAppearanceText({ ...given, appearance })).toBe(appearance)
})

it('keeps the lenses of the load that began last, for their user alone', () => {
  const preload = vi.fn()
  const cache = createWriterPortraitLensCache(preload)
  const lists = ['old', 'new'].map((id) => ({
    lenses: [{ id, sampleImageUrl: 'https://a.example/s.png' }],
    userLenses: [],
    traits: [],
  })) as never[]
  // The numbers are 1 and 2. Once 2 is committed, 1 is no longer above the applied number and is
  // refused.
  const [first, second] = [cache.reserve('u'), cache.reserve('u')]
  expect(cache.commit('u', lists[1]!, second)).toBe(true)
  expect(cache.commit('u', lists[0]!, first)).toBe(false)
  expect(cache.read('u')?.lenses[0]?.id).toBe('new')
  expect(cache.read('other')).toBeNull()
  // The refused list returns before the preloading, so its picture isn't asked for.
  expect(preload).toHaveBeenCalledTimes(1)
})

it('counts on from the server’s number, and repeats what did not arrive', async () => {
  const sleep = vi.fn(() => Promise.resolve())
  const send = vi
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValueOnce({ applied: false, seq: 7 })
    .mockResolvedValue({ applied: true, seq: 8 })
  const presence = createWriterPortraitPresenceSync(send, sleep)
  await presence.sync(true)
  // A failed send is repeated under its own number, 1. The answer that 7 was already reached moves
  // the count on, so the next message carries 8.
  expect(send.mock.calls).toEqual([
    [true, 1],
    [true, 1],
    [true, 8],
  ])
  presence.retire()
  await presence.sync(false)
  expect(send).toHaveBeenCalledTimes(3)

  const ack = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(undefined)
  await Promise.all([
    ackWriterPortraitSeenOnce('j', ack, sleep),
    ackWriterPortraitSeenOnce(' j ', ack, sleep),
  ])
  // Both ids trim to 'j', and the second call returns at once because the first has noted it. The
  // two sends are the first call's failure and its repeat.
  expect(ack).toHaveBeenCalledTimes(2)
})

// Now is 2 May 2026, 20:00, as months count from 0. Calendar days decide and not hours: 23:59 the
// evening before is only some 20 hours ago, yet reads as yesterday. Times are built and read in
// local time, so the zone of the machine doesn't matter.
it.each([
  [new Date(2026, 4, 2, 9, 5), '今天 09:05'],
  [new Date(2026, 4, 1, 23, 59), '昨天 23:59'],
  [new Date(2026, 0, 3), '1月3日'],
  [new Date(2025, 11, 31), '2025年12月31日'],
])('%s reads %s', (time, label) => {
  expect(recordTimeLabel(time.toISOString(), new Date(2026, 4, 2, 20))).toBe(label)
  expect(recordTimeLabel('?')).toBe('')
})
