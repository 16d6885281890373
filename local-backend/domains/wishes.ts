/*
 * Turns a wish into a draft of a new character, against payment in batteries. The signal handler
 * checks the request, charges for it, stores a pending record and starts a timer; when that runs
 * out, `comeTrue` writes the person and draws the photo, or `comeToNothing` refunds the payment.
 * The routes read the records back in wire form. Records live in the backend's state and are
 * edited in place, and wishes still pending when the domain is created get a new timer.
 */
import { randomUUID } from 'node:crypto'
import { DEFAULT_DETAILED_SETTING_CATALOG } from '../../src/creator/data/default-detailed-settings'
import { describeLooks, drawPersonPhoto, type PersonLooks } from '../art/person-photo/person-photo'
import { svgAnswer } from '../art/svg-answer'
import { releaseBatteries, spendBatteries } from '../battery/assets'
import type { Backend, CreateDomain } from '../context'
import { notify } from '../engagement/notify'
import { ApiFailure, readJson, text } from '../http'
import { writeDetail } from '../people/detail-writing'
import { MARKETPLACE, type MarketplacePerson } from '../people/marketplace'
import { randomName } from '../people/names'
import { looksFromText } from '../people/photo-of'
import { portraitUrl } from '../people/portraits'
import { writeWishedPerson } from '../people/wish-words'
import { activePersonaOf, charactersOf, findCharacter, onPeopleGone } from './characters'
import { mediaUrl, onMediaUseAsked, ownMediaKey, storeMedia } from './media'

interface WishRecord {
  id: string
  ownerUserId: string
  /**
   * Starts as pending and is settled once, as generated or failed. Until it is generated, the name
   * and profile are empty and there is no photo.
   */
  status: 'pending' | 'generated' | 'failed'
  answers: { mode: 'sentence' | 'template'; wishText?: string; sourceTemplateId?: string }
  /** Pictures that were sent along. */
  imageKeys?: string[]
  displayName: string
  structuredProfile: Record<string, unknown>
  ttsVoiceId?: string
  photoKey: string | null
  characterId: string | null
  errorMessage?: string
  createdAt: string
  /** What was paid for it. */
  paymentId?: string
}

/**
 * Both lists are kept in one slice of the backend's state.
 */
interface Wishes {
  wishes: WishRecord[]
  /** Whose next wish comes to nothing. */
  failing?: string[]
}

const FORMING_MS = 12_000
const PENDING_MAX = 3
const COST = 12
const MORE_IMAGES_COST = 4

const bookOf = (backend: Backend) => backend.state.slice<Wishes>('wishes', () => ({ wishes: [] }))
/**
 * Returns the stored array itself, not a copy, so pushing to it or splicing it edits the state.
 */
const wishesIn = (backend: Backend) => bookOf(backend).wishes

/** Whoever is made of it stands in its `characterId` from then on. */
export const findWish = (backend: Backend, userId: string, id: string): WishRecord | undefined =>
  wishesIn(backend).find((wish) => wish.id === id && wish.ownerUserId === userId)

/**
 * Picks the fields a client may see; owner, payment and picture keys stay behind. Absent values
 * get a fixed form: an empty string for the photo URL and error message, null for the voice.
 */
function toWire(backend: Backend, wish: WishRecord) {
  const { id, status, answers, structuredProfile, ttsVoiceId, photoKey, characterId } = wish
  // Whoever came of it may have another name by now.
  const displayName = findCharacter(backend, characterId ?? '')?.displayName ?? wish.displayName
  const { createdAt, errorMessage = '' } = wish
  const catalogPhotoUrl = photoKey ? mediaUrl(photoKey) : ''
  const person = { displayName, structuredProfile, ttsVoiceId: ttsVoiceId ?? null, catalogPhotoUrl }
  return { id, status, answers, ...person, characterId, errorMessage, createdAt }
}

const theyOf = (gender: unknown) => (gender === '女' ? '她' : '他')

/** The description in its parts, and as the one text that is made of them. */
function description(parts: Record<string, string>) {
  // Walks the catalog instead of the parts, so the catalog sets the order, parts with unknown keys
  // are ignored, and empty ones produce no block. The summary is joined from these same blocks,
  // which keeps the two in agreement.
  const blocks = DEFAULT_DETAILED_SETTING_CATALOG.flatMap(({ key, title, order }) => {
    const content = parts[key]
    return content ? [{ id: `wish-block:${key}`, definitionKey: key, title, content, order }] : []
  })
  return {
    writer_detailed_setting_blocks: blocks,
    role_summary: blocks.map(({ title, content }) => `【${title}】\n${content}`).join('\n\n'),
  }
}

/**
 * Draws the person as the portrait shows them: the text supplies the remaining looks, and the
 * portrait's hair, skin, top and cut override it because they are spread later. A "short" cut
 * becomes "neat".
 */
