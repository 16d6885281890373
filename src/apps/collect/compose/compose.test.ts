/*
 * Tests the composer's rules and its way of saving: dates, the remembered reader, when an entry
 * may be saved, and what a submit does about uploads, lost answers and invitations. The collect
 * actions, the uploads and the toast are mocks, while the rules and useCollectManualSubmit run for
 * real. The mocks are shared, and beforeEach clears their recorded calls but not an implementation
 * set with mockResolvedValue.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Friendship } from '@/apps/chat/data/rules/friend-records'
import { normalizeCollectItem } from '../data/normalize-item'
import { collectDateKeyOfIso, occurredAtForDateKey } from './entry-dates'
import { lastAudience, rememberAudience } from './last-audience'
import { canSubmitManualEntry, type ManualEntrySubmitInput } from './manual-entry'
import { useCollectManualSubmit } from './use-collect-manual-submit'

/**
 * vi.mock is hoisted above the imports, so what its factories hand out must be created in
 * vi.hoisted to exist in time.
 */
const { actions, deleteUploadedMedia, toast, describeMedia, uploadImage } = vi.hoisted(() => ({
  actions: {
    ingest: vi.fn(),
    createComment: vi.fn(),
    updateItemBody: vi.fn(),
    updateManualItem: vi.fn(),
    refreshItemIntoLoadedPrefix: vi.fn(async () => null),
    markAudienceReady: vi.fn(async () => ({})),
  },
  deleteUploadedMedia: vi.fn(async () => undefined),
  toast: vi.fn(),
  describeMedia: vi.fn(),
  uploadImage: vi.fn(async () => ({ objectKey: 'photo' })),
}))
vi.mock('@/core/root/use-collect', () => ({ useCollect: () => ({ actions, api: { describeMedia } }) }))
vi.mock('@/ui/media/upload-image', () => ({ uploadImage }))
vi.mock('@/ui/media/upload-media', () => ({ deleteUploadedMedia }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: toast }))
beforeEach(() => void vi.clearAllMocks())

test('an entry of today has the time of now, an earlier one stands at the end of its day', () => {
  // Built from local parts, as the date keys are local days; months count from 0, so 2 is March.
  const now = new Date(2026, 2, 8, 10)
  expect(occurredAtForDateKey('2026-03-08', now)).toBe(now.toISOString())
  expect(occurredAtForDateKey('2026-03-05', now)).toBe(new Date(2026, 2, 5, 23, 59, 59, 999).toISOString())
  // Text that doesn't parse as a date falls back to the day of now.
  expect(collectDateKeyOfIso('soon', now)).toBe('2026-03-08')
  expect(collectDateKeyOfIso(new Date(2026, 0, 2).toISOString(), now)).toBe('2026-01-02')
})

test('the reader of last time is offered again while they are a friend', () => {
  const choice = { audienceCharacterId: 'npc', audienceCharacterName: '旧名' }
  const friend = (peerCharacterId: string, peerCharacterType: string) =>
    ({ peerCharacterId, peerCharacterType, peerDisplayName: '阿岚' }) as Friendship
  rememberAudience('me', choice)
  // Without any friends to compare with, the stored choice comes back unchanged, old name
  // included. With a list, the name is the friend's current one.
  expect(lastAudience('me', [])).toEqual(choice)
  expect(lastAudience('me', [friend('npc', 'npc')])).toEqual({ ...choice, audienceCharacterName: '阿岚' })
  // The id matches, but a friend of type persona can't be the reader.
  expect(lastAudience('me', [friend('npc', 'persona')])).toBeNull()
  expect(lastAudience('other', [])).toBeNull()
  rememberAudience('me', null)
  expect(lastAudience('me', [])).toBeNull()
})

