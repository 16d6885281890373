/*
 * Makes a new character out of an edited copy in two steps that share one `run` and so cannot
 * overlap. confirm() checks the texts and raises isResultShown; accept() checks again, creates the
 * character and answers with the chat to open, or an empty string. A check that names a stage
 * reopens the section belonging to it. The closure variable `created` remembers a finished
 * creation, and from then on accept() skips the checks and the creation and does only the
 * remaining photo step.
 */
import { ref } from 'vue'
import { roleSummaryMaxLength } from '@/characters/data/profile-limits'
import { validateProfileLimits } from '@/characters/data/validate-profile'
import { ensureBondModeSupported, isBondModeUpdateRequired } from '@/characters/life/data/bond-mode'
import { errorSentence } from '@/core/error-sentence'
import { isSensitiveSaveError } from '@/core/guard/save-guards'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { bumpCharacterListRefresh } from '../data/character-list-refresh'
import type { CreatedCharacter } from '../data/create-character'
import { WRITER_BOND_STAGE } from '../flow/create-stages'
import { missingInFlow } from '../flow/use-writer-creation'
import type { useWriterPreflight } from '../flow/use-writer-preflight'
import { saveOwnTexts } from './save-own-texts'
import type { EditedCharacter } from './use-edited-character'
import { uploadPickedPicture } from './use-editor-photos'
import type { useEditorSections } from './use-editor-sections'
import type { useOneAtATime } from './use-one-at-a-time'

interface Parts {
  edited: EditedCharacter
  sections: ReturnType<typeof useEditorSections>
  preflight: ReturnType<typeof useWriterPreflight>
  run: ReturnType<typeof useOneAtATime>['run']
  withMemory: () => boolean
  onBlockedWords: () => void
}

const PHOTO_NOT_SAVED = '照片没有保存，可到编辑资料重试'

/** Another character after this one: looked over first, made with the friend request, and made once. */
export function useCharacterClone({ edited, sections, preflight, run, withMemory, onBlockedWords }: Parts) {
  const { rp, portrait, bond, photos, character, savedProfile } = edited
  const isResultShown = ref(false)
  // Null until make() has returned. It is set even when the ids are empty, so that another
  // accept() cannot create a second character.
  let created: CreatedCharacter | null = null

  // Blocked words go to the callback and an error that isBondModeUpdateRequired recognises gets no
  // toast here; the rest is told by toast.
  function tell(error: unknown, fallback: string): void {
    if (isSensitiveSaveError(error)) onBlockedWords()
    else if (!isBondModeUpdateRequired(error)) rp.toast(errorSentence(error, fallback))
  }

  /** True when nothing stands against the texts; otherwise the user has been told. */
  function areTextsValid(): boolean {
    const issue = validateProfileLimits(edited.submission(), {
      roleSummaryMaxLength: roleSummaryMaxLength(edited.summaryMaxLength(), 'npc'),
      previousStructuredProfile: savedProfile.value,
    })
    // The name is looked at only when the limits raise no message, so at most one toast appears. A
    // name of two spaces trims to nothing and counts as missing.
    const problem = issue?.message || (rp.displayName.trim() ? '' : '名称不能为空')
    if (problem) rp.toast(problem)
    return !problem
  }

  /** The stage to which the user has to go back; null when they gave up, true when all is well. */
  async function checkAll(): Promise<number | null | true> {
    const answer = await preflight.runStagePreflight(WRITER_BOND_STAGE, null)
    // Stage 0 would be falsy, so the callers compare with true and test for a number instead of
    // relying on truthiness.
    return answer.ok || answer.stageIndex
  }

  async function confirm(): Promise<void> {
    if (isResultShown.value) return
    // A call dropped by `run` gives undefined, which like null fails the number test below and
    // opens nothing.
    const stage = await run(async () => {
      try {
        const missing = missingInFlow(rp)
        if (missing) {
          rp.toast(missing.message)
          return missing.stageIndex
        }
        if (!areTextsValid()) return null
        const checked = await checkAll()
        if (checked !== true) return checked
        // Validated a second time because the texts may have changed while the preflight was
        // awaited.
        isResultShown.value = areTextsValid()
      } catch (error) {
        tell(error, '资料还没确认')
      }
      return null
    })
    if (typeof stage === 'number') sections.openStage(stage)
  }

  async function make(): Promise<CreatedCharacter> {
    // Comes before the upload, so that if this throws no picture has been sent.
    const cultivationType = await ensureBondModeSupported(bond.enabled ? 'cultivate' : null)
    const { avatarFile } = portrait
    try {
      // The upload is awaited while the arguments are built, so a failed picture rejects before
      // any character is requested. uploadPickedPicture remembers the key of each File, and a
      // retry with the same file does not upload again.
      const answer = await useCharactersRest().cloneTuijianCharacter(character.value!.id, {
        cloneMemory: withMemory(),
        displayName: rp.displayName.trim(),
        structuredProfile: edited.submission(),
        ttsVoiceId: rp.ttsVoiceId,
        cultivationType,
        ...(avatarFile && { avatarObjectKey: await uploadPickedPicture(avatarFile, 'character-avatar') }),
      })
      return { characterId: answer.character.id, conversationLocalId: answer.conversationLocalId ?? '' }
    } catch (error) {
      // This one message means that the character was made but its id did not arrive. Empty ids
      // are returned instead of an error, because an error would leave `created` null and the next
      // try would make another.
      const isMade = error instanceof Error && error.message === 'clone_character_missing_id'
      if (isMade) return { characterId: '', conversationLocalId: '' }
      throw error
    }
  }

  // Failures end in a toast and are not thrown, so a photo that cannot be stored does not keep the
  // chat from opening.
  async function savePhoto(characterId: string): Promise<void> {
    try {
      if (await photos.ensureLoaded()) await photos.save(characterId)
      else rp.toast(PHOTO_NOT_SAVED)
    } catch (error) {
      rp.toast(errorSentence(error, PHOTO_NOT_SAVED))
    }
  }

  /** The chat to open. Once there is a character, trying again only finishes what is left. */
  async function finish(): Promise<string> {
    if (!created) {
      created = await make()
      bumpCharacterListRefresh()
      const { characterId } = created
      if (characterId && !(await saveOwnTexts(edited, characterId))) {
        rp.toast('角色已创建，但自定义备选未能保存到账号')
      }
    }
    const { characterId, conversationLocalId } = created
    if (!characterId) rp.toast('角色已创建，但缺少角色信息，请返回列表查看')
    else {
      if (photos.isChanged()) await savePhoto(characterId)
      // If the result has been put away by now, the empty string keeps the caller from opening a
      // chat.
      if (!isResultShown.value) return ''
      if (!conversationLocalId) rp.toast('角色已创建，但暂时无法打开聊天，请返回列表查看')
    }
    return conversationLocalId
  }

  async function accept(): Promise<string> {
    const outcome = await run(async () => {
      try {
        // An existing character needs no further checks; they could only send the user back to
        // texts that have already been used.
        const checked = created ? true : await checkAll()
        if (checked !== true) return checked
        return created || areTextsValid() ? await finish() : ''
      } catch (error) {
        tell(error, '创建失败，请重试')
        return ''
      }
    })
    // Chat ids and empty strings leave here unchanged, and the undefined of a dropped call becomes
    // an empty string. Only a stage number goes on to reopen a section.
    if (typeof outcome !== 'number') return outcome ?? ''
    isResultShown.value = false
    sections.openStage(outcome)
    return ''
  }

  return { isResultShown, confirm, accept }
}
