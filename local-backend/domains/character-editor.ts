/*
 * Creates, changes, clones and deletes a user's characters. Request bodies pass through
 * `readFields`, which checks and normalises what they name, and then through `checkProfile` before
 * anything is stored. New and cloned characters share `meet`, which makes them a friend of the
 * active persona and opens a chat. Deleting marks the character first and then undoes its
 * friendships, chats and meetings, the last two only unless the user keeps them. Screens hear of
 * the results through `dataChanged`.
 */
import { dataChanged } from '../chat/data-changed'
import { openDirectConversation } from '../chat/delivery'
import { greetSoon } from '../chat/greeting'
import { chatIn, inboxOf, type Conversation } from '../chat/records'
import type { Backend, CreateDomain } from '../context'
import { announceSummary } from '../engagement/summary'
import { ApiFailure, isRecord, readJson, text, type RequestContext } from '../http'
import { forgetMeetingsWith } from '../meet/records'
import { checkProfile } from '../templates/check-profile'
import { usableVoice } from '../voices/records'
import {
  activePersonaOf,
  addCharacter,
  charactersOf,
  isAvatar,
  ownCharacter,
  removeCharacter,
  type CharacterRecord,
} from './characters'
import { areFriends, befriend, endFriendship } from './friends'
import { mediaUrl, onMediaUseAsked, ownMediaKey } from './media'
import { copyMemories } from './memories'
import { copyReferencePhotos } from './reference-photos'
import { ownWorldbook } from './worldbooks'

type Body = Record<string, unknown>

/**
 * A request changes one of these only with a real boolean; other values are ignored, not refused.
 */
const SWITCHES = [
  'wechatStickerEnabled',
  'wechatPatEnabled',
  'wechatVoiceEnabled',
  'wechatImageEnabled',
  'wechatWalletEnabled',
] as const

/** What a request says about a character. A field that it doesn't name stays as it is. */
function readFields(backend: Backend, userId: string, body: Body): Partial<CharacterRecord> {
  const fields: Partial<CharacterRecord> = {}
  // `in` tells a field sent empty from one left out. An empty name is refused, while a missing one
  // leaves the result without `displayName`, so each caller decides what that means.
  if ('displayName' in body) {
    fields.displayName = text(body.displayName)
    if (!fields.displayName) throw new ApiFailure(400, 'display_name_required')
  }
  if ('worldbookId' in body) {
    // An empty id takes the worldbook away; any other has to pass `ownWorldbook` for this user.
    const id = text(body.worldbookId)
    fields.worldbookId = id ? ownWorldbook(backend, userId, id).id : null
  }
  if ('avatarObjectKey' in body) {
    // Ownership is checked only for a key that isn't empty. An empty one clears the avatar.
    const key = text(body.avatarObjectKey) && ownMediaKey(backend, userId, body.avatarObjectKey)
    // Key and address are set together, so a record never shows the picture of an earlier key.
    Object.assign(fields, { avatarObjectKey: key || null, avatarUrl: key ? mediaUrl(key) : '' })
  }
  // An empty template key counts as not given, unlike the fields above: a character can't lose its
  // template.
  if (text(body.editorTemplateKey)) fields.editorTemplateKey = text(body.editorTemplateKey)
  if (isRecord(body.structuredProfile)) fields.structuredProfile = body.structuredProfile
  if ('ttsVoiceId' in body) fields.ttsVoiceId = usableVoice(backend, userId, body.ttsVoiceId)
  if ('cultivationType' in body) {
    // Anything but `cultivate` turns cultivation off, null included.
    fields.cultivationType = body.cultivationType === 'cultivate' ? 'cultivate' : null
  }
  for (const key of SWITCHES) if (typeof body[key] === 'boolean') fields[key] = body[key]
  return fields
}

function createCharacter(backend: Backend, userId: string, body: Body): CharacterRecord {
  const characterType = body.characterType === 'persona' ? 'persona' : 'npc'
  // The empty name comes before the body and is overridden by it. A body without a name thus meets
  // the check in `readFields` and is refused with `display_name_required`.
  const { displayName, ...fields } = readFields(backend, userId, { displayName: '', ...body })
  if (characterType === 'persona' && !fields.worldbookId) {
    throw new ApiFailure(400, 'worldbook_id_required_for_persona')
  }
  // The template and the empty profile are the same defaults that `addCharacter` fills in, so what
  // is checked is what gets stored. Spread last, the request's own fields win.
  checkProfile({
    characterType,
    editorTemplateKey: characterType === 'persona' ? 'persona-default' : 'ca_tuijian',
    structuredProfile: {},
    ...fields,
  })
  const given = { ...fields, characterType, ownerUserId: userId, displayName: displayName ?? '' } as const
  const character = addCharacter(backend, given)
  // A persona needs no meeting here: `addCharacter` welcomes it and provides its first friends.
  if (characterType === 'npc') meet(backend, character)
  return character
}

/** A new character becomes a friend of the persona as whom the user acts. */
function meet(backend: Backend, character: CharacterRecord): Conversation | null {
  const persona = activePersonaOf(backend, character.ownerUserId)
  // Without an active persona the character exists but has no friend and no chat yet.
  if (!persona) return null
  befriend(backend, persona, character)
  const { virtualAccountId } = character
  const conversation = openDirectConversation(backend, persona.virtualAccountId, virtualAccountId)
  dataChanged(backend, character.ownerUserId, 'friendships', 'conversations')
  return conversation
}