function photoOfTemplate({ profile, portrait, key }: MarketplacePerson): PersonLooks {
  const { hair, skin, top } = portrait
  const cut = ({ short: 'neat', long: 'long', bob: 'bob' } as const)[portrait.cut]
  const looks = looksFromText(`${key} ${String(profile.occupation)}`, text(profile.gender))
  return { ...looks, hair, skin, top, cut, hasGlasses: false }
}

/** Somebody new with the work, the ways and the voice of the one who was wished for. */
function likeTemplate(template: MarketplacePerson, seed: string) {
  const { profile, voice } = template
  // Work and hobbies may be a single value or a list; `flat` evens that out, so both "a" and ["a",
  // "b"] can be joined, the latter as "a、b".
  const known = {
    name: '',
    gender: text(profile.gender),
    age: text(profile.age),
    personality: '',
    occupation: [profile.occupation].flat().join('、'),
    hobbies: [profile.hobbies].flat().join('、'),
  }
  // The seed is the wish's id, and the template's portrait is not used, so the looks belong to the
  // new person and not to the model.
  const looks = looksFromText(`${seed} ${known.occupation}`, known.gender)
  const written = ['speaking_style', 'core_personality', 'likes_dislikes', 'secret', 'story_with_user']
  const parts = Object.fromEntries(written.map((key) => [key, writeDetail(key, known) ?? '']))
  // Later spreads win: the generated profile fills gaps, and whatever the template states replaces
  // it, including the emptied tags if it has its own. The template's summary lives on as personal
  // experience.
  return {
    looks,
    voice,
    profile: { ...writeWishedPerson(seed).profile, personality_tags: [], ...profile },
    parts: { ...parts, personal_experience: text(profile.role_summary) },
  }
}

/**
 * Here the wish text alone decides the person, and the voice is picked by temperament and gender.
 */
function fromWords(wish: string) {
  const { profile, parts, traits } = writeWishedPerson(wish)
  const { trade, temperament, gender } = traits
  const looks = looksFromText(`${trade.occupation} ${wish}`, gender)
  return { looks, voice: temperament.voices[gender], profile, parts }
}

