import { computed, onBeforeUnmount, ref, shallowRef, type Ref } from 'vue'
import type { StructuredProfile } from '@/characters/data/character'
import { isPresetPersonalityText } from '@/characters/data/personality-presets'
import type { ProfileReadoutSection } from '@/characters/data/profile-readout'
import { isBondModeUpdateRequired } from '@/characters/life/data/bond-mode'
import { isSensitiveSaveError } from '@/core/guard/save-guards'
import { newClientId } from '@/platform/client-ids'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { useSensitiveSaveSheet } from '@/ui/sensitive-save/use-sensitive-save-sheet'
import { errorSentence } from '@/core/error-sentence'
import { bumpCharacterListRefresh } from '../data/character-list-refresh'
import { buildStructuredSubmission } from '../data/structured-submission'
import { useTuijianCharacterSubmit, type CharacterCreateResult } from '../use-tuijian-character-submit'
import { takeOutBlockedWords } from '../flow/cleaned-texts'
import { createFlowState } from '../flow/create-flow-state'
import {
  WRITER_BOND_STAGE,
  WRITER_DETAIL_STAGE,
  WRITER_PROFILE_STAGE,
  WRITER_VOICE_STAGE,
} from '../flow/create-stages'
import { missingInFlow } from '../flow/use-writer-creation'
import { useWriterPreflight } from '../flow/use-writer-preflight'
import { createPortraitDraft } from '../stages/portrait/portrait-draft'
import { createRelationshipBond } from '../stages/relationship/relationship-bond'
import { dropWishEdits, keepWishEdits, keptWishEdits } from './kept-edits'
import type { WishPageView } from './wish-page-view'

export const WISH_CREATE_TEMPLATE_KEY = 'ca_tuijian_wish'
const BUSY = '正在创建角色，请稍候'
const NO_TEMPLATE = '创建模板不可用'
const NO_CARD_TEMPLATE = '角色卡模板不可用'

const STAGES: Record<ProfileReadoutSection['key'], number> = {
  profile: WRITER_PROFILE_STAGE,
  detail: WRITER_DETAIL_STAGE,
  voice: WRITER_VOICE_STAGE,
  relationship: WRITER_BOND_STAGE,
}

/** Somebody who shall be looked over before they are made. */
export interface WishCandidate {
  displayName: string
  profile: StructuredProfile
  ttsVoiceId: string | null
  photoUrl: string
  /** The photo, unless given. */
  avatarUrl?: string
  avatarFile?: File | null
  draftId: string | null
  characterId?: string | null
  /** From elsewhere: there never was a draft. */
  isImported?: boolean
  /** Whose character it is a copy of; its pictures and voice stay. */
  sharedCard?: { code: string; templateKey: string }
}

