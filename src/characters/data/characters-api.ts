/*
 * Turns each action on characters, their photos, memories, lenses and portraits into one or more
 * HTTP requests, and the answers into typed values. Paths come from the helpers at the end, which
 * encode ids, and requests go through the one CharactersHttp that holds the base address and the
 * token getter. Most methods use `call`, which throws on a refusal; those whose reader must see
 * the status use `send`. Some answers are only cast, others are checked by a reader or on the
 * spot. Saving with an avatar takes several requests in a fixed order: the record, the upload,
 * then a patch with the new key.
 */
import { CALL_LIMITS } from '@/platform/call-api'
import { isDictionary, isWholeNumber, listOf, textOf } from '@/platform/read-values'
import type {
  Character,
  CharacterEditorPayload,
  CharacterEditorUpdate,
  CharacterFilter,
  CloneCharacterOptions,
  ClonedCharacter,
} from './character'
import { CharactersHttp, successBody, type CharactersRequest } from './characters-http'
import {
  readImageLensSettings,
  readUserImageLens,
  type ImageLensSettings,
  type LensTrait,
  type UserImageLens,
} from './image-lenses'
import { readLivingNextTick, type LivingNextTick } from './living-next-tick'
import { readMemoryPoint, type MemoryPoint, type MemoryPointBody, type MemorySort } from './memory-point'
import { readReferencePhotoList, type ReferencePhotoList } from './reference-photo-list'
import { AvatarNotSavedError } from './avatar-not-saved-error'
import {
  readCreatedPortraitJob,
  readPortraitJobs,
  readWriterPortraitLenses,
  requiredJob,
  type WriterPortraitJob,
  type WriterPortraitLenses,
  type WriterPortraitRequest,
} from './writer-portraits'

export interface UploadedMedia {
  objectKey: string
  url: string
}

/**
 * Goes to the server exactly as the caller built it. The request id has to come from the caller
 * because createUserImageLens, unlike the other creating calls, isn't marked `once`.
 */
export interface UserImageLensBody {
  /** Sent again with the same input, so that the server knows a repeat. */
  clientRequestId: string
  displayName: string
  description: string
  trait: LensTrait
  /** A lens made from an uploaded photo. */
  objectKey?: string
  /** A lens made from words. */
  kind?: 'prompt'
  promptText?: string
}

/** The characters' calls to the server. It keeps nothing, repeats nothing and caches nothing. */
class CharactersClient {
  private readonly http: CharactersHttp

  /**
   * Takes a getter, not a token, so that a token renewed later is used without building a new
   * client.
   */
  constructor(httpBase: string, getAccessToken: () => string | null | undefined) {
    this.http = new CharactersHttp(httpBase, getAccessToken)
  }

  setHttpBase(base: string): void {
    this.http.base = base.replace(/\/$/, '')
  }

  async listCharacters(filter: CharacterFilter): Promise<Character[]> {
    const { ownerUserId, characterType, tenantId, includeDeleted } = filter
    // An empty tenant and a false flag both become undefined, so the flag is either the text
    // 'true' or not set; 'false' is never sent.
    const query = {
      ownerUserId,
      characterType,
      tenantId: tenantId || undefined,
      includeDeleted: includeDeleted ? 'true' : undefined,
    }
    const { items } = await this.http.call('/v1/characters', { query })
    // The cast is for the compiler only; no field of an entry is checked here.
    return listOf(items) as Character[]
  }

  getCharacter(id: string): Promise<Character> {
    return this.callForCharacter(characterPath(id))
  }

  createCharacter(body: object): Promise<Character> {
    return this.create('/v1/characters', body)
  }

  /**
   * Sends just the fields in the patch. The voice and the switches below use it with one field
   * each, so an old copy of the character can't overwrite the others.
   */
  patchCharacter(id: string, patch: Partial<Character>): Promise<Character> {
    return this.callForCharacter(characterPath(id), { method: 'PATCH', body: patch })
  }

  updateCharacterVoice(id: string, ttsVoiceId: string | null): Promise<Character> {
    return this.patchCharacter(id, { ttsVoiceId })
  }

