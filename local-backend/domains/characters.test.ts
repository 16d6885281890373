// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import type { CharacterEditorPayload } from '@/characters/data/character'
import { CharactersApi } from '@/characters/data/characters-api'
import { createCharacterOnce } from '@/characters/data/create-character-once'
import type { LocalBackend } from '../server'
import { signUp, startLocalServer } from '../test-server'

/**
 * Hoisted above the imports, so that `location` exists by the time the app's modules load and may
 * read it.
 */
const origin = vi.hoisted(() => {
  vi.stubGlobal('location', new URL('http://phone.test/'))
  return 'http://phone.test'
})

type User = Awaited<ReturnType<typeof newUser>>
let anna: User
let stranger: User

/** The app's own client against the real routes. */
beforeEach(async () => {
  // A fresh server for each test, so users, characters and counts never carry over from one to the
  // next.
  const local = startLocalServer()
  // Hands the client's requests straight to the server's own `fetch`, without a network or a port.
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => local.fetch(new Request(url, init)))
  anna = await newUser(local, 'anna')
  stranger = await newUser(local, 'stranger')
})

/**
 * Signs up and drafts a persona without saving it. Each test saves it when it needs to, since the
 * first persona brings the three friends along.
 */
async function newUser(local: LocalBackend, username: string) {
  const { userId, token, ask, worldbookId } = await signUp(local, username)
  const persona: CharacterEditorPayload = {
    characterType: 'persona',
    displayName: username,
    worldbookId,
    editorTemplateKey: 'persona-default',
    structuredProfile: { gender: '女', age: '20', mbti: '', role_summary: '爱看海' },
  }
  return { id: userId, api: new CharactersApi(origin, () => token), ask, persona }
}

/**
 * The name ends in .jpg, yet the first test expects image/png back, so the served type can't come
 * from the file name.
 */
const picture = () => new File([new Uint8Array([0x89, 0x50, 0x4e, 0x47, 1, 2])], 'me.jpg')
const people = async (user: User, characterType: 'npc' | 'persona') =>
  user.api.listCharacters({ ownerUserId: user.id, characterType })
/**
 * Reads the active persona from the account, because the server moves it by itself when personas
 * come and go.
 */
const activeOf = async (user: User) =>
  (await user.ask<{ user: { activeMaskCharacterId: string | null } }>('GET /v1/me')).user
    .activeMaskCharacterId
/**
 * A complete profile for an npc. Tests vary it, for example by leaving out the relationship, which
 * is required.
 */
const friend = {
  characterType: 'npc',
  displayName: '阿岚',
  editorTemplateKey: 'ca_tuijian',
  structuredProfile: { gender: '男', relationship: '好友', personality: '话少' },
} as const

test('a new user gets a world, becomes the first persona and finds three friends', async () => {
  const persona = await anna.api.createWithOptionalAvatarFromEditor(anna.persona, picture())
  expect(persona.avatarUrl).toContain(`/media/corvane/${anna.id}/`)
  expect((await fetch(origin + persona.avatarUrl)).headers.get('content-type')).toBe('image/png')
  expect(await activeOf(anna)).toBe(persona.id)
  // `roleSetting` isn't stored; the list route derives it from `role_summary` in the profile.
  expect(await people(anna, 'persona')).toMatchObject([{ id: persona.id, roleSetting: '爱看海' }])
  // The friends are made by the server in `welcome`; the test itself created only the persona.
  expect((await people(anna, 'npc')).map(({ displayName }) => displayName)).toEqual(['林夏', '周屿', 'Mia'])

  const second = await anna.api.createCharacterFromEditor({ ...anna.persona, displayName: '另一个' })
  await anna.api.deleteCharacter(persona.id)
  // Deleting the active persona hands its place to the oldest one left, here the second.
  expect(await activeOf(anna)).toBe(second.id)
  await anna.api.deleteCharacter(second.id)
  // With no persona left the entry is removed, not kept pointing at a deleted one.
  expect(await activeOf(anna)).toBeNull()
  await anna.api.createCharacterFromEditor(anna.persona)
  // The new persona counts as first again, because nobody was active. Still there are three
  // friends and not six, since `welcome` skips those the user already has.
  expect(await people(anna, 'npc')).toHaveLength(3)
})

test('a picture that could not be stored costs no second persona', async () => {
  // One `save` is used for both attempts; it has to remember that the first already created the
  // character.
  const { save } = createCharacterOnce(anna.api)
  // Makes only the upload fail, so the character is created before the error comes.
  await anna.ask('POST /local/fault', {
    path: '/v1/media/upload',
    mode: 'fail',
    status: 500,
    code: 'disk_full',
  })
  await expect(save(anna.persona, picture())).rejects.toThrow('角色已创建，但头像未保存：请稍后重试')
  await anna.ask('POST /local/heal')
  // The name differs from the first attempt on purpose: a single persona called 小满 shows that the
  // retry changed the existing one and made no second.
  const saved = await save({ ...anna.persona, displayName: '小满' }, picture())
  expect(await people(anna, 'persona')).toMatchObject([{ id: saved.id, displayName: '小满' }])
})

