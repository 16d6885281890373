/*
 * Checks how a post's image fields are classified and how a mounted tile acts on them. The friend
 * circle API, the list of reference photos and the dialog are mocks, and the page counts as the
 * top one throughout. Fake timers let the polling delay pass without real waiting.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import type { FriendCirclePost } from '../data/friendcircle-records'
import FriendCircleNpcImageTile from './FriendCircleNpcImageTile.vue'
import { classifyNpcPostImage } from './photo-kind'

const api = { requestPostImage: vi.fn(), fetchPost: vi.fn() }
const listCharacterReferencePhotos = vi.fn()
const alert = vi.fn()
// `vi.mock` is hoisted above the constants, so its factory may touch `api` only inside the
// returned function, which runs later; read directly in the factory, it would not be initialized
// yet.
vi.mock('@/core/root/use-friendcircle', () => ({ useFriendcircle: () => ({ api }) }))
vi.mock('@/core/root/use-characters-rest', () => ({
  useCharactersRest: () => ({ listCharacterReferencePhotos }),
}))
vi.mock('@/ui/dialog/use-dialog', () => ({ useDialog: () => ({ alert }) }))
// The hoisted factory can't rely on the imports at the top, so it loads `ref` itself.
vi.mock('@/shell/navigation/use-is-top-page', async () => {
  const { ref } = await import('vue')
  return { useIsTopPage: () => ref(true) }
})

const post = (more: Partial<FriendCirclePost>): FriendCirclePost => ({
  postId: 'p',
  authorCharacterId: 'c',
  authorVirtualAccountId: 'v',
  authorCharacterType: 'npc',
  author: { displayName: '周屿' },
  isMine: false,
  canManage: false,
  body: '',
  createdAt: '2026-12-01T00:00:00Z',
  ...more,
})
/**
 * The spaces around the address are deliberate input: the tile has to show it trimmed, as
 * `/media/k`.
 */
const media = [{ objectKey: 'k', url: ' /media/k ' }]

beforeEach(() => {
  vi.useFakeTimers()
  for (const call of [api.requestPostImage, api.fetchPost, listCharacterReferencePhotos, alert])
    call.mockReset()
  // Vitest runs a function returned from `beforeEach` as cleanup after the test.
  return () => vi.useRealTimers()
})

// The three `completed` rows show the fallbacks: an address gives `photo`, a caption without one
// gives `view`, and neither gives `none`.
test.each([
  [{ imageStatus: 'completed', media }, 'photo'],
  [{ imageStatus: 'completed', imageCaption: '山顶' }, 'view'],
  [{ imageStatus: 'completed' }, 'none'],
  [{ imageStatus: 'blocked', imageError: 'no_reference' }, 'upload'],
  [{ imageStatus: 'processing', imageStale: true }, 'retry'],
  [{ imageStatus: 'processing' }, 'processing'],
  [{ imageStatus: 'idle' }, 'view'],
  [{}, 'none'],
] as const)('%o is shown as %s', (fields, kind) => {
  expect(classifyNpcPostImage(post(fields as Partial<FriendCirclePost>))).toBe(kind)
})

test('a photo is made when somebody looks, and an older feed doesn’t take it back', async () => {
  const making = post({ imageStatus: 'processing' })
  const done = post({ imageStatus: 'completed', media })
  api.requestPostImage.mockResolvedValue({ item: making })
  api.fetchPost.mockResolvedValue(done)
  const tile = mount(FriendCircleNpcImageTile, { props: { post: post({ imageStatus: 'idle' }) } })
  await tile.trigger('click')
  await flushPromises()
  expect(tile.attributes('aria-label')).toBe('正在下载')
  // Polling waits 2000 ms after the state turns to `processing`, so this step runs the first
  // `fetchPost`, which answers with the finished post.
  await vi.advanceTimersByTimeAsync(2000)
  expect(tile.get('img').attributes('src')).toBe('/media/k')
  await tile.setProps({ post: post({ imageStatus: 'processing', body: 'older' }) })
  expect(tile.find('img').exists()).toBe(true)
  tile.unmount()
})

test('says when the battery is empty, and finds photos that were added meanwhile', async () => {
  // The error's message is the code itself, which is what the battery text is looked up by.
  api.requestPostImage.mockRejectedValue(new Error('battery_insufficient'))
  const tile = mount(FriendCircleNpcImageTile, { props: { post: post({ imageStatus: 'idle' }) } })
  await tile.trigger('click')
  await flushPromises()
  expect(alert).toHaveBeenCalledWith(expect.objectContaining({ message: 'Corvane电量不足' }))
  tile.unmount()

  listCharacterReferencePhotos.mockResolvedValue({ photos: [{ objectKey: 'k' }] })
  const blocked = post({ imageStatus: 'blocked', imageError: 'no_reference' })
  // Both tiles wait for the same character, so one list call has to answer for both and turn each
  // from `upload` to `view`.
  const tiles = [1, 2].map(() => mount(FriendCircleNpcImageTile, { props: { post: blocked } }))
  await flushPromises()
  expect(tiles.map((each) => each.text())).toEqual(['查看', '查看'])
  expect(listCharacterReferencePhotos).toHaveBeenCalledOnce()
})
