/*
 * Stores the users' characters and personas and says which persona each user acts as. Both live in
 * one state slice that the functions read afresh through `peopleIn`, and whoever changes it calls
 * `state.changed()`. `addCharacter` is the way in; for a persona it leads on to `welcome`, which
 * may activate it, add the first friends and then tell other domains. A single deletion only marks
 * the record, while closing an account removes the records outright. Requests should reach a
 * character through `ownCharacter`, which checks the owner.
 */
import { randomUUID } from 'node:crypto'
import { createBackendEvent } from '../backend-event'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure } from '../http'
import { FIRST_FRIENDS } from '../people/first-friends'
import { portraitPicture, portraitUrl } from '../people/portraits'

/**
 * Personas, as whom the user acts, and npcs, whom they talk to, share this record and differ by
 * `characterType`.
 */
export interface CharacterRecord {
  id: string
  characterType: 'npc' | 'persona'
  ownerUserId: string
  displayName: string
  avatarObjectKey: string | null
  avatarUrl: string
  /**
   * Names the character in chats and friendships; a separate value from `id`, so the two can't be
   * exchanged.
   */
  virtualAccountId: string
  worldbookId: string | null
  editorTemplateKey: string
  /**
   * Loosely typed, since its fields depend on the template; `checkProfile` judges them before the
   * editor stores them.
   */
  structuredProfile: Record<string, unknown>
  ttsVoiceId: string | null
  cultivationType: 'cultivate' | null
  wechatStickerEnabled: boolean
  wechatPatEnabled: boolean
  wechatVoiceEnabled: boolean
  /** The user wants to hear the character, not to read. */
  isVoiceOnly?: boolean
  wechatImageEnabled: boolean
  wechatWalletEnabled: boolean
  /** The writer's voice for this character; chosen by the profile when absent. */
  manner?: string
  /** Of the marketplace, when the character was added from there. */
  sourceTemplateId?: string
  /**
   * Set when the character was let go. Readers have to look at it themselves, as the record stays
   * in the slice.
   */
  deletedAt?: string
  createdAt: string
  updatedAt: string
}

/**
 * Characters are kept by their id, active personas by the user's id with the character's id as
 * value.
 */
interface People {
  characters: Record<string, CharacterRecord>
  activePersona: Record<string, string>
}

/**
 * `first` is true when the user had no active persona at that moment, which can happen again after
 * all personas were deleted.
 */
const personaBorn = createBackendEvent<[persona: CharacterRecord, first: boolean]>()
/** Home screens, chats and the like are prepared by their own domains when a persona is born. */
export const onNewPersona = personaBorn.on

const peopleGone = createBackendEvent<[userId: string]>()
/** The user has closed the account: whoever keeps something about their people forgets it. */
export const onPeopleGone = peopleGone.on

const peopleIn = (backend: Backend): People =>
  backend.state.slice<People>('people', () => ({ characters: {}, activePersona: {} }))

/**
 * Leaves out deleted records. Use this wherever the user's present people are meant.
 */
export function charactersOf(backend: Backend, userId: string): CharacterRecord[] {
  return Object.values(peopleIn(backend).characters).filter(
    (each) => each.ownerUserId === userId && !each.deletedAt,
  )
}

/**
 * Checks neither owner nor deletion, so chats can still show someone who is gone. For ids from a
 * request take `ownCharacter`.
 */
export function findCharacter(backend: Backend, id: string): CharacterRecord | null {
  return peopleIn(backend).characters[id] ?? null
}

export function findByVirtualAccount(backend: Backend, virtualAccountId: string): CharacterRecord | null {
  // Accounts are made by `randomUUID` in lower case, so only the one asked for has to be lowered.
  const wanted = virtualAccountId.toLowerCase()
  return Object.values(peopleIn(backend).characters).find((each) => each.virtualAccountId === wanted) ?? null
}

/**
 * Looks through the characters of all users, since a picture is asked about by its key alone.
 */
export function isAvatar(backend: Backend, objectKey: string): boolean {
  return Object.values(peopleIn(backend).characters).some(
    (each) => each.avatarObjectKey === objectKey && !each.deletedAt,
  )
}

/** The user's own character, or a refusal that tells nothing about other people's. */
export function ownCharacter(backend: Backend, userId: string, id: string): CharacterRecord {
  const character = findCharacter(backend, id)
  // Unknown, foreign and deleted give the same 404, so the answer doesn't reveal whether an id
  // exists.
  if (!character || character.ownerUserId !== userId || character.deletedAt)
    throw new ApiFailure(404, 'not_found')
  return character
}

export function activePersonaOf(backend: Backend, userId: string): CharacterRecord | null {
  // Gives null for a user without an active persona. A deleted one doesn't turn up, because
  // `removeCharacter` moves the entry on.
  return findCharacter(backend, peopleIn(backend).activePersona[userId] ?? '')
}

export function setActivePersona(backend: Backend, userId: string, characterId: string): void {
  // An npc of the user's own passes the owner check but is refused here; a foreign id ends in a
  // 404 before that.
  if (ownCharacter(backend, userId, characterId).characterType !== 'persona') {
    throw new ApiFailure(400, 'persona_required')
  }
  peopleIn(backend).activePersona[userId] = characterId
  backend.state.changed()
}

