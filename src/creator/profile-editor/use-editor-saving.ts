/*
 * Stores the changes to an existing character: a section's texts, the avatar, the first photo or
 * the voice. After a success savedProfile and the snapshot in `sections` move forward, so that
 * leaving a section takes back only what is not stored; after a failure the texts stay for another
 * try and pictures return to the stored ones. Blocked words open the sheet, from which
 * cleanAndContinue() resumes a held avatar. The methods do not guard against each other, so the
 * page starts section, photo and avatar saves through one shared `run`.
 */
import { editorSaveErrorText } from '@/characters/data/editor-save-error-text'
import { roleSummaryMaxLength } from '@/characters/data/profile-limits'
import { useCharacterManager } from '@/characters/manager/use-character-manager'
import { errorSentence } from '@/core/error-sentence'
import { sanitizeCharacterProfileText } from '@/core/guard/sanitizers'
import { getSessionUserId } from '@/core/session/access'
import { trimmedText } from '@/platform/read-values'
import { markCharacterPrefsStale, updateCachedCharacterVoicePrefs } from '@/ui/chat/character-chat-settings'
import { applyCharacterVoiceSelection } from '@/ui/chat/voice-selection'
import { useDialog } from '@/ui/dialog/use-dialog'
import { useSensitiveSaveSheet } from '@/ui/sensitive-save/use-sensitive-save-sheet'
import { takeOutBlockedWords } from '../flow/cleaned-texts'
import type { RelationshipChange } from './relationship-change'
import { saveOwnTexts } from './save-own-texts'
import type { EditedCharacter } from './use-edited-character'
import { PHOTOS_NOT_LOADED } from './use-editor-photos'
import type { useEditorSections } from './use-editor-sections'
import type { useRelationshipStep } from './use-relationship-step'

interface Parts {
  edited: EditedCharacter
  sections: ReturnType<typeof useEditorSections>
  relationship: ReturnType<typeof useRelationshipStep>
  sheet: ReturnType<typeof useSensitiveSaveSheet>
  onSaved: () => void
}