function changeCharacter(backend: Backend, character: CharacterRecord, body: Body): CharacterRecord {
  const fields = readFields(backend, character.ownerUserId, body)
  // Keeps the relationship that is stored, whatever the form sends. With 好友 stored and 恋人 sent,
  // the new profile is taken over but its relationship stays 好友, and cultivation isn't touched.
  if (body.keepStoredRelationship === true) {
    delete fields.cultivationType
    const { relationship } = character.structuredProfile
    // Builds a new object, so the request's profile isn't altered. Without a profile in the
    // request the stored one stays whole anyway.
    if (fields.structuredProfile) fields.structuredProfile = { ...fields.structuredProfile, relationship }
  }
  // Checked as the record would look afterwards, and before the assignment below, so a refused
  // change leaves the character as it was.
  if (fields.structuredProfile) checkProfile({ ...character, ...fields }, character.structuredProfile)
  // Changes the stored record in place; `dataChanged` then tells the user's screens.
  Object.assign(character, fields, { updatedAt: new Date().toISOString() })
  dataChanged(backend, character.ownerUserId, 'friendships', 'conversations')
  return character
}

/**
 * Clears the character's direct chats for both sides. The messages aren't removed; each inbox only
 * notes up to where it is cleared.
 */
function endChats(backend: Backend, { virtualAccountId }: CharacterRecord): void {
  for (const { kind, memberAccounts, conversationLocalId, lastOrder } of Object.values(
    chatIn(backend).conversations,
  )) {
    // Group conversations with the character go on untouched.
    if (kind !== 'direct' || !memberAccounts.includes(virtualAccountId)) continue
    for (const account of memberAccounts) {
      const inbox = inboxOf(backend, account, conversationLocalId)
      const revision = inbox.revision + 1
      // `clearedThrough` holds the last order as a string: with `lastOrder` 12 it becomes "12", so
      // messages up to 12 count as cleared. The raised revision marks the inbox as changed.
      Object.assign(inbox, { clearedThrough: String(lastOrder), unread: 0, hidden: true, revision })
    }
  }
  backend.state.changed()
}

/** With every persona of the user, not only with the one they act as. */
function endFriendships(backend: Backend, character: CharacterRecord): void {
  // `charactersOf` leaves out deleted records, so the character removed just before doesn't meet
  // itself here. Characters who aren't friends are passed over.
  for (const other of charactersOf(backend, character.ownerUserId)) {
    if (areFriends(backend, character.virtualAccountId, other.virtualAccountId)) {
      endFriendship(backend, character, other)
    }
  }
}

function cloneCharacter(backend: Backend, source: CharacterRecord, body: Body) {
  // These three are left out so that `addCharacter` makes new ones. Values it is given win over
  // its defaults, and a copied id would replace the source's own record.
  const { id: _id, virtualAccountId: _account, createdAt: _created, ...copied } = source
  // The default applies only when the request names no name: 阿岚 becomes 阿岚的分身. A name sent empty
  // is still refused.
  const { displayName = `${source.displayName}的分身`, ...fields } = readFields(
    backend,
    source.ownerUserId,
    body,
  )
  // The copied profile is checked only when the request brings a new one.
  if (fields.structuredProfile) checkProfile({ ...source, ...fields }, source.structuredProfile)
  const character = addCharacter(backend, { ...copied, ...fields, displayName })
  copyReferencePhotos(backend, source.id, character.id)
  // Reference photos always go along, memories only when asked for.
  if (body.cloneMemory === true) copyMemories(backend, source.id, character.id)
  const conversation = meet(backend, character)
  // The copy greets only if there is a chat to greet in, which takes an active persona.
  if (conversation) greetSoon(backend, conversation, character)
  return { character, conversationLocalId: conversation?.conversationLocalId ?? null }
}

/** How people are written, changed, copied and let go. */
export const characterEditor: CreateDomain = (backend) => {
  // Each route that names a character goes through this, so foreign and deleted ids end in a 404
  // before the body is read.
  const opened = (context: RequestContext) =>
    ownCharacter(backend, context.get('session').userId, context.req.param('id') ?? '')
  // Claims a media file as in use while a character that isn't deleted has it as avatar.
  onMediaUseAsked(backend, (key) => isAvatar(backend, key))
  return {
    routes(app) {
      // Both paths take the same requests and share their handlers.
      for (const path of ['/v1/characters', '/v1/character-editor/characters'] as const) {
        app.post(path, async (context) =>
          context.json(createCharacter(backend, context.get('session').userId, await readJson(context))),
        )
        app.patch(`${path}/:id`, async (context) =>
          context.json(changeCharacter(backend, opened(context), await readJson(context))),
        )
      }
      app.post('/v1/tuijian/characters/:id/clone', async (context) =>
        context.json(cloneCharacter(backend, opened(context), await readJson(context))),
      )
      app.delete('/v1/characters/:id', async (context) => {
        const character = opened(context)
        const { keepWechatHistory, keepJianmianHistory } = await readJson(context)
        // Only marks the record as deleted, so the steps below can still read its account and
        // owner.
        removeCharacter(backend, character)
        endFriendships(backend, character)
        // History goes unless the request keeps it with a literal `true`; chats and meetings are
        // decided separately.
        if (keepWechatHistory !== true) endChats(backend, character)
        if (keepJianmianHistory !== true) forgetMeetingsWith(backend, character)
        announceSummary(backend, character.ownerUserId)
        dataChanged(backend, character.ownerUserId, 'friendships', 'conversations')
        return context.body(null, 204)
      })
    },
  }
}
