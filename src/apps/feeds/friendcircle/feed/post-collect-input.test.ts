/*
 * Checks which posts become a collect input, what is left out of it, and which preview pictures
 * may be collected. `collect` wraps a case's few fields in a minimal post and gives back either
 * the built input or the refusal text, so a single `expect` serves both outcomes.
 */
import { expect, test } from 'vitest'
import type { FriendCirclePost } from '../data/friendcircle-records'
import { normalizePreviewSlides, previewSlideCapabilities } from '../preview/preview-slides'
import { buildFriendCircleCollectInput } from './post-collect-input'

const AUTHOR = '7c9e6679-7425-40de-944b-e07fc1f90ae7'
const context = {
  userId: 'u',
  viewerCharacterId: AUTHOR,
  viewerDisplayName: '小满',
  translationPending: false,
}
const collect = (post: object, changes = {}) => {
  // The case's fields are spread last and win over the defaults. The empty `createdAt` is why the
  // expected input has no `occurredAt`.
  const whole = { postId: 'p', body: '', author: {}, authorCharacterId: AUTHOR, createdAt: '', ...post }
  const result = buildFriendCircleCollectInput(whole as FriendCirclePost, { ...context, ...changes })
  return result.ok ? result.input : result.error
}

test('a post is collected with its words and the user’s own pictures', () => {
  const media = ['corvane/u/a.png', 'corvane/other/b.png'].map((objectKey) => ({ objectKey, url: '' }))
  const post = { body: ' sea ', zhTranslation: '海', media, author: { characterName: '我' } }
  expect(collect(post)).toEqual({
    sourceAppId: 'vidavodidoraredezid',
    sourceKind: 'post',
    sourceRef: 'p',
    bodyText: 'sea',
    zhTranslation: '海',
    media: [{ kind: 'image', objectKey: 'corvane/u/a.png' }],
    relatedCharacterId: AUTHOR,
    relatedCharacterName: '小满',
  })
})

// The rows end at three different exits: no text and no picture, a translation still on its way,
// and 4001 characters.
test.each([
  [{}, {}, '这条动态暂时不能收藏'],
  [{ body: 'sea', canRequestZhTranslation: true }, { translationPending: true }, '这条动态暂时不能收藏'],
  [{ body: '长'.repeat(4001) }, {}, '正文过长'],
])('a post of %o can’t be collected', (post, changes, error) => {
  expect(collect(post, changes)).toBe(error)
})

test('a picture can be collected when it is the user’s own', () => {
  const slides = normalizePreviewSlides([
    { src: 'https://a.example/corvane/u/a.png' },
    { src: 'https://a.example/corvane/other/a.png' },
    { src: 'https://a.example/x.png', objectKey: 'corvane/u/a.png', collectable: false },
  ])
  // The first slide is accepted by its address alone, while the third is refused by `collectable:
  // false` although its key is the user's own.
  expect(slides.map((slide) => previewSlideCapabilities(slide, 'u').canCollect)).toEqual([true, false, false])
})
