/*
 * Lists, saves and deletes the user's characters of one kind and keeps the state that a screen
 * shows meanwhile. A save checks the form, prepares the picture, sends a payload and reloads the
 * list; a deletion asks first and reloads afterwards. Failures end as text in `errorMsg`, except
 * those that another part of the screen explains. Since `reload` clears `errorMsg`, a message
 * meant to last has to be set after it.
 */
import { ref, shallowRef } from 'vue'
import { AvatarNotSavedError } from '@/characters/data/avatar-not-saved-error'
import type { Character } from '@/characters/data/character'
import { prepareAvatarFile } from '@/characters/data/prepare-avatar-file'
import { ensureBondModeSupported, isBondModeUpdateRequired } from '@/characters/life/data/bond-mode'
import { isSensitiveSaveError } from '@/core/guard/save-guards'
import { refreshMe, useMe } from '@/core/root/session-lifecycle'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { useDialog } from '@/ui/dialog/use-dialog'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import {
  creationPayload,
  saveFormProblem,
  updatePayload,
  type CharacterSaveForm,
  type CharacterSaveOptions,
} from './character-save-form'

/** `sensitive`: the words sheet has to open. False: `errorMsg` says why, unless the user knows already. */
export type CharacterSaveResult = boolean | 'sensitive'

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/** The user's characters of one kind, for one screen. */
export function useCharacterManager(characterType: string) {
  // Anything but `persona` is treated as `npc`.
  const kind = characterType === 'persona' ? 'persona' : 'npc'
  const rest = useCharactersRest()
  const { confirmDanger } = useDialog()
  const items = shallowRef<Character[]>([])
  const loading = ref(false)
  const saving = ref(false)
  const errorMsg = ref('')
  /** Created by the last save, though its picture was refused: the form goes on as an edit of it. */
  const createdWithoutAvatar = shallowRef<Character | null>(null)

  // Looked up at each call, so a later sign-in counts.
  const userId = () => useMe().user.value?.id ?? ''

  // Typed as `false`, so that callers can set the message and return in one step.
  function fail(message: string): false {
    errorMsg.value = message
    return false
  }

  async function reload(): Promise<void> {
    const ownerUserId = userId()
    if (!ownerUserId) return void fail('尚未登录，请先登录')
    errorMsg.value = ''
    loading.value = true
    try {
      items.value = await rest.listCharacters({ ownerUserId, characterType: kind })
    } catch (error) {
      fail(messageOf(error))
    } finally {
      loading.value = false
    }
  }

  async function reloadAfterChange(): Promise<void> {
    await reload()
    // The session names the active persona, so it is refreshed too; a failure there mustn't undo a
    // finished change.
    if (kind === 'persona') await refreshMe().catch(() => null)
  }

  async function create(form: CharacterSaveForm, avatar: File | null): Promise<void> {
    const payload = creationPayload(kind, form)
    // Asks for support when a bond mode is set; null, or a persona's missing key, skips the call.
    payload.cultivationType &&= await ensureBondModeSupported(payload.cultivationType)
    await rest.createWithOptionalAvatarFromEditor(payload, avatar)
  }

  async function saveCharacter(
    mode: 'create' | 'edit',
    form: CharacterSaveForm,
    picture: File | null = null,
    characterId: string | null = null,
    options: CharacterSaveOptions | null = null,
  ): Promise<CharacterSaveResult> {
    // Comes before every check, so even a refused form ends the earlier hand-over.
    createdWithoutAvatar.value = null
    if (!userId()) return false
    // A new character has nothing saved before, so its whole profile is measured.
    const given = mode === 'edit' ? (options ?? {}) : { ...options, previousStructuredProfile: null }
    const problem = saveFormProblem(kind, form, given)
    if (problem) return fail(problem)
    saving.value = true
    errorMsg.value = ''
    try {
      const avatar = picture && checkedAvatar(picture)
      if (mode === 'create') {
        if (kind === 'persona' && !form.worldbookId?.trim()) return fail('请选择归属世界')
        await create(form, avatar)
      } else {
        if (!characterId) return false
        // A new picture wins over clearing; sending both would contradict itself.
        const clearAvatar = given.clearAvatar && !avatar
        const update = updatePayload(kind, form, { ...given, clearAvatar })
        await rest.updateWithOptionalAvatarFromEditor(characterId, update, avatar)
      }
      await reloadAfterChange()
      return true
    } catch (error) {
      // These two come first and set no text: the caller opens the words sheet for one, and the
      // other is a bond mode the user has been told about.
      if (isSensitiveSaveError(error)) return 'sensitive'
      if (isBondModeUpdateRequired(error)) return false
      if (error instanceof AvatarNotSavedError) {
        // On an edit the form already has its character, so there is none to hand on.
        if (mode === 'create') createdWithoutAvatar.value = error.character
        await reloadAfterChange()
      }
      // After the reload above, which would have wiped the message.
      return fail(messageOf(error))
    } finally {
      saving.value = false
    }
  }

  async function removeCharacter({
    id,
    displayName,
  }: Pick<Character, 'id' | 'displayName'>): Promise<boolean> {
    if (!userId()) return false
    const confirmed = await confirmDanger({
      title: `删除${kind === 'persona' ? '身份' : '角色'}？`,
      message: `确定删除「${displayName}」？删除后无法恢复。`,
      cancelText: '取消',
      confirmText: '删除',
    })
    if (!confirmed) return false
    errorMsg.value = ''
    try {
      await rest.deleteCharacter(id)
    } catch (error) {
      // Only its answer may be lost, and asking again would say that there is nobody of that id.
      await reload()
      // `reload` leaves `errorMsg` empty on success. So a failed reload or a character still
      // listed keeps the deletion's own error, while a fresh list without the id means that it is
      // gone.
      if (errorMsg.value || items.value.some((each) => each.id === id)) return fail(messageOf(error))
    }
    await reloadAfterChange()
    return true
  }

  return {
    items,
    loading,
    saving,
    errorMsg,
    createdWithoutAvatar,
    reload,
    saveCharacter,
    removeCharacter,
  }
}

function checkedAvatar(picture: File): File {
  try {
    return prepareAvatarFile(picture)
  } catch (error) {
    // Puts the reason into words here, because the caller shows `message` as it is; the first
    // error stays as `cause`.
    throw new Error(imagePickErrorText(error, '头像上传失败，请换一张图片'), { cause: error })
  }
}