  updateCharacterWechatStickerEnabled(id: string, wechatStickerEnabled: boolean): Promise<Character> {
    return this.patchCharacter(id, { wechatStickerEnabled })
  }

  updateCharacterWechatPatEnabled(id: string, wechatPatEnabled: boolean): Promise<Character> {
    return this.patchCharacter(id, { wechatPatEnabled })
  }

  updateCharacterWechatVoiceEnabled(id: string, wechatVoiceEnabled: boolean): Promise<Character> {
    return this.patchCharacter(id, { wechatVoiceEnabled })
  }

  updateCharacterWechatImageEnabled(id: string, wechatImageEnabled: boolean): Promise<Character> {
    return this.patchCharacter(id, { wechatImageEnabled })
  }

  updateCharacterWechatWalletEnabled(id: string, wechatWalletEnabled: boolean): Promise<Character> {
    return this.patchCharacter(id, { wechatWalletEnabled })
  }

  /**
   * Shares `create` with createCharacter, so both are marked `once` and both insist on an id in
   * the answer.
   */
  createCharacterFromEditor(payload: CharacterEditorPayload): Promise<Character> {
    return this.create('/v1/character-editor/characters', payload)
  }

  updateCharacterFromEditor(id: string, payload: CharacterEditorUpdate): Promise<Character> {
    const path = `/v1/character-editor/characters/${encodeURIComponent(id)}`
    return this.callForCharacter(path, { method: 'PATCH', body: payload })
  }

  /**
   * The record must exist before the avatar, which is attached by its id. An error while creating
   * goes up as it is; only one from the avatar steps becomes an AvatarNotSavedError.
   */
  async createWithOptionalAvatar(body: object, file: File | null): Promise<Character> {
    return this.withAvatar(await this.createCharacter(body), file, '角色已创建，但头像未保存')
  }

  /**
   * createCharacterOnce builds on this: it takes the character out of an AvatarNotSavedError and
   * updates that one on the next attempt instead of creating a second.
   */
  async createWithOptionalAvatarFromEditor(
    payload: CharacterEditorPayload,
    file: File | null,
  ): Promise<Character> {
    return this.withAvatar(await this.createCharacterFromEditor(payload), file, '角色已创建，但头像未保存')
  }

  /**
   * With a file this makes two patches, first the given fields and then the avatar key, so the
   * fields stay saved if the avatar fails.
   */
  async updateWithOptionalAvatar(
    id: string,
    patch: Partial<Character>,
    file: File | null,
  ): Promise<Character> {
    return this.withAvatar(await this.patchCharacter(id, patch), file, '名称与设定已保存，但头像未更新')
  }

  async updateWithOptionalAvatarFromEditor(
    id: string,
    payload: CharacterEditorUpdate,
    file: File | null,
  ): Promise<Character> {
    const updated = await this.updateCharacterFromEditor(id, payload)
    return this.withAvatar(updated, file, '名称与设定已保存，但头像未更新')
  }

  async deleteCharacter(id: string, options: { keepHistory?: boolean } = {}): Promise<void> {
    // Only a literal true keeps the history. The one option sets both flags, and both are always
    // sent, so nothing is left to a default of the server.
    const keep = options.keepHistory === true
    const body = { keepWechatHistory: keep, keepJianmianHistory: keep }
    await this.http.call(characterPath(id), { method: 'DELETE', body })
  }

  /**
   * A bare boolean is short for the memory choice: true sends { cloneMemory: true }, and no
   * argument sends false. An options object is sent whole.
   */
  async cloneTuijianCharacter(
    templateId: string,
    options: boolean | CloneCharacterOptions = false,
  ): Promise<ClonedCharacter> {
    const answer = await this.http.call(`/v1/tuijian/characters/${encodeURIComponent(templateId)}/clone`, {
      method: 'POST',
      body: typeof options === 'boolean' ? { cloneMemory: options } : options,
      once: true,
    })
    // The answer is only cast below, so the id is checked here; conversationLocalId is handed on
    // unchecked.
    if (!isDictionary(answer.character) || !answer.character.id) throw new Error('clone_character_missing_id')
    return answer as unknown as ClonedCharacter
  }

