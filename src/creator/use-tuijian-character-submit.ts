import type { StructuredProfile } from '@/characters/data/character'
import { prepareAvatarFile } from '@/characters/data/prepare-avatar-file'
import { saveReferencePhotosAfterCreate } from '@/characters/photos/save-after-create'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { forgetOnUserChange, getSessionUserId } from '@/core/session/access'
import { callOutcome } from '@/platform/call-outcome'
import { listOf } from '@/platform/read-values'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { uploadImage } from '@/ui/media/upload-image'
import { deleteUploadedMedia } from '@/ui/media/upload-media'
import { portraitPhotoSource } from './stages/portrait/portrait-draft'
import { createTuijianCharacter, type CreatedCharacter } from './data/create-character'
import { readPendingWriterCustomOps } from './data/customs/custom-ops'
import { flushWriterCustomOps, saveProfileCustomsToLibrary } from './data/customs/writer-customs'
import { EMPTY_PERSONALITY_DRAFTS, type PersonalityDrafts } from './data/personality-drafts'

export interface CharacterCreateInput {
  displayName: string
  structuredProfile: StructuredProfile
  editorTemplateKey: string
  cultivationType: 'cultivate' | null
  /** Of a wish, or of what an AI wrote. */
  draftId?: string | null
  shareCode?: string
  /** Kept by a caller that asks again; the same one makes the character once. */
  clientEventId?: string
  avatarFile?: File | null
  photoFile?: File | null
  /** A photo that the server holds already. */
  photoObjectKey?: string
  ttsVoiceId?: string | null
  /** The server found the avatar; the user didn't pick it. */
  matchedAvatar?: boolean
  occupationPresets?: readonly string[]
  hobbyPresets?: readonly string[]
  personalityIsPreset?: boolean
  personalityDrafts?: PersonalityDrafts
}

/** The user's own texts, as long as the account doesn't have them. */
export interface PendingPersonalityDrafts {
  ownerUserId: string
  drafts: PersonalityDrafts
  accountLibrary?: true
}

/** Outlives the call: what is still open is finished on it, and the character isn't made twice. */
export interface CharacterCreateResult extends CreatedCharacter {
  referencePhotoObjectKey: string | null
  referencePhotoSaved: boolean
  pendingPersonalityDrafts?: PendingPersonalityDrafts
}

/** The deletions end on their own; a picture that stays is the server's to clear. */
function discard(objectKeys: readonly string[]): void {
  for (const key of objectKeys) deleteUploadedMedia(key).catch(() => undefined)
}

async function uploadPictures({ avatarFile, photoFile }: CharacterCreateInput) {
  const uploaded: string[] = []
  const upload = async (file: File | null | undefined, name: string): Promise<string | null> => {
    if (!file) return null
    const { objectKey } = await uploadImage(prepareAvatarFile(file), name)
    uploaded.push(objectKey)
    return objectKey
  }
  try {
    const avatar = await upload(avatarFile, 'tuijian-avatar')
    return { avatar, photo: await upload(photoFile, 'tuijian-reference-photo'), uploaded }
  } catch (error) {
    discard(uploaded)
    throw new Error(imagePickErrorText(error, '图片上传失败，请换一张图片'), { cause: error })
  }
}

/** Their character may exist though the answer was lost: asked for again, it brings the same pictures. */
let lost: { input: CharacterCreateInput; pictures: Awaited<ReturnType<typeof uploadPictures>> } | null = null
forgetOnUserChange(() => (lost = null))

function picturesFor(input: CharacterCreateInput): ReturnType<typeof uploadPictures> {
  const isAgain = lost?.input.avatarFile === input.avatarFile && lost?.input.photoFile === input.photoFile
  return lost && isAgain ? Promise.resolve(lost.pictures) : uploadPictures(input)
}

async function create(input: CharacterCreateInput): Promise<CharacterCreateResult> {
  const { displayName, structuredProfile, editorTemplateKey, cultivationType } = input
  const shareCode = input.shareCode?.trim() ?? ''
  const userId = getSessionUserId()
  const { catalogPhoto, objectKey } = portraitPhotoSource(input)
  const pictures = shareCode ? { avatar: null, photo: null, uploaded: [] } : await picturesFor(input)
  const { avatar, photo, uploaded } = pictures
  lost = null

  let created: CreatedCharacter
  try {
    created = await createTuijianCharacter({
      displayName,
      structuredProfile,
      editorTemplateKey,
      cultivationType,
      draftId: shareCode ? null : (input.draftId ?? null),
      clientEventId: input.clientEventId,
      ...(shareCode
        ? { shareCode }
        : {
            avatarObjectKey: avatar,
            ttsVoiceId: input.ttsVoiceId,
            catalogPhoto,
            ...(input.matchedAvatar && { matchedAvatar: true }),
          }),
    })
  } catch (error) {
    if (callOutcome(error) === 'refused') discard(uploaded)
    else lost = { input, pictures }
    throw error
  }

  const isSaved = await saveCustoms(userId, input)
  return {
    ...created,
    referencePhotoObjectKey: photo ?? (objectKey || null),
    referencePhotoSaved: !photo && !objectKey,
    ...(!isSaved &&
      readPendingWriterCustomOps(userId).length > 0 && {
        pendingPersonalityDrafts: {
          ownerUserId: userId,
          drafts: input.personalityDrafts ?? EMPTY_PERSONALITY_DRAFTS,
          accountLibrary: true,
        },
      }),
  }
}

async function saveCustoms(userId: string, input: CharacterCreateInput): Promise<boolean> {
  const { occupation, hobbies, personality } = input.structuredProfile
  return saveProfileCustomsToLibrary(userId, {
    occupationText: occupation,
    occupationPresets: input.occupationPresets ?? [],
    hobbies: listOf(hobbies),
    hobbyPresets: input.hobbyPresets ?? [],
    personalityText: personality,
    personalityIsPreset: input.personalityIsPreset === true,
    drafts: input.personalityDrafts?.entries ?? [],
  }).catch(() => false) // the character is there; a full store must not hide it
}

/** True when nothing is open any more. */
async function savePendingPersonalityDrafts(result: CharacterCreateResult): Promise<boolean> {
  const pending = result.pendingPersonalityDrafts
  if (!pending) return true
  const { ownerUserId } = pending
  if (!ownerUserId || ownerUserId !== getSessionUserId()) return false
  // With nothing in the queue something else has sent it already.
  if (!(await flushWriterCustomOps(ownerUserId))) return false
  delete result.pendingPersonalityDrafts
  return true
}

function saveReferencePhoto({
  characterId,
  referencePhotoObjectKey,
}: CharacterCreateResult): Promise<boolean> {
  const keys = referencePhotoObjectKey ? [referencePhotoObjectKey] : []
  return saveReferencePhotosAfterCreate(
    useCharactersRest().replaceCharacterReferencePhotos,
    characterId,
    keys,
  )
}

/** Makes a character of a finished profile, for every way of creating one. */
export function useTuijianCharacterSubmit() {
  return { create, savePendingPersonalityDrafts, saveReferencePhoto }
}
