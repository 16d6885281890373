/*
 * Turns people from a fixed catalogue, or from the user's own description, into characters that
 * the active persona is friends with. Adding a catalogue person and creating an own one both end
 * in a stored character, a friendship and a direct conversation, and a new acquaintance gets a
 * greeting. Both can be repeated: a template is recognised by `sourceTemplateId` and a wish by its
 * `characterId`, so the existing character is used again. The lists sent to the client carry
 * friendship fields computed for the active persona, so they change when the user switches
 * persona.
 */
import { drawPersonPhoto } from '../art/person-photo/person-photo'
import { drawPortrait } from '../art/portraits'
import { openDirectConversation } from '../chat/delivery'
import { greetSoon } from '../chat/greeting'
import { directId } from '../chat/records'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, isRecord, readJson, text } from '../http'
import { MARKETPLACE, type MarketplacePerson } from '../people/marketplace'
import { looksFromText } from '../people/photo-of'
import { portraitUrl } from '../people/portraits'
import { checkProfile } from '../templates/check-profile'
import { usableVoice } from '../voices/records'
import {
  activePersonaOf,
  addCharacter,
  charactersOf,
  findCharacter,
  type CharacterRecord,
} from './characters'
import { areFriends, befriend } from './friends'
import { mediaUrl, ownMediaKey, storeMedia } from './media'
import { giveReferencePhoto } from './reference-photos'
import { findWish } from './wishes'

/**
 * The page size where the request gives no usable limit.
 */
const PAGE = 30

/** People to get to know, and those whom the user knows already. */
export const marketplace: CreateDomain = (backend) => ({
  routes(app) {
    app.get('/v1/tuijian/templates', (context) => {
      const own = charactersOf(backend, context.get('session').userId)
      return context.json({ items: MARKETPLACE.map((person) => templateToWire(backend, own, person)) })
    })

    app.post('/v1/tuijian/templates/:id/add-friend', (context) =>
      context.json(addMarketplaceFriend(backend, context.get('session').userId, context.req.param('id'))),
    )

    app.post('/v1/tuijian/characters', async (context) =>
      context.json(createOwn(backend, context.get('session').userId, await readJson(context))),
    )

    app.get('/v1/characters/share-codes/:code', (context) =>
      context.json(cardToWire(sharedPerson(context.req.param('code')))),
    )

    app.get('/v1/tuijian/my-characters', (context) => {
      // `filter` has made a new array, so sorting in place leaves the result of `charactersOf`
      // alone. ISO times sort correctly as text, and this puts the newest first.
      const own = charactersOf(backend, context.get('session').userId)
        .filter(({ characterType }) => characterType === 'npc')
        .sort((a, b) => b.createdAt.localeCompare(a.createdAt))
      // The cursor is an offset written as text. With 45 characters and no limit, the first page
      // ends at 30 and answers `30`; the second would end at 60, past the last one, and answers
      // null. A cursor that isn't a number starts from 0.
      const from = Number(context.req.query('cursor')) || 0
      const end = from + (Number(context.req.query('limit')) || PAGE)
      return context.json({
        items: own.slice(from, end).map((character) => characterToWire(backend, character)),
        nextCursor: end < own.length ? String(end) : null,
      })
    })
  },
})

/** `id` is of a template, or of an own character whom the present persona doesn't know yet. */
export function addMarketplaceFriend(
  backend: Backend,
  userId: string,
  id: string,
  person = MARKETPLACE.find(({ key }) => key === id),
) {
  // Finds the user's character by the template it came from or by its own id, so adding the same
  // template under a second persona shares one character instead of making another.
  const known = charactersOf(backend, userId).find(
    (each) => each.characterType === 'npc' && (each.sourceTemplateId === id || each.id === id),
  )
  const persona = activePersonaOf(backend, userId)
  // An own character has no template, so it is refused only when both lookups fail.
  if (!person && !known) throw new ApiFailure(404, 'template_not_found', '这个角色已经不在了')
  if (!persona) throw new ApiFailure(400, 'no_active_mask', '请先选择当前身份')
  // `person!` holds because the check above lets a missing `known` pass only when there is a
  // person.
  const friend = known ?? addCharacter(backend, characterOf(userId, person!))
  // Has to be asked before `befriend`, after which the two would count as friends and nobody would
  // be greeted.
  const isNew = !areFriends(backend, persona.virtualAccountId, friend.virtualAccountId)
  befriend(backend, persona, friend)
  const conversation = openDirectConversation(backend, persona.virtualAccountId, friend.virtualAccountId)
  // Adding a friend again opens the conversation without a second greeting. A character without a
  // template isn't greeted here either, even if new to this persona.
  if (isNew && person) greetSoon(backend, conversation, friend, person.greeting)
  return { conversationLocalId: conversation.conversationLocalId, characterId: friend.id }
}

