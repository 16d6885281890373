import { beforeEach, expect, test, vi } from 'vitest'
import { pendingFriendCirclePosts } from '../data/pending-posts'
import { useFriendcirclePostDraft } from './post-draft'
import { readVisibility, storeVisibility } from './visibility-preference'

const createPost = vi.hoisted(() => vi.fn())
const acting = vi.hoisted(() => ({ characterId: 'me' as string | null }))

vi.mock('@/core/root/use-friendcircle', () => ({ useFriendcircle: () => ({ actions: { createPost } }) }))
vi.mock('@/core/root/use-wechat', () => ({
  useWechat: () => ({ loadFriendships: async () => undefined, friendships: () => [] }),
}))
vi.mock('@/core/session/access', () => ({
  forgetOnUserChange: () => undefined,
  sessionUserId: { value: 'u' },
}))
vi.mock('@/core/session/acting-identity', () => ({
  getActingCharacterId: () => acting.characterId,
  getActingVirtualAccountId: () => 'account',
  useEffectiveMask: () => ({
    characterId: {
      get value() {
        return acting.characterId
      },
    },
    virtualAccountId: { value: 'account' },
    displayName: { value: ' 小满 ' },
    avatarUrl: { value: null },
  }),
}))

const draft = useFriendcirclePostDraft()
const friend = { characterId: 'c', virtualAccountId: 'v', displayName: '林夏' }

beforeEach(() => {
  acting.characterId = 'me'
  createPost.mockReset().mockResolvedValue({})
  draft.resetDraft()
  draft.setVisibilityPublic()
})

test('a post is handed on, and its text is free for the next one', async () => {
  expect(draft.publish()).toBe(false)
  draft.body.value = ' 晚安 '
  expect(draft.publish()).toBe(true)
  const [pending] = pendingFriendCirclePosts.value
  expect(pending).toMatchObject({ status: 'publishing', body: '晚安', authorDisplayName: '小满' })
  expect(createPost).toHaveBeenCalledWith(
    expect.objectContaining({ body: '晚安', visibilityMode: 'public' }),
    pending!.clientEventId,
  )
  expect(draft.body.value).toBe('')
})

test('a post that failed says so in the feed', async () => {
  createPost.mockRejectedValue(new Error('signal_timeout'))
  draft.body.value = '晚安'
  draft.publish()
  await vi.waitFor(() => expect(pendingFriendCirclePosts.value[0]?.status).toBe('failed'))
  expect(pendingFriendCirclePosts.value[0]?.errorText).toBe('处理时间过长，请重试')
})

test('without an identity the draft stays', () => {
  acting.characterId = null
  draft.body.value = '晚安'
  expect(draft.publish()).toBe(false)
  expect([draft.body.value, draft.displayError.value]).toEqual(['晚安', '发布失败，请稍后重试'])
})

test('a post for chosen friends needs one', () => {
  draft.body.value = '晚安'
  draft.setSelectedVisibilityFriends([])
  expect(draft.canPublish.value).toBe(false)
  draft.setSelectedVisibilityFriends([friend])
  expect(draft.canPublish.value).toBe(true)
})

test('a choice of friends who are gone becomes everybody', async () => {
  const key = 'friendcircle.visibilityPreference:v1:me:account'
  storeVisibility(key, { mode: 'selected', friends: [friend] })
  await draft.restoreVisibilityPreference()
  expect(draft.visibilityMode.value).toBe('public')
  expect(readVisibility(key)).toEqual({ mode: 'public', friends: [] })
})