/** Characters made from a sentence, a few pictures, or somebody whom the user likes. */
export const wishes: CreateDomain = (backend) => {
  // A media key counts as used while some wish holds it, either as the finished photo or as a
  // picture sent along.
  onMediaUseAsked(backend, (key) =>
    wishesIn(backend).some(({ photoKey, imageKeys }) => photoKey === key || imageKeys?.includes(key)),
  )
  onPeopleGone(backend, (userId) => {
    const all = wishesIn(backend)
    // Empties and refills the same array, because the state holds on to that one. The survivors
    // are collected before `splice` removes anything.
    all.splice(0, all.length, ...all.filter(({ ownerUserId }) => ownerUserId !== userId))
  })

  // Validates a request and returns what the record keeps of it. It throws on bad input, so it has
  // to run before anything is paid.
  function wishedFor(
    userId: string,
    payload: Record<string, unknown>,
  ): Pick<WishRecord, 'answers' | 'imageKeys'> {
    if (payload.mode === 'template') {
      const sourceTemplateId = text(payload.sourceTemplateId)
      if (MARKETPLACE.some(({ key }) => key === sourceTemplateId))
        return { answers: { mode: 'template', sourceTemplateId } }
      throw new ApiFailure(404, 'template_not_found_or_not_usable', '这个模板暂时不能许愿')
    }
    // Anything other than a list counts as no pictures.
    const images = Array.isArray(payload.imageObjectKeys) ? payload.imageObjectKeys : []
    const imageKeys = images.map((key) => ownMediaKey(backend, userId, key))
    const wishText = text(payload.wishText).trim()
    // Pictures alone are enough. Blank text without pictures is refused, since it is trimmed
    // first.
    if (wishText || images.length) return { answers: { mode: 'sentence', wishText }, imageKeys }
    throw new ApiFailure(400, 'wish_required', '请先许下一个愿望')
  }

  // Settles a wish as failed and gives back its payment, found by the id saved when it was
  // charged.
  function comeToNothing(wish: WishRecord): void {
    wish.status = 'failed'
    wish.errorMessage = '这个愿望没有成形，小电池已退回，请换个说法再试'
    if (wish.paymentId) releaseBatteries(backend, wish.ownerUserId, wish.paymentId)
    backend.state.changed()
  }

  function comeTrue(wish: WishRecord): void {
    // The timer can outlast its wish: the record may have been settled, or removed along with its
    // owner, in the meantime.
    if (wish.status !== 'pending' || !wishesIn(backend).includes(wish)) return
    const { ownerUserId, answers, id, imageKeys = [] } = wish
    const failing = bookOf(backend).failing ?? []
    if (failing.includes(ownerUserId)) {
      // Takes out one entry, so a user listed twice has two wishes fail, one after the other.
      failing.splice(failing.indexOf(ownerUserId), 1)
      return comeToNothing(wish)
    }
    // A sentence wish has no template id, matches nothing here and is made from its words.
    const template = MARKETPLACE.find(({ key }) => key === answers.sourceTemplateId)
    // Picture keys are joined to the text as plain words, so a wish with pictures and no text
    // still has something to be written from.
    const { looks, voice, profile, parts } = template
      ? likeTemplate(template, id)
      : fromWords([answers.wishText, ...imageKeys].filter(Boolean).join(' '))
    const known = charactersOf(backend, ownerUserId).map(({ displayName }) => displayName)
    const photo = new TextEncoder().encode(drawPersonPhoto(looks))
    const they = theyOf(profile.gender)
    // The whole object is built before anything is assigned, so an error while storing the photo
    // leaves the record pending and unchanged. `description` is spread last so that its summary
    // replaces the one from the profile.
    Object.assign(wish, {
      status: 'generated',
      displayName: randomName(text(profile.gender), known) ?? '阿遥',
      ttsVoiceId: voice,
      structuredProfile: {
        ...profile,
        ...description({ ...parts, appearance_description: describeLooks(looks, they) }),
      },
      photoKey: storeMedia(backend, ownerUserId, photo),
    })
    backend.state.changed()
    // Comes after the assignment because the message uses the new name.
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
  // Timers do not survive a restart, so a pending wish waits the full 12 seconds again, however
  // long it had waited before.
  for (const wish of wishesIn(backend)) if (wish.status === 'pending') form(wish)

  return {
    routes(app) {
      const base = '/v1/tuijian/wish-character'
      app.get('/media/wish-people/:file', (context) => {
        const person = MARKETPLACE.find(({ key }) => `${key}.svg` === context.req.param('file'))
        if (!person) throw new ApiFailure(404, 'not_found')
        return svgAnswer(drawPersonPhoto(photoOfTemplate(person)))
      })
      app.get(`${base}/templates`, (context) =>
        context.json({
          generationBatteryCost: COST,
          multiImageBatteryExtra: MORE_IMAGES_COST,
          items: MARKETPLACE.map(({ key, displayName, profile, voice }) => ({
            id: key,
            displayName,
            structuredProfile: profile,
            referencePhotoUrl: `/media/wish-people/${key}.svg`,
            avatarUrl: portraitUrl(key),
            ttsVoiceId: voice,
          })),
        }),
      )
      app.get(`${base}/drafts`, (context) => {
        const { userId } = context.get('session')
        const own = wishesIn(backend).filter(({ ownerUserId }) => ownerUserId === userId)
        // `filter` has made a new array, so reversing it puts the newest first without turning the
        // stored list around.
        return context.json({ items: own.reverse().map((wish) => toWire(backend, wish)) })
      })
      app.get(`${base}/drafts/:id`, (context) => {
        const wish = findWish(backend, context.get('session').userId, context.req.param('id'))
        // Somebody else's wish gets the same answer as one that does not exist, because `findWish`
        // also compares the owner.
        if (!wish) throw new ApiFailure(404, 'wish_draft_not_found', '没有找到这个愿望')
        return context.json({ draft: toWire(backend, wish) })
      })
    },
    control(app) {
      app.post('/wishes/fail', async (context) => {
        const book = bookOf(backend)
        // Adds one entry per call, which `comeTrue` uses up when that user's next wish is due.
        book.failing = [...(book.failing ?? []), text((await readJson(context)).userId)]
        return context.json({})
      })
    },
    signals: {
      'tuijian.wish_character_draft_request': ({ userId, payload }) => {
        if (!activePersonaOf(backend, userId)) throw new ApiFailure(400, 'no_active_mask', '请先选择当前身份')
        const pending = wishesIn(backend).filter(
          ({ ownerUserId, status }) => ownerUserId === userId && status === 'pending',
        )
        // With three wishes still forming, a fourth is refused; settled ones do not count.
        if (pending.length >= PENDING_MAX) {
          throw new ApiFailure(429, 'wish_pending_limit', '还有愿望正在成形，稍后再许下一个')
        }
        const wished = wishedFor(userId, payload)
        // The extra charge is flat: no picture or one costs 12, two or more cost 16.
        const cost = COST + ((wished.imageKeys?.length ?? 0) >= 2 ? MORE_IMAGES_COST : 0)
        // The payment is taken while the record is being built. If it throws, no wish is stored
        // and no timer starts.
        const wish: WishRecord = {
          id: randomUUID(),
          ownerUserId: userId,
          status: 'pending',
          ...wished,
          displayName: '',
          structuredProfile: {},
          photoKey: null,
          characterId: null,
          createdAt: new Date().toISOString(),
          paymentId: spendBatteries(backend, userId, cost, '许愿创建'),
        }
        // The record must be in the list before its timer fires, or `comeTrue` would take it for a
        // removed one.
        wishesIn(backend).push(wish)
        backend.state.changed()
        form(wish)
        return { draftId: wish.id }
      },
    },
  }
}