/** A character of the user's own making, who knows the present persona from the start. */
function createOwn(backend: Backend, userId: string, given: Record<string, unknown>) {
  // Trimmed before it is cut to 128, so leading spaces don't use up the length and a name of
  // spaces alone counts as empty.
  const displayName = text(given.displayName).trim().slice(0, 128)
  if (!displayName) throw new ApiFailure(400, 'display_name_required', '角色姓名不能为空')
  const persona = activePersonaOf(backend, userId)
  if (!persona) throw new ApiFailure(400, 'no_active_mask', '请先选择当前身份')
  // `draftId` ties the request to a wish. Without a matching wish, the creation goes on as an
  // independent one.
  const wish = findWish(backend, userId, text(given.draftId))
  const known = wish?.characterId ? findCharacter(backend, wish.characterId) : null
  // A wish comes true once.
  if (known && !known.deletedAt) return createdToWire(backend, persona, known)

  // A share code decides voice, manner and pictures, while the name and the profile still come
  // from the request. An unknown code ends the call with 404 before anything is stored.
  const card = given.shareCode ? sharedPerson(text(given.shareCode)) : null
  const written = {
    characterType: 'npc' as const,
    structuredProfile: isRecord(given.structuredProfile) ? given.structuredProfile : {},
    editorTemplateKey: text(given.editorTemplateKey) || 'ca_tuijian',
  }
  // Runs before pictures are stored and the character is added, so a profile that throws here
  // leaves neither behind.
  checkProfile(written)
  const { avatar, photo } = picturesFor(backend, userId, given, card, wish?.photoKey)
  const character = addCharacter(backend, {
    ...written,
    ownerUserId: userId,
    displayName,
    ttsVoiceId: card ? card.voice : usableVoice(backend, userId, given.ttsVoiceId),
    cultivationType: given.cultivationType === 'cultivate' ? 'cultivate' : null,
    avatarObjectKey: avatar,
    avatarUrl: avatar ? mediaUrl(avatar) : '',
    ...(card && { manner: card.manner }),
  })
  // The reference photo hangs on the character's id, so it can be given only once the character
  // exists.
  if (photo) giveReferencePhoto(backend, character.id, photo)
  // This is what makes a repeated request with the same `draftId` return this character. If the
  // character was deleted in between, a new one is made and takes its place here.
  if (wish) wish.characterId = character.id
  const conversation = openDirectConversation(backend, persona.virtualAccountId, character.virtualAccountId)
  // Greeting happens on this path alone; the early return for a wish that has come true skips it.
  greetSoon(backend, conversation, character)
  return createdToWire(backend, persona, character)
}

function createdToWire(backend: Backend, persona: CharacterRecord, character: CharacterRecord) {
  // A character known from an earlier wish may be a stranger to the present persona, so the
  // friendship is made here for both paths. It has to come before `characterToWire`, which leaves
  // out the friendship fields for people who aren't friends.
  befriend(backend, persona, character)
  const { virtualAccountId } = character
  const { conversationLocalId } = openDirectConversation(backend, persona.virtualAccountId, virtualAccountId)
  return { character: characterToWire(backend, character), conversationLocalId }
}