  /**
   * Enough for a caller that stores the key, such as withAvatar; an answer without a url is
   * accepted here, while uploadMediaWithPublicUrl refuses it.
   */
  async uploadMedia(file: Blob): Promise<string> {
    const { objectKey } = await this.upload(file)
    if (!textOf(objectKey)) throw new Error('upload_missing_object_key')
    return textOf(objectKey)
  }

  async uploadMediaWithPublicUrl(file: Blob): Promise<UploadedMedia> {
    const answer = await this.upload(file)
    const objectKey = textOf(answer.objectKey)
    const url = textOf(answer.url)
    if (!objectKey || !url) throw new Error('upload_missing_object_key_or_url')
    return { objectKey, url }
  }

  async getReferencePhotoLimit(): Promise<number> {
    const { photoMax } = await this.http.call('/v1/reference-photo-limit')
    // A number in quotes such as '4' is refused, not converted, because a wrong limit would look
    // like a real one.
    if (!isWholeNumber(photoMax)) throw new Error('image_lens_settings_missing')
    return photoMax
  }

  async listCharacterReferencePhotos(id: string): Promise<ReferencePhotoList> {
    return readReferencePhotoList(await this.http.call(`${characterPath(id)}/reference-photos`))
  }

  /**
   * The list given takes the place of the stored one, so to add a photo the caller must also pass
   * the keys that should stay.
   */
  async replaceCharacterReferencePhotos(id: string, objectKeys: string[]): Promise<ReferencePhotoList> {
    const request = { method: 'PUT', body: { objectKeys } } as const
    return readReferencePhotoList(await this.http.call(`${characterPath(id)}/reference-photos`, request))
  }

  async getLivingNextTick(id: string, signal?: AbortSignal): Promise<LivingNextTick | null> {
    // Uses `send` because one kind of 404 means that there is no tick, which the reader turns into
    // null; `call` would throw before the reader saw it.
    const answer = await this.http.send(`${characterPath(id)}/living-next-tick`, { signal })
    // Checked before the answer is read, so a caller who cancelled in the meantime gets an
    // AbortError and neither an outdated tick nor the server's refusal.
    if (signal?.aborted) throw new DOMException('The request was cancelled', 'AbortError')
    return readLivingNextTick(answer)
  }

  /**
   * Pages by offset: with the default limit of 5 the second page starts at offset 5. The points
   * are cast, not checked one by one, and a total that is missing counts as 0.
   */
  async fetchCharacterMemories(characterId: string, limit = 5, sort?: MemorySort, offset = 0) {
    const query = { limit, offset, sort }
    const answer = await this.http.call(memoryPath(characterId), { query })
    return {
      items: listOf(answer.items) as MemoryPoint[],
      activeTotal: countOf(answer.activeTotal),
      forgottenTotal: countOf(answer.forgottenTotal),
    }
  }

  async fetchForgottenCharacterMemories(characterId: string, limit = 5, sort?: MemorySort, offset = 0) {
    const query = { limit, offset, sort }
    const { items, total } = await this.http.call(`${memoryPath(characterId)}/forgotten`, { query })
    return { items: listOf(items) as MemoryPoint[], total: countOf(total) }
  }

  /**
   * The single-point methods pass the whole answer on, status included, so it is readMemoryPoint
   * that deals with a refusal.
   */
  async getCharacterMemoryPoint(characterId: string, pointId: string): Promise<MemoryPoint> {
    return readMemoryPoint(await this.http.send(memoryPath(characterId, pointId)))
  }

  async createCharacterMemoryPoint(characterId: string, body: MemoryPointBody): Promise<MemoryPoint> {
    // Marked `once` because sending it twice could store the same memory twice; the update below
    // names an existing point and does without.
    return readMemoryPoint(
      await this.http.send(memoryPath(characterId), { method: 'POST', body, once: true }),
    )
  }

  async updateCharacterMemoryPoint(
    characterId: string,
    pointId: string,
    body: MemoryPointBody,
  ): Promise<MemoryPoint> {
    return readMemoryPoint(await this.http.send(memoryPath(characterId, pointId), { method: 'PATCH', body }))
  }

  async restoreCharacterMemoryPoint(characterId: string, pointId: string): Promise<MemoryPoint> {
    const path = `${memoryPath(characterId, pointId)}/restore`
    return readMemoryPoint(await this.http.send(path, { method: 'POST' }))
  }