test("nobody can name what is another user's", async () => {
  const theirs = await stranger.api.createWithOptionalAvatarFromEditor(stranger.persona, picture())
  // Anna needs a character of her own, so that the later requests fail for the foreign picture or
  // worldbook they name and not for a missing character.
  const mine = await anna.api.createCharacterFromEditor(anna.persona)
  const { avatarObjectKey } = theirs
  // The requests start at once and are only gathered here. Some name the stranger's character,
  // others try to put the stranger's picture or worldbook on anna's own.
  const refused = [
    anna.api.getCharacter(theirs.id),
    anna.api.patchCharacter(theirs.id, { displayName: 'x' }),
    anna.api.deleteCharacter(theirs.id),
    anna.api.cloneTuijianCharacter(theirs.id),
    anna.api.fetchCharacterMemories(theirs.id),
    anna.api.listCharacterReferencePhotos(theirs.id),
    anna.api.patchCharacter(mine.id, { avatarObjectKey }),
    anna.api.patchCharacter(mine.id, { avatarObjectKey: `corvane/${anna.id}/../${stranger.id}/x.png` }),
    anna.api.replaceCharacterReferencePhotos(mine.id, [avatarObjectKey ?? '']),
    anna.api.updateCharacterFromEditor(mine.id, {
      ...anna.persona,
      worldbookId: stranger.persona.worldbookId,
    }),
  ]
  // `allSettled` waits for all of them, so one refusal doesn't hide a request that was wrongly let
  // through.
  const results = await Promise.allSettled(refused)
  expect(results.map(({ status }) => status)).toEqual(refused.map(() => 'rejected'))
  // `GET /v1/characters` goes by the session and not by the owner asked for, so the one persona
  // counted is anna's own.
  expect(await anna.api.listCharacters({ ownerUserId: stranger.id, characterType: 'persona' })).toHaveLength(
    1,
  )
})

test('a character is checked, befriended, changed, copied and let go', async () => {
  const { virtualAccountId } = await anna.api.createCharacterFromEditor(anna.persona)
  // Counts the conversations that the persona sees; hidden ones have to drop out for the numbers
  // below to hold.
  const chats = async () => {
    const url = `/v1/rerazozivuriv/conversations?forVirtualAccountId=${virtualAccountId}`
    return (await anna.ask<{ items: unknown[] }>(`GET ${url}`)).items.length
  }
  const unsound = { ...friend, structuredProfile: { gender: '男' } }
  // The npc profile needs a relationship. The refusal comes before anything is stored, so the
  // count below isn't affected.
  await expect(anna.api.createCharacterFromEditor(unsound)).rejects.toThrow('关系不能为空')
  const made = await anna.api.createCharacterFromEditor({ ...friend, cultivationType: 'cultivate' })
  // Three first friends and 阿岚 make 4.
  expect(await chats()).toBe(4)

  const changed = await anna.api.updateCharacterFromEditor(made.id, {
    ...friend,
    structuredProfile: { gender: '男', relationship: '恋人' },
    cultivationType: null,
    keepStoredRelationship: true,
  })
  // The form sent 恋人 and no cultivation, but with `keepStoredRelationship` both stored values
  // stay.
  expect(changed).toMatchObject({ cultivationType: 'cultivate', structuredProfile: { relationship: '好友' } })

  const memory = { contentZh: '喜欢下雨天散步', importance: 0.5, force: false }
  await anna.api.createCharacterMemoryPoint(made.id, memory)
  const photo = await anna.api.uploadMedia(picture())
  await anna.api.replaceCharacterReferencePhotos(made.id, [photo])
  // The `true` asks for the memories too; the photos are copied in any case.
  const { character } = await anna.api.cloneTuijianCharacter(made.id, true)
  const { photos } = await anna.api.listCharacterReferencePhotos(character.id)
  expect(photos).toMatchObject([{ objectKey: photo }])
  expect(character.displayName).toBe('阿岚的分身')
  expect((await anna.api.fetchCharacterMemories(character.id)).activeTotal).toBe(1)
  // The clone is befriended by the active persona like a new character, which brings its own chat:
  // 4 and 1 make 5.
  expect(await chats()).toBe(5)

  await anna.api.deleteCharacter(made.id, { keepHistory: true })
  const gone = `/v1/rerazozivuriv/deleted-friendships?forVirtualAccountId=${virtualAccountId}`
  expect(await anna.ask(`GET ${gone}`)).toMatchObject({ items: [{ peerCharacterId: made.id }] })
  // The friendship is over but the history was kept, so the chat still counts.
  expect(await chats()).toBe(5)
  await anna.api.deleteCharacter(character.id)
  // Without `keepHistory` the clone's chat is hidden, and 5 falls to 4.
  expect(await chats()).toBe(4)
})