test('an entry can be saved as soon as it holds something', () => {
  const nothing = { text: '', photoCount: 0, hasRecording: false, editingItem: null }
  // The limit for comments includes its last character: 200 pass, 201 don't. Words alone don't
  // make a photo entry, while a title alone is enough for an entry that is being edited.
  const rows = [
    ['comment', { text: ' ' }, false],
    ['comment', { text: '字'.repeat(201) }, false],
    ['comment', { text: '字'.repeat(200) }, true],
    ['image', { text: '有字' }, false],
    ['audio', { hasRecording: true }, true],
    ['text', { editingItem: normalizeCollectItem({ title: '题' }) }, true],
  ] as const
  for (const [mode, given, can] of rows) {
    expect(canSubmitManualEntry({ ...nothing, mode, ...given }), mode).toBe(can)
  }
})

const photoEntry: ManualEntrySubmitInput = {
  folderId: 'f',
  mode: 'image',
  title: '',
  bodyText: '',
  occurredAt: '2026-01-01T00:00:00.000Z',
  editingItem: null,
  imageFiles: [new File(['x'], 'a.png')],
  audio: null,
  hostItemId: '',
  parentCommentItemId: '',
  audience: { audienceCharacterId: 'npc', audienceCharacterName: '阿岚' },
}

// The first send times out, so its photo is kept. The second has the same content 30 seconds later
// on the same day, and is taken for the same entry; its refusal is what finally deletes the photo.
test('a photo is deleted with the entry that was refused, and sent again with one whose answer was lost', async () => {
  const { submit } = useCollectManualSubmit()
  actions.ingest.mockRejectedValueOnce(new Error('signal_submit_timeout'))
  await expect(submit(photoEntry)).rejects.toThrow()
  expect(deleteUploadedMedia).not.toHaveBeenCalled()
  actions.ingest.mockRejectedValueOnce(Object.assign(new Error('no'), { outcome: 'refused' }))
  const laterToday = photoEntry.occurredAt.replace('00:00:00', '00:00:30')
  await expect(submit({ ...photoEntry, occurredAt: laterToday })).rejects.toThrow('no')
  const [lost, again] = actions.ingest.mock.calls.slice(-2)
  // Equal arguments mean that the retry went out with the first time and the first object key, not
  // with laterToday.
  expect(again).toEqual(lost)
  expect(uploadImage).toHaveBeenCalledTimes(1)
  expect(deleteUploadedMedia).toHaveBeenCalledWith('photo')
})

test('the invited reader is told what a photo shows; the entry stays when that fails', async () => {
  actions.ingest.mockResolvedValue({ collectionItemId: 'new' })
  describeMedia.mockResolvedValueOnce([{ objectKey: 'photo', description: '海' }])
  expect(await useCollectManualSubmit().submit(photoEntry)).toBe('new')
  // submit answers before the invitation is done, so the test has to wait for the call.
  await vi.waitFor(() => expect(actions.markAudienceReady).toHaveBeenCalled())
  const seen = { itemId: 'new', descriptions: [{ description: '海' }] }
  expect(actions.markAudienceReady.mock.calls.at(0)).toMatchObject([seen, expect.anything()])
  expect(toast).not.toHaveBeenCalled()

  describeMedia.mockRejectedValueOnce(new Error('dark'))
  // ingest still resolves with the id set above, so only the description fails here and the submit
  // itself succeeds.
  await useCollectManualSubmit().submit(photoEntry)
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith('先存下来了，这次没有邀请'))
})

test('only hand-written entries have a date and title to change', async () => {
  const change = (raw: object) =>
    useCollectManualSubmit().submit({
      ...photoEntry,
      mode: 'text',
      bodyText: ' 新 ',
      editingItem: normalizeCollectItem({ id: 'i', ...raw }),
    })
  // A collected message and a comment, even one written by hand, both take the path that changes
  // the body alone.
  await change({ sourceKind: 'message' })
  await change({ contentType: 'comment', sourceKind: 'manual' })
  expect(actions.updateItemBody).toHaveBeenCalledTimes(2)
  expect(actions.updateItemBody.mock.calls[0]?.[0]).toEqual({ itemId: 'i', folderId: 'f', bodyText: '新' })
  await change({ sourceKind: 'manual' })
  expect(actions.updateManualItem).toHaveBeenCalledOnce()
})