  async deleteCharacterMemoryPoint(characterId: string, pointId: string): Promise<void> {
    await this.http.call(memoryPath(characterId, pointId), { method: 'DELETE' })
  }

  async getCharacterImageLens(characterId: string): Promise<ImageLensSettings> {
    const query = { include: 'prompt' }
    return readImageLensSettings(await this.http.call(`${characterPath(characterId)}/image-lens`, { query }))
  }

  /** None chooses the default official lens. */
  async setCharacterImageLens(characterId: string, lensId: string | null): Promise<ImageLensSettings> {
    // Asks for the prompt just as the getter does, since both answers go through the same reader.
    const request = { method: 'PUT', query: { include: 'prompt' }, body: { lensId } } as const
    return readImageLensSettings(await this.http.call(`${characterPath(characterId)}/image-lens`, request))
  }

  async getUserImageLensQuota(): Promise<{ used: number; limit: number }> {
    const query = { include: 'prompt' }
    const { lenses, lensMax } = await this.http.call('/v1/user-image-lenses', { query }, 'code-first')
    if (!Array.isArray(lenses) || !isWholeNumber(lensMax)) throw new Error('invalid_user_image_lens_response')
    // The use is counted from the list itself: three lenses and a lensMax of 10 give { used: 3,
    // limit: 10 }.
    return { used: lenses.length, limit: lensMax }
  }

  async createUserImageLens(
    body: UserImageLensBody,
  ): Promise<{ lens: UserImageLens; lensMax: number; batteryAmount: number }> {
    const answer = await this.http.call('/v1/user-image-lenses', {
      method: 'POST',
      body,
      limitMs: CALL_LIMITS.model,
    })
    const { lensMax, batteryAmount } = answer
    // The server has already accepted the request at this point, so an error here doesn't prove
    // that no lens was made. Trying again with the same clientRequestId lets the server see the
    // repeat.
    if (!isWholeNumber(lensMax) || !isWholeNumber(batteryAmount))
      throw new Error('invalid_user_image_lens_response')
    return { lens: readUserImageLens(answer.lens), lensMax, batteryAmount }
  }

  async updateUserImageLens(id: string, displayName: string, trait?: LensTrait): Promise<UserImageLens> {
    // Without a trait the key is left out altogether, so a plain renaming says nothing about it.
    const request = { method: 'PATCH', body: { displayName, ...(trait && { trait }) } } as const
    const { lens } = await this.http.call(`/v1/user-image-lenses/${encodeURIComponent(id)}`, request)
    return readUserImageLens(lens)
  }

  async deleteUserImageLens(id: string): Promise<void> {
    await this.http.call(`/v1/user-image-lenses/${encodeURIComponent(id)}`, { method: 'DELETE' })
  }

  async listWriterPortraitLenses(): Promise<WriterPortraitLenses> {
    return readWriterPortraitLenses(await this.http.call(`${PORTRAITS}/lenses`))
  }

  async createWriterPortraitJob(body: WriterPortraitRequest): Promise<WriterPortraitJob> {
    // The reader gets the status along with the body, so refusals of a new job are its business
    // and not that of `call`.
    return readCreatedPortraitJob(
      await this.http.send(`${PORTRAITS}/jobs`, { method: 'POST', body, once: true }),
    )
  }

  async listWriterPortraitJobs(): Promise<WriterPortraitJob[]> {
    return readPortraitJobs((await this.http.call(`${PORTRAITS}/jobs`, {}, 'code-first')).jobs)
  }

  async getWriterPortraitJob(jobId: string): Promise<WriterPortraitJob> {
    // Code first, so that the caller's error text is a code it can compare, such as 'job_missing',
    // even when a message came with it.
    return requiredJob((await this.http.call(portraitJobPath(jobId), {}, 'code-first')).job)
  }