/** The keys of a new character's avatar and of the photo that comes with it, if any. */
function picturesFor(
  backend: Backend,
  userId: string,
  given: Record<string, unknown>,
  card: MarketplacePerson | null,
  wishPhoto?: string | null,
): { avatar: string | null; photo: string | null } {
  // The drawings are text, and `storeMedia` takes bytes.
  const keep = (drawing: string) => storeMedia(backend, userId, new TextEncoder().encode(drawing))
  if (card) {
    // A card's portrait is stored once, and the one key serves as both avatar and reference photo.
    const picture = keep(drawPortrait(card.portrait))
    return { avatar: picture, photo: picture }
  }
  // A photo is made only on request: the wish's own if there is one, otherwise a drawing from the
  // words given. Without `catalogPhoto` the character gets no reference photo.
  const photo = given.catalogPhoto === true ? (wishPhoto ?? keep(photoFromWords(given))) : null
  // An uploaded avatar goes before all others, and `ownMediaKey` throws if it belongs to somebody
  // else or is gone.
  if (given.avatarObjectKey) return { avatar: ownMediaKey(backend, userId, given.avatarObjectKey), photo }
  // `matchedAvatar` takes the wish's photo as avatar even when no reference photo was asked for;
  // the result is then an avatar with `photo` null. Failing that, the photo doubles as avatar, or
  // both are null.
  return { avatar: (given.matchedAvatar === true && wishPhoto) || photo, photo }
}

/** For whoever gave no picture. */
function photoFromWords({ displayName, structuredProfile }: Record<string, unknown>): string {
  const profile = isRecord(structuredProfile) ? structuredProfile : {}
  // `flat` lets a profile field be a list as well as a single value, so an occupation given as two
  // entries adds both to the words.
  const words = [displayName, profile.occupation, profile.role_summary].flat().map(text).join(' ')
  return drawPersonPhoto(looksFromText(words, text(profile.gender)))
}

/**
 * `sourceTemplateId` is what later finds this character again, in `addMarketplaceFriend` and in
 * the template list. The avatar is a fixed portrait address, so no media file is stored for it.
 */
function characterOf(ownerUserId: string, person: MarketplacePerson): Parameters<typeof addCharacter>[1] {
  return {
    characterType: 'npc',
    ownerUserId,
    displayName: person.displayName,
    structuredProfile: person.profile,
    avatarUrl: portraitUrl(person.key),
    manner: person.manner,
    ttsVoiceId: person.voice,
    sourceTemplateId: person.key,
    cultivationType: 'cultivate',
    wechatWalletEnabled: true,
  }
}

/** Everybody in the marketplace has a card, and their key is its code. */
function sharedPerson(code: string): MarketplacePerson {
  // `cardToWire` hands out codes in capitals while keys may be written otherwise, so both sides
  // are raised before comparing.
  const person = MARKETPLACE.find(({ key }) => key.toUpperCase() === code.toUpperCase())
  if (!person) throw new ApiFailure(404, 'share_code_not_found', '角色卡不存在')
  return person
}

const cardToWire = (person: MarketplacePerson) => ({
  code: person.key.toUpperCase(),
  editorTemplateKey: 'ca_tuijian_wish',
  displayName: person.displayName,
  structuredProfile: person.profile,
  ttsVoiceId: person.voice,
  avatarUrl: portraitUrl(person.key),
  referencePhotos: [{ url: portraitUrl(person.key), sortOrder: 0 }],
})

function templateToWire(backend: Backend, own: CharacterRecord[], person: MarketplacePerson) {
  // The user may have this character through another persona. `friendshipOf` then answers an empty
  // object, and the template looks like that of a stranger.
  const friend = own.find(({ sourceTemplateId }) => sourceTemplateId === person.key)
  return {
    id: person.key,
    displayName: person.displayName,
    avatarUrl: portraitUrl(person.key),
    structuredProfile: person.profile,
    editorTemplateKey: 'ca_tuijian',
    ...(friend && friendshipOf(backend, friend)),
  }
}

function characterToWire(backend: Backend, character: CharacterRecord) {
  const { id, displayName, avatarUrl, structuredProfile, editorTemplateKey } = character
  return {
    id,
    characterId: id,
    displayName,
    avatarUrl,
    structuredProfile,
    editorTemplateKey,
    ...friendshipOf(backend, character),
  }
}

/** With the persona as whom the user acts. */
function friendshipOf(backend: Backend, { id, ownerUserId, virtualAccountId }: CharacterRecord) {
  const persona = activePersonaOf(backend, ownerUserId)
  // Empty when there is no active persona or no friendship, so spreading the result adds no fields
  // at all.
  if (!persona || !areFriends(backend, persona.virtualAccountId, virtualAccountId)) return {}
  // The conversation id is derived from the two accounts, so listing people opens no conversation.
  return {
    friendshipState: 'friends',
    friendCharacterId: id,
    conversationLocalId: directId(persona.virtualAccountId, virtualAccountId),
  }
}
