import { randomUUID } from 'node:crypto'
import { portraitOf } from '../art/lenses'
import { drawPortrait } from '../art/portraits'
import type { Backend, CreateDomain } from '../context'
import { notify } from '../engagement/notify'
import { ApiFailure, text } from '../http'
import { MARKETPLACE } from '../people/marketplace'
import { randomName } from '../people/names'
import { traitsOfWish } from '../people/wish-words'
import { activePersonaOf, charactersOf, onPeopleGone } from './characters'
import { mediaUrl, onMediaUseAsked, ownMediaKey, storeMedia } from './media'

interface WishRecord {
  id: string
  ownerUserId: string
  status: 'pending' | 'generated' | 'failed'
  answers: { mode: 'sentence' | 'template'; wishText?: string; sourceTemplateId?: string }
  displayName: string
  structuredProfile: Record<string, unknown>
  photoKey: string | null
  characterId: string | null
  createdAt: string
}

const FORMING_MS = 9000
const PENDING_MAX = 3
const COST = 5
const MORE_IMAGES_COST = 3

const wishesIn = (backend: Backend) =>
  backend.state.slice('wishes', () => ({ wishes: [] as WishRecord[] })).wishes

/** Whoever is made of it stands in its `characterId` from then on. */
export const findWish = (backend: Backend, userId: string, id: string): WishRecord | undefined =>
  wishesIn(backend).find((wish) => wish.id === id && wish.ownerUserId === userId)

function toWire(wish: WishRecord) {
  const { id, status, answers, displayName, structuredProfile, photoKey, characterId, createdAt } = wish
  const catalogPhotoUrl = photoKey ? mediaUrl(photoKey) : ''
  return { id, status, answers, displayName, structuredProfile, characterId, createdAt, catalogPhotoUrl }
}

/** Characters made from a sentence, a few pictures, or somebody whom the user likes. */
export const wishes: CreateDomain = (backend) => {
  onMediaUseAsked(backend, (key) => wishesIn(backend).some(({ photoKey }) => photoKey === key))
  onPeopleGone(backend, (userId) => {
    const all = wishesIn(backend)
    all.splice(0, all.length, ...all.filter(({ ownerUserId }) => ownerUserId !== userId))
  })

  function answersOf(userId: string, payload: Record<string, unknown>): WishRecord['answers'] {
    if (payload.mode === 'template') {
      const sourceTemplateId = text(payload.sourceTemplateId)
      if (MARKETPLACE.some(({ key }) => key === sourceTemplateId))
        return { mode: 'template', sourceTemplateId }
      throw new ApiFailure(404, 'template_not_found_or_not_usable', '这个模板暂时不能许愿')
    }
    const images = Array.isArray(payload.imageObjectKeys) ? payload.imageObjectKeys : []
    for (const key of images) ownMediaKey(backend, userId, key)
    const wishText = text(payload.wishText).trim()
    if (wishText || images.length) return { mode: 'sentence', wishText }
    throw new ApiFailure(400, 'wish_required', '请先许下一个愿望')
  }

  function comeTrue(wish: WishRecord): void {
    if (wish.status !== 'pending') return
    const { ownerUserId, answers } = wish
    const template = MARKETPLACE.find(({ key }) => key === answers.sourceTemplateId)
    const traits = traitsOfWish(answers.wishText || wish.id)
    const gender = text(template?.profile.gender) || traits.gender
    const known = charactersOf(backend, ownerUserId).map(({ displayName }) => displayName)
    const summary = `听见愿望就赶来的人。平时是${traits.occupation}，忙完第一件事就是来找你，记得你说过的每件小事。`
    const { occupation, personality, hobbies, mbti } = traits
    const own = {
      occupation: [occupation],
      personality,
      hobbies,
      mbti,
      age: '25',
      height: gender === '男' ? '184' : '167',
    }
    Object.assign(wish, {
      status: 'generated',
      displayName: randomName(gender, known) ?? '阿遥',
      structuredProfile: {
        ...own,
        ...template?.profile,
        gender,
        relationship: '朋友',
        common_language: '中文',
        role_summary: summary,
      },
      photoKey: storeMedia(
        backend,
        ownerUserId,
        new TextEncoder().encode(
          drawPortrait(template?.portrait ?? portraitOf(`${gender}${answers.wishText}`)),
        ),
      ),
    })
    backend.state.changed()
    notify(backend, ownerUserId, {
      source: 'tuijian',
      category: 'tuijian_wish_ready',
      title: '许愿瓶',
      body: `${wish.displayName}听见了你的愿望`,
      target: 'tuijian_wish_records',
      params: { draftId: wish.id },
    })
  }
  const form = (wish: WishRecord) => backend.later(FORMING_MS, () => comeTrue(wish))
  for (const wish of wishesIn(backend)) if (wish.status === 'pending') form(wish)

  return {
    routes(app) {
      const base = '/v1/tuijian/wish-character'
      app.get(`${base}/templates`, (context) =>
        context.json({
          generationBatteryCost: COST,
          multiImageBatteryExtra: MORE_IMAGES_COST,
          items: MARKETPLACE.map(({ key, displayName, profile }) => ({
            id: key,
            displayName,
            structuredProfile: profile,
            referencePhotoUrl: `/media/portraits/${key}.svg`,
            avatarUrl: `/media/portraits/${key}.svg`,
          })),
        }),
      )
      app.get(`${base}/drafts`, (context) => {
        const { userId } = context.get('session')
        const own = wishesIn(backend).filter(({ ownerUserId }) => ownerUserId === userId)
        return context.json({ items: own.reverse().map(toWire) })
      })
      app.get(`${base}/drafts/:id`, (context) => {
        const wish = findWish(backend, context.get('session').userId, context.req.param('id'))
        if (!wish) throw new ApiFailure(404, 'wish_draft_not_found', '没有找到这个愿望')
        return context.json({ draft: toWire(wish) })
      })
    },
    signals: {
      'tuijian.wish_character_draft_request': ({ userId, payload }) => {
        if (!activePersonaOf(backend, userId)) throw new ApiFailure(400, 'no_active_mask', '请先选择当前身份')
        const pending = wishesIn(backend).filter(
          ({ ownerUserId, status }) => ownerUserId === userId && status === 'pending',
        )
        if (pending.length >= PENDING_MAX) {
          throw new ApiFailure(429, 'wish_pending_limit', '还有愿望正在成形，稍后再许下一个')
        }
        const wish: WishRecord = {
          id: randomUUID(),
          ownerUserId: userId,
          status: 'pending',
          answers: answersOf(userId, payload),
          displayName: '',
          structuredProfile: {},
          photoKey: null,
          characterId: null,
          createdAt: new Date().toISOString(),
        }
        wishesIn(backend).push(wish)
        backend.state.changed()
        form(wish)
        return { draftId: wish.id }
      },
    },
  }
}