/**
 * Removes the records for good, deleted ones included, unlike `removeCharacter`. The event comes
 * last, so listeners find the people already gone.
 */
export function deletePeopleOf(backend: Backend, userId: string): void {
  const people = peopleIn(backend)
  for (const character of Object.values(people.characters)) {
    if (character.ownerUserId === userId) delete people.characters[character.id]
  }
  delete people.activePersona[userId]
  backend.state.changed()
  peopleGone.emit(backend, userId)
}

/**
 * Fills in defaults and stores the record. Whatever `given` names wins, even id and dates, so
 * callers who copy a character have to leave out what must be new.
 */
export function addCharacter(
  backend: Backend,
  given: Partial<CharacterRecord> & Pick<CharacterRecord, 'characterType' | 'ownerUserId' | 'displayName'>,
): CharacterRecord {
  const now = new Date().toISOString()
  const character: CharacterRecord = {
    id: randomUUID(),
    virtualAccountId: randomUUID(),
    avatarObjectKey: null,
    avatarUrl: '',
    worldbookId: null,
    editorTemplateKey: given.characterType === 'persona' ? 'persona-default' : 'ca_tuijian',
    structuredProfile: {},
    ttsVoiceId: null,
    cultivationType: null,
    wechatStickerEnabled: true,
    wechatPatEnabled: true,
    wechatVoiceEnabled: true,
    wechatImageEnabled: true,
    wechatWalletEnabled: false,
    createdAt: now,
    updatedAt: now,
    ...given,
  }
  // Stored before `welcome` runs, so that those who hear of the new persona can find it by its id.
  peopleIn(backend).characters[character.id] = character
  backend.state.changed()
  // `welcome` calls this function again for the friends. They are npcs, so it goes no deeper.
  if (character.characterType === 'persona') welcome(backend, character)
  return character
}

/** Whoever has no other persona acts as this one, and finds three friends waiting. */
function welcome(backend: Backend, persona: CharacterRecord): void {
  const { activePersona } = peopleIn(backend)
  // Goes by the active entry, not by the number of personas; a second persona therefore neither
  // takes over nor brings friends.
  const first = !activePersona[persona.ownerUserId]
  if (first) {
    activePersona[persona.ownerUserId] = persona.id
    // Friends are recognised by `manner`, which holds their key. Deleted ones aren't in this list:
    // whoever let one go and starts again with a new first persona gets that friend anew, while
    // the others aren't doubled.
    const known = charactersOf(backend, persona.ownerUserId).map(({ manner }) => manner)
    for (const { key, displayName, profile } of FIRST_FRIENDS) {
      if (known.includes(key)) continue
      addCharacter(backend, {
        characterType: 'npc',
        ownerUserId: persona.ownerUserId,
        displayName,
        structuredProfile: profile,
        avatarUrl: portraitUrl(key),
        manner: key,
        ttsVoiceId: key,
        cultivationType: 'cultivate',
        wechatWalletEnabled: true,
      })
    }
  }
  // Sent for later personas too, with `first` false, and only once the friends exist, so that
  // listeners can prepare chats with them.
  personaBorn.emit(backend, persona, first)
}

/** The record stays for the chats that show it. The user goes on as the oldest persona left, if any. */
export function removeCharacter(backend: Backend, character: CharacterRecord): void {
  const { ownerUserId, id } = character
  const { activePersona } = peopleIn(backend)
  // Marked before the search below, so that the persona being removed can't be chosen as its own
  // successor.
  character.deletedAt = new Date().toISOString()
  if (activePersona[ownerUserId] === id) {
    // The dates are ISO strings in UTC, whose order as text is their order in time.
    const [oldest] = charactersOf(backend, ownerUserId)
      .filter(({ characterType }) => characterType === 'persona')
      .sort((a, b) => a.createdAt.localeCompare(b.createdAt))
    // Without a successor the entry goes, and the next persona the user creates counts as first.
    if (oldest) activePersona[ownerUserId] = oldest.id
    else delete activePersona[ownerUserId]
  }
  backend.state.changed()
}

/** The people themselves; how they are written and changed stands in `character-editor.ts`. */
export const characters: CreateDomain = (backend) => ({
  routes(app) {
    app.get('/media/portraits/:file', (context) => {
      // Takes off the ending, because pictures are looked up by their key: `x.webp` asks for `x`.
      const picture = portraitPicture(context.req.param('file').replace(/\.\w+$/, ''))
      if (!picture) throw new ApiFailure(404, 'not_found')
      const headers = { 'content-type': 'image/webp', 'cache-control': 'public, max-age=86400' }
      return context.body(picture, { headers })
    })
    app.get('/v1/characters', (context) => {
      const type = context.req.query('characterType')
      // The owner is taken from the session only. Without a `characterType` both kinds are listed,
      // and personas get `roleSetting` added on a copy, so the stored record doesn't change.
      const items = charactersOf(backend, context.get('session').userId)
        .filter((each) => !type || each.characterType === type)
        .map((each) =>
          each.characterType === 'persona'
            ? { ...each, roleSetting: String(each.structuredProfile.role_summary ?? '') }
            : each,
        )
      return context.json({ items })
    })
    app.get('/v1/characters/:id', (context) =>
      context.json(ownCharacter(backend, context.get('session').userId, context.req.param('id'))),
    )
  },
})
