/*
 * Drives the shared post draft through publishing, changing persona and choosing who may see a
 * post, with the queue, session and friend list replaced by mocks. The draft is a single
 * module-wide object, so `beforeEach` puts it back before each test. The acting character is a
 * real ref, because the draft watches it to set texts aside.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { pendingFriendCirclePosts } from '../data/pending-posts'
import { useFriendcirclePostDraft } from './post-draft'
import { readVisibility, storeVisibility } from './visibility-preference'

/**
 * Vitest lifts `vi.mock` above the imports, so what the factories use has to be hoisted with them.
 */
const queuePost = vi.hoisted(() => vi.fn())
const acting = await vi.hoisted(async () => {
  // Vue is imported inside, since the file's own imports have not run yet when this does.
  const { ref } = await import('vue')
  return { characterId: ref<string | null>('me') }
})

vi.mock('./post-tasks', () => ({ queuePost }))
vi.mock('@/core/root/use-wechat', () => ({
  useWechat: () => ({ loadFriendships: async () => undefined, friendships: () => [] }),
}))
vi.mock('@/core/session/access', () => ({
  forgetOnUserChange: () => undefined,
  sessionUserId: { value: 'u' },
}))
vi.mock('@/core/session/acting-identity', () => ({
  getActingCharacterId: () => acting.characterId.value,
  getActingVirtualAccountId: () => 'account',
  useEffectiveMask: () => ({
    characterId: acting.characterId,
    virtualAccountId: { value: 'account' },
    displayName: { value: ' 小满 ' },
    avatarUrl: { value: null },
  }),
}))

const draft = useFriendcirclePostDraft()
const friend = { characterId: 'c', virtualAccountId: 'v', displayName: '林夏' }

// The persona comes first: changing it resets the draft by itself, and `setVisibilityPublic`
// stores its choice under whoever is acting.
beforeEach(() => {
  acting.characterId.value = 'me'
  queuePost.mockReset()
  draft.resetDraft()
  draft.setVisibilityPublic()
})

test('a post is handed on, and its text is free for the next one', async () => {
  // An empty draft is refused before anything is queued.
  expect(draft.publish()).toBe(false)
  draft.body.value = ' 晚安 '
  expect(draft.publish()).toBe(true)
  const [pending] = pendingFriendCirclePosts.value
  expect(pending).toMatchObject({ status: 'publishing', body: '晚安', authorDisplayName: '小满' })
  expect(queuePost).toHaveBeenCalledWith(
    pending,
    expect.objectContaining({ body: '晚安', visibilityMode: 'public' }),
  )
  expect(draft.body.value).toBe('')
})

test('what one persona has begun to write waits while another one acts, and for whom', async () => {
  storeVisibility('friendcircle.visibilityPreference:v1:other:account', { mode: 'public', friends: [] })
  draft.setVisibilityPrivate()
  draft.body.value = '晚安'
  // The watcher runs at once on this assignment, so the text and its private setting are set aside
  // before the next line. The other persona then starts empty and restores its own "public".
  acting.characterId.value = 'other'
  await draft.restoreVisibilityPreference()
  expect([draft.body.value, draft.visibilityMode.value]).toEqual(['', 'public'])
  acting.characterId.value = 'me'
  // The returned text makes `hasDraft` true, so this restore leaves the private setting alone.
  await draft.restoreVisibilityPreference()
  expect([draft.body.value, draft.visibilityMode.value]).toEqual(['晚安', 'private'])
})

test('without an identity the draft stays', () => {
  // Has to come before the text, which would otherwise be set aside for "me". The text alone
  // satisfies `canPublish`, so the failure comes from the identity check inside `publish`.
  acting.characterId.value = null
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

// The mocked friend list is empty, so nobody of the stored choice remains. The fallback to public
// is also written back, which the last line checks.
test('a choice of friends who are gone becomes everybody', async () => {
  const key = 'friendcircle.visibilityPreference:v1:me:account'
  storeVisibility(key, { mode: 'selected', friends: [friend] })
  await draft.restoreVisibilityPreference()
  expect(draft.visibilityMode.value).toBe('public')
  expect(readVisibility(key)).toEqual({ mode: 'public', friends: [] })
})