/** Everything that the editor stores of a character which exists. Each part is saved by itself, at once. */
export function useEditorSaving({ edited, sections, relationship, sheet, onSaved }: Parts) {
  const { rp, portrait, photos, character, savedProfile } = edited
  const manager = useCharacterManager('npc')
  const { alert } = useDialog()
  /** The words sheet asks about a new avatar. */
  let isAvatarHeld = false

  /** Relationship and bond mode stay as stored: they change with the character's consent. */
  function save(previousStructuredProfile = savedProfile.value) {
    // The character must be loaded. Its own cultivationType is sent and not edited.bond, which may
    // already show a choice that has not been agreed to.
    const { id, worldbookId, editorTemplateKey, cultivationType } = character.value!
    return manager.saveCharacter(
      'edit',
      {
        displayName: rp.displayName,
        worldbookId,
        editorTemplateKey,
        structuredProfile: edited.submission(),
        ttsVoiceId: rp.ttsVoiceId,
        cultivationType,
      },
      portrait.avatarFile,
      id,
      {
        roleSummaryTemplateMax: edited.summaryMaxLength(),
        previousStructuredProfile,
        keepStoredRelationship: true,
      },
    )
  }

  function tellFailure(): Promise<void> {
    const roleSummaryMax = roleSummaryMaxLength(edited.summaryMaxLength(), 'npc')
    // Reads the message left by the latest save, so this has to come before the manager saves
    // again.
    const text = editorSaveErrorText(manager.errorMsg.value, { roleSummaryMaxLength: roleSummaryMax })
    return alert(errorSentence(text, '保存失败，请检查资料后重试'))
  }

  async function savePhoto(): Promise<boolean> {
    // Stands when ensureLoaded() answers false; an exception replaces it with its own text.
    let problem = PHOTOS_NOT_LOADED
    try {
      if (await photos.ensureLoaded()) {
        await photos.save(character.value!.id)
        return true
      }
    } catch (error) {
      problem = errorSentence(error, '照片没有保存，请重试')
    }
    photos.showStored()
    await alert(problem)
    return false
  }

  async function saveSection(): Promise<void> {
    const { id } = character.value!
    // With only the kept personalities changed, no profile request is needed. If they cannot be
    // stored, the section stays open.
    if (sections.isOnlyDraftsChanged()) {
      if (await saveOwnTexts(edited, id)) sections.close()
      else await alert('自定义备选没能保存到账号，已留在本机，请重试')
      return
    }
    const change = await relationship.decide()
    // False stops the save altogether, while null means that the relationship stays as it is and
    // the rest is saved.
    if (change === false) return
    try {
      await saveProfile(id, change)
    } finally {
      relationship.hideInviting()
    }
  }

  async function saveProfile(id: string, change: RelationshipChange | null): Promise<void> {
    // Taken before the first wait, so that the cache entries below belong to the user who began
    // the save.
    const userId = getSessionUserId()
    const isVoice = sections.section.value === 'voice'
    // Marked now and again after the save, because preferences read in between may still hold the
    // old voice.
    if (isVoice) markCharacterPrefsStale(userId, id)
    const result = await save()
    if (result !== true) {
      relationship.hideInviting()
      if (result === 'sensitive') sheet.onSaveBlocked()
      else await tellFailure()
      return
    }
    // What follows may fail and leave the section open. Leaving it must not bring back what was stored before.
    const stored = edited.submission()
    // The stored profile keeps the relationship that really holds. If the user wrote 恋人 and 好友 is
    // still in force, submission() says 恋人 but 好友 is remembered here.
    savedProfile.value = change ? { ...stored, relationship: change.savedRelationship } : stored
    sections.keep({ displayName: rp.displayName, profile: savedProfile.value, ttsVoiceId: rp.ttsVoiceId })
    // Told already here, since the profile is stored even if one of the later steps fails.
    onSaved()
    const areTextsKept = await saveOwnTexts(edited, id)
    // Kept even if the account did not take them, so that leaving the section does not remove what
    // is still on the device.
    sections.keep({ personalityDrafts: rp.personalityDrafts })
    if (isVoice) {
      markCharacterPrefsStale(userId, id)
      updateCachedCharacterVoicePrefs(
        userId,
        id,
        rp.ttsVoiceId,
        trimmedText(rp.profile.common_language) || null,
      )
    }
    if (!areTextsKept) await alert('角色资料已保存，自定义备选没能保存到账号，已留在本机，请重试')

    // An invitation or bond switch that does not go through returns early and leaves the section
    // open, with the texts already saved.
    if (change?.kind === 'invite' && !(await relationship.invite(change, onSaved))) return
    if (change?.kind === 'bond' && !(await relationship.switchBond(change))) return
    if (change) onSaved()
    sections.close()
  }

  /** With the whole profile, so that words which have been blocked since can be taken out. */
  async function saveAvatar(previousProfile = savedProfile.value): Promise<boolean | 'sensitive'> {
    const result = await save(previousProfile)
    if (result !== true) return result
    const shown = manager.items.value.find(({ id }) => id === character.value!.id)
    // The manager's list has the stored address after a save; without an entry there, the preview
    // shown so far is adopted.
    edited.adoptAvatar(shown ?? { avatarUrl: portrait.avatarPreviewUrl })
    savedProfile.value = edited.submission()
    onSaved()
    return true
  }
  const showStoredAvatar = () => portrait.setPreviewUrl('avatar', character.value?.avatarUrl ?? '')

  async function changeAvatar(): Promise<void> {
    const result = await saveAvatar()
    if (result === 'sensitive') {
      // The picked file stays in the portrait while the sheet is open, until the user cleans the
      // texts or returns to editing.
      isAvatarHeld = true
      sheet.onSaveBlocked()
    } else if (!result) {
      showStoredAvatar()
      await tellFailure()
    }
  }

  function returnToEditing(): void {
    if (isAvatarHeld) showStoredAvatar()
    isAvatarHeld = false
    sheet.acknowledge()
  }

  function cleanTexts(): void {
    // The saved profile is cleaned along with the edited one, because submission() is built from
    // both and could bring a blocked word back.
    const { structuredProfile } = sanitizeCharacterProfileText({ structuredProfile: savedProfile.value })
    savedProfile.value = structuredProfile
    sheet.clearLiterals(() => takeOutBlockedWords(rp))
  }

  async function cleanAndContinue(): Promise<void> {
    // These are references, so putting them back undoes the cleaning only as long as cleaning
    // replaces the profile and does not write into it.
    const { displayName, profile } = rp
    const formerProfile = savedProfile.value
    cleanTexts()
    // Without a held avatar the cleaned texts simply stay in the editor, to be saved with the
    // section.
    if (!isAvatarHeld) return
    // An open sheet means that words are still left, so nothing is sent. Otherwise the profile
    // from before the cleaning goes along as the previous one, since that is what the server still
    // has.
    const result = sheet.open.value ? null : await saveAvatar(formerProfile)
    if (result === true) {
      isAvatarHeld = false
      return
    }
    // The cleaned texts were not stored, so both the edited and the saved profile go back to what
    // they were.
    Object.assign(rp, { displayName, profile })
    savedProfile.value = formerProfile
    // Returns with the avatar still held, so that the next attempt from the sheet can carry on
    // with it.
    if (result === null) return // The sheet says what is left to do.
    isAvatarHeld = false
    showStoredAvatar()
    if (result === 'sensitive') await alert('资料里还有无法保存的内容，头像这次没有保存')
    else await tellFailure()
  }

  /** A voice is stored the moment it is chosen. */
  async function saveVoice(voiceId: string | null): Promise<void> {
    if (!character.value) throw new Error('角色还没加载好')
    const userId = getSessionUserId()
    const { id } = character.value
    markCharacterPrefsStale(userId, id)
    const answer = await applyCharacterVoiceSelection(id, voiceId, undefined)
    markCharacterPrefsStale(userId, id)
    // An empty voice id is treated as no voice.
    const ttsVoiceId = answer.ttsVoiceId || null
    // Moves the open section's snapshot as well, or leaving it would show the former voice
    // although the new one is stored.
    sections.keep({ ttsVoiceId })
    character.value = { ...character.value, ttsVoiceId }
    updateCachedCharacterVoicePrefs(userId, id, ttsVoiceId)
    onSaved()
  }

  return {
    saveSection,
    changePhoto: async () => void ((await savePhoto()) && onSaved()),
    changeAvatar,
    saveVoice,
    returnToEditing,
    cleanAndContinue,
  }
}