const valuesOf = (options: readonly { value: string }[] = []) => options.map(({ value }) => value)
/** From a generated profile to a friend: reading it over, changing parts of it, and the friend request. */
export function useWishConfirm(view: Ref<WishPageView>, showCreated: (characterId: string) => void) {
  const rp = createFlowState({ writerMode: true, autoLoad: false, onCommitVoice: keepCommittedVoice })
  const portrait = createPortraitDraft()
  const bond = createRelationshipBond(rp, { previewOnly: true })
  const sheet = useSensitiveSaveSheet()
  const { create, saveReferencePhoto } = useTuijianCharacterSubmit()
  const { confirmDanger } = useDialog()
  const preflight = useWriterPreflight(rp, submission)

  const creating = ref(false)
  const editStage = ref(WRITER_PROFILE_STAGE)
  const scrollTop = ref(0)
  const characterId = ref<string | null>(null)
  const isImported = ref(false)
  const sharedCard = shallowRef<WishCandidate['sharedCard']>()
  /** Of the request that copies the shared card; another text is another request. */
  let cardEventId = ''
  let draftId: string | null = null
  let created: CharacterCreateResult | null = null
  let snapshot: ReturnType<typeof takeSnapshot> | null = null
  /** Somebody has rewritten a part of the profile. */
  let isEdited = false
  let isGone = false
  onBeforeUnmount(() => (isGone = true))

  function submission() {
    return (
      rp.template && {
        displayName: rp.displayName.trim(),
        structuredProfile: buildStructuredSubmission(rp.template, rp.profile),
      }
    )
  }

  /** Whatever a part of the profile can change. */
  function takeSnapshot() {
    const { displayName, profile, personalityDrafts, ttsVoiceId } = rp
    const { avatarPreviewUrl, avatarFile, photoPreviewUrl, photoFile } = portrait
    return {
      flow: { displayName, profile, personalityDrafts, ttsVoiceId },
      avatar: [avatarPreviewUrl, avatarFile] as const,
      photo: [photoPreviewUrl, photoFile] as const,
      isBondOn: bond.enabled,
    }
  }

  function keepCommittedVoice(voiceId: string | null): void {
    if (snapshot) snapshot.flow.ttsVoiceId = voiceId
  }

  /** False when `isWanted` says so by the time that the form is there. */
  async function open(candidate: WishCandidate, isWanted: () => boolean): Promise<boolean> {
    const card = candidate.sharedCard
    await rp.loadTemplate(card?.templateKey ?? WISH_CREATE_TEMPLATE_KEY)
    if (isGone || !isWanted()) return false
    const isThere = card ? rp.template?.key === card.templateKey : rp.template !== null
    if (rp.errorMsg || !isThere) throw new Error(rp.errorMsg || (card ? NO_CARD_TEMPLATE : NO_TEMPLATE))
    bond.reset()
    rp.begin(candidate)
    await bond.initialize()
    if (isGone || !isWanted()) return false
    portrait.setPreviewUrl('photo', candidate.photoUrl)
    portrait.setPreviewUrl('avatar', candidate.avatarUrl ?? candidate.photoUrl)
    if (candidate.avatarFile) portrait.pickAvatar(candidate.avatarFile)
    isImported.value = candidate.isImported === true
    sharedCard.value = card
    cardEventId = ''
    draftId = candidate.draftId
    characterId.value = candidate.characterId ?? null
    created = null
    isEdited = false
    restoreEdits()
    scrollTop.value = 0
    view.value = 'confirm'
    return true
  }

  function restoreEdits(): void {
    const kept = draftId && keptWishEdits(draftId)
    if (!kept) return
    const { displayName, profile, ttsVoiceId, isBondOn } = kept
    Object.assign(rp, { displayName, profile, ttsVoiceId })
    bond.restoreEditable(isBondOn)
    isEdited = true
  }

  function editSection(stage: number): void {
    if (creating.value) return showCwGlobalToast(BUSY)
    snapshot = takeSnapshot()
    editStage.value = stage
    view.value = 'edit'
  }

  function cancelSectionEdit(): void {
    if (snapshot) {
      const { flow, avatar, photo, isBondOn } = snapshot
      Object.assign(rp, flow)
      portrait.restorePreview('avatar', ...avatar)
      portrait.restorePreview('photo', ...photo)
      bond.restoreEditable(isBondOn)
    }
    endSectionEdit()
  }

  function saveSectionEdit(): void {
    const textOf = ({ displayName, profile }: { displayName: string; profile: StructuredProfile }) =>
      JSON.stringify([displayName, profile])
    const isSame = snapshot && snapshot.isBondOn === bond.enabled && textOf(snapshot.flow) === textOf(rp)
    if (!isSame) cardEventId = ''
    if (!isSame || snapshot?.flow.ttsVoiceId !== rp.ttsVoiceId) isEdited = true
    if (draftId && isEdited) {
      const { displayName, profile, ttsVoiceId } = rp
      keepWishEdits(draftId, { displayName, profile, ttsVoiceId, isBondOn: bond.enabled })
    }
    endSectionEdit()
  }

  function endSectionEdit(): void {
    snapshot = null
    returnFromResult()
  }

  function returnFromResult(): void {
    if (creating.value) return showCwGlobalToast(BUSY)
    if (created?.characterId) return showCreated(created.characterId)
    view.value = 'confirm'
  }

  /** False when something has to be settled first; the user is led there. */
  async function passesPreflight(): Promise<boolean> {
    const answer = await preflight.runStagePreflight(WRITER_BOND_STAGE)
    if (answer.ok) return true
    creating.value = false
    if (!answer.cancelled) editSection(answer.stageIndex ?? WRITER_PROFILE_STAGE)
    return false
  }

  async function confirmProfile(): Promise<void> {
    if (creating.value) return
    const problem = rp.template ? missingInFlow(rp)?.message : NO_TEMPLATE
    if (problem) return showCwGlobalToast(problem)
    if (!draftId && !isImported.value) return showCwGlobalToast('草稿信息缺失，请重新生成')
    if (await passesPreflight()) view.value = 'result'
  }

  async function send(): Promise<CharacterCreateResult> {
    const written = submission()
    const card = sharedCard.value
    if (!written) throw new Error(NO_TEMPLATE)
    if (card && rp.template?.key !== card.templateKey) throw new Error(NO_CARD_TEMPLATE)
    if (card) cardEventId ||= newClientId()
    const { personalityField: field } = rp
    const personality = String(written.structuredProfile.personality ?? '')
    const result = await create({
      ...written,
      editorTemplateKey: card?.templateKey ?? WISH_CREATE_TEMPLATE_KEY,
      ...(card && { shareCode: card.code, clientEventId: cardEventId }),
      cultivationType: bond.enabled ? 'cultivate' : null,
      draftId,
      ttsVoiceId: rp.ttsVoiceId,
      avatarFile: portrait.avatarFile,
      photoFile: portrait.photoFile,
      matchedAvatar: !card && !portrait.avatarFile && portrait.avatarPreviewUrl !== '',
      personalityDrafts: rp.personalityDrafts,
      occupationPresets: valuesOf(rp.occupationField?.options),
      hobbyPresets: valuesOf(rp.hobbiesField?.options),
      personalityIsPreset: field !== undefined && isPresetPersonalityText(field, personality),
    })
    if (result.pendingPersonalityDrafts) showCwGlobalToast('角色已创建，但自定义备选未能保存到账号')
    bumpCharacterListRefresh()
    if (draftId) dropWishEdits(draftId)
    return result
  }

  /** The chat to open. Once there is a character, trying again only finishes what is left. */
  async function finish(): Promise<string> {
    created ??= await send()
    if (!created.characterId) {
      showCwGlobalToast('角色已创建，但缺少角色信息，请返回列表查看')
      return ''
    }
    if (!created.referencePhotoSaved) {
      created.referencePhotoSaved = await saveReferencePhoto(created)
      if (!created.referencePhotoSaved) showCwGlobalToast('角色已创建，照片没有保存，可到编辑资料重试')
    }
    if (isGone || view.value !== 'result') return ''
    if (!created.conversationLocalId) showCwGlobalToast('角色已创建，但暂时无法打开聊天，请返回列表查看')
    return created.conversationLocalId
  }

  async function acceptFriendRequest(): Promise<string> {
    if (creating.value) return ''
    creating.value = true
    try {
      return created || (await passesPreflight()) ? await finish() : ''
    } catch (error) {
      if (isSensitiveSaveError(error)) sheet.onSaveBlocked()
      else if (!isBondModeUpdateRequired(error)) showCwGlobalToast(errorSentence(error, '创建失败，请重试'))
      return ''
    } finally {
      creating.value = false
    }
  }

  function clearBlockedWords(): void {
    sheet.clearLiterals(() => takeOutBlockedWords(rp))
    if (!sheet.open.value) void acceptFriendRequest()
  }

  return {
    rp,
    portrait,
    bond,
    sheet,
    preflight,
    creating,
    editStage,
    scrollTop,
    characterId,
    isImported,
    isMediaLocked: computed(() => sharedCard.value !== undefined),
    open,
    openSectionEdit: (section: ProfileReadoutSection['key']) => editSection(STAGES[section]),
    cancelSectionEdit,
    saveSectionEdit,
    returnFromResult,
    confirmProfile,
    acceptFriendRequest,
    clearBlockedWords,
    /** False when the user would rather keep what they have rewritten. */
    async mayLeave(): Promise<boolean> {
      if (!isEdited || created) return true
      const isSure = await confirmDanger({
        title: '退出创建？',
        message: '已填写的内容不会保存。',
        confirmText: '退出',
        cancelText: '继续创建',
      })
      if (isSure && draftId) dropWishEdits(draftId)
      return isSure
    },
    /** True, and told to the user, while leaving would lose the character. */
    isBusy(): boolean {
      if (creating.value) showCwGlobalToast(BUSY)
      return creating.value
    },
  }
}
