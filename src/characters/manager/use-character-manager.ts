import { ref, shallowRef } from 'vue'
import { AvatarNotSavedError } from '@/characters/data/avatar-not-saved-error'
import type {
  Character,
  CharacterEditorPayload,
  CharacterEditorUpdate,
  StructuredProfile,
} from '@/characters/data/character'
import { createCharacterOnce } from '@/characters/data/create-character-once'
import { prepareAvatarFile } from '@/characters/data/prepare-avatar-file'
import { roleSummaryMaxLength } from '@/characters/data/profile-limits'
import { validateProfileLimits } from '@/characters/data/validate-profile'
import { ensureBondModeSupported, isBondModeUpdateRequired } from '@/characters/life/data/bond-mode'
import { isSensitiveSaveError } from '@/core/guard/save-guards'
import { refreshMe, useMe } from '@/core/root/session-lifecycle'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { useDialog } from '@/ui/dialog/use-dialog'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'

export interface CharacterSaveForm {
  displayName: string
  editorTemplateKey: unknown
  structuredProfile: StructuredProfile
  worldbookId?: string | null
  ttsVoiceId?: string | null
  cultivationType?: string | null
}

export interface CharacterSaveOptions {
  /** The template's own limit of the role summary. */
  roleSummaryTemplateMax?: number | null
  previousStructuredProfile?: StructuredProfile | null
  keepStoredRelationship?: boolean
  clearAvatar?: boolean
}

/** `sensitive`: the words sheet has to open. False: `errorMsg` says why, unless the user knows already. */
export type CharacterSaveResult = boolean | 'sensitive'

type CreateCharacter = ReturnType<typeof createCharacterOnce>['save']

const textOf = (value: unknown) => String(value ?? '').trim()
const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/** The user's characters of one kind, for one screen. */
export function useCharacterManager(characterType: string) {
  const kind = characterType === 'persona' ? 'persona' : 'npc'
  const rest = useCharactersRest()
  const dialog = useDialog()
  const items = shallowRef<Character[]>([])
  const loading = ref(false)
  const saving = ref(false)
  const errorMsg = ref('')
  const userId = () => useMe().user.value?.id ?? ''
  /** The last creation that failed, with what its form showed. */
  let unfinished: { name: string; picture: File | null; save: CreateCharacter } | null = null

  async function reload(): Promise<void> {
    const ownerUserId = userId()
    if (!ownerUserId) {
      errorMsg.value = '尚未登录，请先登录'
      return
    }
    errorMsg.value = ''
    loading.value = true
    try {
      items.value = await rest.listCharacters({ ownerUserId, characterType: kind })
    } catch (error) {
      errorMsg.value = messageOf(error)
    } finally {
      loading.value = false
    }
  }

  async function reloadAfterChange(): Promise<void> {
    await reload()
    if (kind === 'persona') await refreshMe().catch(() => null)
  }

  function fail(message: string): false {
    errorMsg.value = message
    return false
  }

  function formProblem(form: CharacterSaveForm, editing: boolean, options: CharacterSaveOptions): string {
    if (!form.displayName.trim()) return '名称不能为空'
    if (!textOf(form.editorTemplateKey)) return '编辑模板缺失，请刷新后重试'
    const issue = validateProfileLimits(form.structuredProfile, {
      roleSummaryMaxLength: roleSummaryMaxLength(options.roleSummaryTemplateMax, kind),
      previousStructuredProfile: editing ? options.previousStructuredProfile : null,
    })
    return issue?.message ?? ''
  }

  async function create(
    form: CharacterSaveForm,
    avatarFile: File | null,
    picked: File | null,
  ): Promise<void> {
    const displayName = form.displayName.trim()
    const payload: CharacterEditorPayload = {
      characterType: kind,
      displayName,
      worldbookId: form.worldbookId || null,
      editorTemplateKey: textOf(form.editorTemplateKey),
      structuredProfile: form.structuredProfile,
    }
    if (kind === 'npc') {
      payload.ttsVoiceId = form.ttsVoiceId ?? null
      payload.cultivationType = await ensureBondModeSupported(bondModeOf(form))
    }
    // The same form again after its picture was refused: the character exists already.
    const isSameForm = unfinished?.name === displayName || (picked && unfinished?.picture === picked)
    const { save } = isSameForm && unfinished ? unfinished : createCharacterOnce(rest)
    unfinished = { name: displayName, picture: picked, save }
    await save(payload, avatarFile)
    unfinished = null
  }

  async function edit(
    characterId: string,
    form: CharacterSaveForm,
    avatarFile: File | null,
    options: CharacterSaveOptions,
  ): Promise<void> {
    const update: CharacterEditorUpdate = {
      displayName: form.displayName.trim(),
      worldbookId: form.worldbookId || null,
      editorTemplateKey: textOf(form.editorTemplateKey),
      structuredProfile: form.structuredProfile,
      ttsVoiceId: kind === 'npc' ? (form.ttsVoiceId ?? null) : null,
      ...(kind === 'npc' && { cultivationType: bondModeOf(form) }),
      ...(options.keepStoredRelationship && { keepStoredRelationship: true }),
      ...(options.clearAvatar && !avatarFile && { avatarObjectKey: null }),
    }
    await rest.updateWithOptionalAvatarFromEditor(characterId, update, avatarFile)
  }

  async function saveCharacter(
    mode: 'create' | 'edit',
    form: CharacterSaveForm,
    avatarFile: File | null = null,
    characterId: string | null = null,
    options: CharacterSaveOptions | null = null,
  ): Promise<CharacterSaveResult> {
    if (!userId()) return false
    const problem = formProblem(form, mode === 'edit', options ?? {})
    if (problem) return fail(problem)
    saving.value = true
    errorMsg.value = ''
    try {
      const avatar = avatarFile && checkAvatar(avatarFile)
      if (mode === 'edit') {
        if (!characterId) return false
        await edit(characterId, form, avatar, options ?? {})
      } else {
        if (kind === 'persona' && !textOf(form.worldbookId)) return fail('请选择归属世界')
        await create(form, avatar, avatarFile)
      }
      await reloadAfterChange()
      return true
    } catch (error) {
      return await saveFailed(error)
    } finally {
      saving.value = false
    }
  }

  async function saveFailed(error: unknown): Promise<CharacterSaveResult> {
    if (isSensitiveSaveError(error)) return 'sensitive'
    if (isBondModeUpdateRequired(error)) return false
    if (error instanceof AvatarNotSavedError) await reloadAfterChange()
    return fail(messageOf(error))
  }

  async function removeCharacter(character: Pick<Character, 'id' | 'displayName'>): Promise<boolean> {
    if (!userId()) return false
    const confirmed = await dialog.confirmDanger({
      title: `删除${kind === 'persona' ? '身份' : '角色'}？`,
      message: `确定删除「${character.displayName}」？删除后无法恢复。`,
      cancelText: '取消',
      confirmText: '删除',
    })
    if (!confirmed) return false
    errorMsg.value = ''
    try {
      await rest.deleteCharacter(character.id)
    } catch (error) {
      return fail(messageOf(error))
    }
    await reloadAfterChange()
    return true
  }

  return { items, loading, saving, errorMsg, reload, saveCharacter, removeCharacter }
}

const bondModeOf = ({ cultivationType }: CharacterSaveForm) =>
  cultivationType === 'cultivate' ? cultivationType : null

function checkAvatar(file: File): File {
  try {
    return prepareAvatarFile(file)
  } catch (error) {
    throw new Error(imagePickErrorText(error, '头像上传失败，请换一张图片'), { cause: error })
  }
}