test('a memory like one that is there already is saved only when asked for', async () => {
  await anna.api.createCharacterFromEditor(anna.persona)
  const [linxia] = await people(anna, 'npc')
  const id = linxia?.id ?? ''
  const memory = { contentZh: '她每周三去旧书店', importance: 0.9, force: false }
  const first = await anna.api.createCharacterMemoryPoint(id, memory)
  // Differs from the first only by one word and the full stop, enough to be no exact copy and
  // still count as similar.
  const again = { ...memory, contentZh: '她每周三都去旧书店。' }
  // The refusal names the memory it resembles, so the app can show it before the user insists.
  await expect(anna.api.createCharacterMemoryPoint(id, again)).rejects.toMatchObject({
    code: 'similar_memory_found',
    similarItems: [{ id: first.id }],
  })
  await anna.api.createCharacterMemoryPoint(id, { ...again, force: true })
  await anna.ask('POST /local/memories/forget', { userId: anna.id, pointId: first.id })
  // Two were saved, the first and the forced one. Forgetting the first leaves one on each side.
  expect(await anna.api.fetchCharacterMemories(id)).toMatchObject({ activeTotal: 1, forgottenTotal: 1 })
  await anna.api.restoreCharacterMemoryPoint(id, first.id)
  expect(await anna.api.fetchForgottenCharacterMemories(id)).toEqual({ items: [], total: 0 })
})

test('lenses are chosen, made once and lead to a portrait', async () => {
  await anna.api.createCharacterFromEditor(anna.persona)
  const [linxia] = await people(anna, 'npc')
  const id = linxia?.id ?? ''
  const { objectKey } = await anna.api.uploadMediaWithPublicUrl(picture())
  const wish = {
    clientRequestId: 'one',
    displayName: '旧照片',
    description: '',
    trait: 'portrait',
    objectKey,
  } as const
  const { lens } = await anna.api.createUserImageLens(wish)
  // The same `clientRequestId` gives back the lens already made, so a repeated request uses up
  // nothing: the quota below stays at 1.
  expect((await anna.api.createUserImageLens(wish)).lens.id).toBe(lens.id)
  expect(await anna.api.getUserImageLensQuota()).toEqual({ used: 1, limit: 3 })
  expect(await anna.api.setCharacterImageLens(id, lens.id)).toMatchObject({ selectedUserLensId: lens.id })
  // The picture belongs to a lens, and media in use can't be deleted.
  expect(await anna.ask('DELETE /v1/media/object', { objectKey })).toMatchObject({ error: 'object_in_use' })
  await anna.api.deleteUserImageLens(lens.id)
  // Deleting a lens also clears it from the character that had chosen it, so no choice points at a
  // lens that is gone.
  expect(await anna.api.getCharacterImageLens(id)).toMatchObject({
    selectedUserLensId: null,
    selectedLensId: null,
  })

  const { lenses } = await anna.api.listWriterPortraitLenses()
  const wanted = { appearance: '银色短发', lensId: lenses[1]?.id ?? '', lensKind: 'official' } as const
  const job = await anna.api.createWriterPortraitJob(wanted)
  const { resultObjectKey } = await anna.api.getWriterPortraitJob(job.id)
  expect((await anna.api.fetchWriterPortraitPhoto(resultObjectKey)).type).toBe('image/svg+xml')
  // An unknown lens is refused when the job is created, with an error type of its own that the app
  // can tell from others.
  await expect(anna.api.createWriterPortraitJob({ ...wanted, lensId: 'gone' })).rejects.toMatchObject({
    name: 'WriterPortraitCreateRejectedError',
    code: 'invalid_image_lens',
  })
})

test('reference photos keep their order and their limit', async () => {
  const { id } = await anna.api.createCharacterFromEditor(anna.persona)
  // The same picture is uploaded five times and yields five keys; otherwise the order and the
  // limit couldn't be tested with them.
  const keys = await Promise.all([1, 2, 3, 4, 5].map(() => anna.api.uploadMedia(picture())))
  const save = (objectKeys: string[]) => anna.api.replaceCharacterReferencePhotos(id, objectKeys)
  await save(keys.slice(0, 3))
  // Saving replaces the whole list. Of three photos the third and the first are sent, and exactly
  // these two come back in that order.
  const { photos, photoMax } = await save([keys[2] ?? '', keys[0] ?? ''])
  expect(photos.map(({ objectKey }) => objectKey)).toEqual([keys[2], keys[0]])
  expect(photoMax).toBe(await anna.api.getReferencePhotoLimit())
  // Three photos were accepted above and five are refused, so the limit lies at three or four.
  await expect(save(keys)).rejects.toThrow('reference_photo_max')
  // Two photos are within the limit, so here only the repeated key can be the reason.
  await expect(save([keys[0] ?? '', keys[0] ?? ''])).rejects.toThrow('duplicate_reference_photo')
})
