import { randomUUID } from 'node:crypto'
import { drawPortrait, type PortraitStyle } from '../art/portraits'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, isRecord, readJson, text } from '../http'
import { FIRST_FRIENDS } from '../people/first-friends'

export interface CharacterRecord {
  id: string
  characterType: 'npc' | 'persona'
  ownerUserId: string
  displayName: string
  avatarObjectKey: string | null
  avatarUrl: string
  virtualAccountId: string
  worldbookId: string | null
  editorTemplateKey: string
  structuredProfile: Record<string, unknown>
  ttsVoiceId: string | null
  cultivationType: 'cultivate' | null
  wechatStickerEnabled: boolean
  wechatPatEnabled: boolean
  wechatVoiceEnabled: boolean
  wechatImageEnabled: boolean
  wechatWalletEnabled: boolean
  /** The writer's voice for this character; chosen by the profile when absent. */
  manner?: string
  deletedAt?: string
  createdAt: string
  updatedAt: string
}

interface People {
  characters: Record<string, CharacterRecord>
  activePersona: Record<string, string>
}

type NewPersonaListener = (persona: CharacterRecord, first: boolean) => void
const newPersonaListeners = new WeakMap<Backend, NewPersonaListener[]>()

const peopleIn = (backend: Backend): People =>
  backend.state.slice<People>('people', () => ({ characters: {}, activePersona: {} }))

/** Home screens, chats and the like are prepared by their own domains when a persona is born. */
export function onNewPersona(backend: Backend, listener: NewPersonaListener): void {
  newPersonaListeners.set(backend, [...(newPersonaListeners.get(backend) ?? []), listener])
}

export function charactersOf(backend: Backend, userId: string): CharacterRecord[] {
  return Object.values(peopleIn(backend).characters).filter(
    (each) => each.ownerUserId === userId && !each.deletedAt,
  )
}

export function findCharacter(backend: Backend, id: string): CharacterRecord | null {
  return peopleIn(backend).characters[id] ?? null
}

export function findByVirtualAccount(backend: Backend, virtualAccountId: string): CharacterRecord | null {
  const wanted = virtualAccountId.toLowerCase()
  return Object.values(peopleIn(backend).characters).find((each) => each.virtualAccountId === wanted) ?? null
}

/** The user's own character, or a refusal that tells nothing about other people's. */
export function ownCharacter(backend: Backend, userId: string, id: string): CharacterRecord {
  const character = findCharacter(backend, id)
  if (!character || character.ownerUserId !== userId || character.deletedAt)
    throw new ApiFailure(404, 'not_found')
  return character
}

export function activePersonaOf(backend: Backend, userId: string): CharacterRecord | null {
  return findCharacter(backend, peopleIn(backend).activePersona[userId] ?? '')
}

export function setActivePersona(backend: Backend, userId: string, characterId: string): void {
  if (ownCharacter(backend, userId, characterId).characterType !== 'persona') {
    throw new ApiFailure(400, 'persona_required')
  }
  peopleIn(backend).activePersona[userId] = characterId
  backend.state.changed()
}

export function deletePeopleOf(backend: Backend, userId: string): void {
  const people = peopleIn(backend)
  for (const character of charactersOf(backend, userId)) delete people.characters[character.id]
  delete people.activePersona[userId]
  backend.state.changed()
}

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
  peopleIn(backend).characters[character.id] = character
  backend.state.changed()
  if (character.characterType === 'persona') welcome(backend, character)
  return character
}

/** The first persona becomes the active one and finds three friends waiting. */
function welcome(backend: Backend, persona: CharacterRecord): void {
  const people = peopleIn(backend)
  const first = !people.activePersona[persona.ownerUserId]
  if (first) {
    people.activePersona[persona.ownerUserId] = persona.id
    for (const { key, displayName, profile } of FIRST_FRIENDS) {
      addCharacter(backend, {
        characterType: 'npc',
        ownerUserId: persona.ownerUserId,
        displayName,
        structuredProfile: profile,
        avatarUrl: `/media/portraits/${key}.svg`,
        manner: key,
        cultivationType: 'cultivate',
        wechatWalletEnabled: true,
      })
    }
  }
  for (const listener of newPersonaListeners.get(backend) ?? []) listener(persona, first)
}