  /** Tells whether the portrait page is open. */
  async setWriterPortraitPresence(open: boolean, seq: number): Promise<{ applied: boolean; seq: number }> {
    const request = { method: 'POST', body: { open, seq } } as const
    const answer = await this.http.call(`${PORTRAITS}/presence`, request, 'code-first')
    // Only an explicit false means not applied. A seq that isn't a safe integer falls back to the
    // one sent: after sending 7, an empty answer gives { applied: true, seq: 7 }.
    return {
      applied: answer.applied !== false,
      seq: Number.isSafeInteger(answer.seq) ? Number(answer.seq) : seq,
    }
  }

  async ackWriterPortraitSeen(jobId: string): Promise<void> {
    const answer = await this.http.send(`${portraitJobPath(jobId)}/seen`, { method: 'POST' })
    // A job that is gone needs no acknowledgement, so a 404 ends quietly; any other refusal is
    // thrown with its code.
    if (answer.status !== 404) successBody(answer, 'code-first')
  }

  async fetchWriterPortraitPhoto(objectKey: string): Promise<Blob> {
    const request = { method: 'POST', body: { objectKey } } as const
    const photo = await this.http.file(`${PORTRAITS}/photos`, request, 'code-first')
    // A successful answer may still hold no picture: an empty file or a type such as 'text/html'
    // is refused, 'image/png' passes.
    if (!photo.size || !photo.type.startsWith('image/')) throw new Error('writer_portrait_photo_unavailable')
    return photo
  }

  private async create(path: string, body: object): Promise<Character> {
    const created = await this.callForCharacter(path, { method: 'POST', body, once: true })
    // Callers go on to use the id, for the avatar among other things, and callForCharacter only
    // casts, so an answer without one is stopped here.
    if (!created.id) throw new Error('create_character_missing_id')
    return created
  }

  /** The record is saved already when its avatar is refused, so the error hands it on. */
  private async withAvatar(saved: Character, file: File | null, failure: string): Promise<Character> {
    // Null means that no new avatar was chosen; the stored one isn't touched.
    if (!file) return saved
    try {
      // The `await` after `return` matters: without it a refused patch would leave the method
      // without passing the catch. The upload runs inside the same try, so its failure is wrapped
      // too. On success the caller gets the patched record, not `saved`.
      return await this.patchCharacter(saved.id, { avatarObjectKey: await this.uploadMedia(file) })
    } catch (error) {
      throw new AvatarNotSavedError(failure, saved, error)
    }
  }

  private upload(file: Blob): Promise<Record<string, unknown>> {
    const body = new FormData()
    // A plain Blob has no name, and a File may have an empty one; both are sent as 'upload.bin'.
    body.append('file', file, (file instanceof File && file.name) || 'upload.bin')
    return this.http.call('/v1/media/upload', { method: 'POST', body, limitMs: CALL_LIMITS.upload })
  }

  /**
   * Checks nothing about the record, not even its id.
   */
  private async callForCharacter(path: string, request?: CharactersRequest): Promise<Character> {
    return (await this.http.call(path, request)) as unknown as Character
  }
}

/** Its methods count as plain properties, so that a facade may spread them. */
export type CharactersApi = { [Name in keyof CharactersClient]: CharactersClient[Name] }
/**
 * The class itself isn't exported. Type and value share one name, so `new CharactersApi(...)`
 * yields the mapped type, without the private members.
 */
export const CharactersApi: new (...given: ConstructorParameters<typeof CharactersClient>) => CharactersApi =
  CharactersClient

/**
 * These constants stand below the class, which works because the methods read them only when
 * called, after the module has loaded.
 */
const PORTRAITS = '/v1/writer-portrait'
/**
 * Encoding keeps an id in one path segment: 'a/b' becomes 'a%2Fb'.
 */
const characterPath = (id: string) => `/v1/characters/${encodeURIComponent(id)}`
const portraitJobPath = (jobId: string) => `${PORTRAITS}/jobs/${encodeURIComponent(jobId)}`
/**
 * More lenient than isWholeNumber: '12' counts as 12, while undefined, null and words become 0.
 */
const countOf = (value: unknown) => Number(value) || 0

function memoryPath(characterId: string, pointId?: string): string {
  const points = `/v1/memory/characters/${encodeURIComponent(characterId)}/points`
  // Only undefined asks for the whole list of points.
  return pointId === undefined ? points : `${points}/${encodeURIComponent(pointId)}`
}