/** A stored media object as an avatar: only a key below the user's own prefix. */
function avatarFields(
  userId: string,
  value: unknown,
): Pick<CharacterRecord, 'avatarObjectKey' | 'avatarUrl'> {
  const key = text(value)
  if (!key) return { avatarObjectKey: null, avatarUrl: '' }
  if (!key.startsWith(`corvane/${userId}/`) || key.includes('..'))
    throw new ApiFailure(403, 'object_key_not_owned')
  return { avatarObjectKey: key, avatarUrl: `/media/${key}` }
}

const SWITCHES = [
  'wechatStickerEnabled',
  'wechatPatEnabled',
  'wechatVoiceEnabled',
  'wechatImageEnabled',
  'wechatWalletEnabled',
] as const

function changeCharacter(character: CharacterRecord, body: Record<string, unknown>): void {
  if ('displayName' in body) {
    const name = text(body.displayName)
    if (!name) throw new ApiFailure(400, 'display_name_required', '名称不能为空')
    character.displayName = name
  }
  if (isRecord(body.structuredProfile)) character.structuredProfile = body.structuredProfile
  if ('worldbookId' in body) character.worldbookId = text(body.worldbookId) || null
  if ('ttsVoiceId' in body) character.ttsVoiceId = text(body.ttsVoiceId) || null
  if ('cultivationType' in body) {
    character.cultivationType = body.cultivationType === 'cultivate' ? 'cultivate' : null
  }
  if (text(body.editorTemplateKey)) character.editorTemplateKey = text(body.editorTemplateKey)
  if ('avatarObjectKey' in body)
    Object.assign(character, avatarFields(character.ownerUserId, body.avatarObjectKey))
  for (const key of SWITCHES) if (typeof body[key] === 'boolean') character[key] = body[key]
  character.updatedAt = new Date().toISOString()
}

export const characters: CreateDomain = (backend) => ({
  routes(app) {
    app.get('/media/portraits/:file', (context) => {
      const friend = FIRST_FRIENDS.find(({ key }) => `${key}.svg` === context.req.param('file'))
      if (!friend) throw new ApiFailure(404, 'not_found')
      return drawing(friend.portrait)
    })

    app.get('/v1/characters', (context) => {
      const type = context.req.query('characterType')
      const items = charactersOf(backend, context.get('session').userId)
      return context.json({ items: items.filter((each) => !type || each.characterType === type) })
    })
    app.get('/v1/characters/:id', (context) =>
      context.json(ownCharacter(backend, context.get('session').userId, context.req.param('id'))),
    )
    const create = async (userId: string, body: Record<string, unknown>) => {
      const displayName = text(body.displayName)
      if (!displayName) throw new ApiFailure(400, 'display_name_required', '名称不能为空')
      const character = addCharacter(backend, {
        characterType: body.characterType === 'persona' ? 'persona' : 'npc',
        ownerUserId: userId,
        displayName,
        worldbookId: text(body.worldbookId) || null,
      })
      changeCharacter(character, body)
      backend.state.changed()
      return character
    }
    for (const path of ['/v1/characters', '/v1/character-editor/characters'] as const) {
      app.post(path, async (context) =>
        context.json(await create(context.get('session').userId, await readJson(context))),
      )
      app.patch(`${path}/:id`, async (context) => {
        const character = ownCharacter(backend, context.get('session').userId, context.req.param('id'))
        changeCharacter(character, await readJson(context))
        backend.state.changed()
        return context.json(character)
      })
    }
    app.delete('/v1/characters/:id', (context) => {
      const { userId } = context.get('session')
      const character = ownCharacter(backend, userId, context.req.param('id'))
      if (activePersonaOf(backend, userId)?.id === character.id) throw new ApiFailure(409, 'active_persona')
      character.deletedAt = new Date().toISOString()
      backend.state.changed()
      return context.body(null, 204)
    })
  },
})

function drawing(style: PortraitStyle): Response {
  return new Response(drawPortrait(style), {
    headers: {
      'content-type': 'image/svg+xml',
      'x-content-type-options': 'nosniff',
      'content-security-policy': "default-src 'none'",
      'cache-control': 'public, max-age=86400',
    },
  })
}
