/*
 * Runs the form that creates a character, from restoring a kept draft to opening the chat. Edits
 * to the refs flow through one watcher into manualDraft, which gives them back when the page is
 * opened again. finish waits for pending input, validates, runs the preflight and then calls
 * create, which makes the character once and passes it to enterChat. isCleared marks a draft that
 * was handed over or given up, and from then on nothing is saved any more.
 */
import { computed, nextTick, onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import type { StructuredProfile } from '@/characters/data/character'
import { editorSaveErrorText } from '@/characters/data/editor-save-error-text'
import type { EditorTemplate } from '@/characters/data/editor-template'
import { clampDisplayName } from '@/characters/data/profile-limits'
import { referencePhotosSupported } from '@/characters/data/reference-photo-support'
import { useCharacterEditorTemplates } from '@/characters/data/use-character-editor-templates'
import { hasProfileValue, validateProfileAgainstTemplate } from '@/characters/data/validate-profile'
import { useRoleSettingPreflight } from '@/characters/editor/use-role-setting-preflight'
import { isBondModeUpdateRequired } from '@/characters/life/data/bond-mode'
import { useIdentityName } from '@/characters/manager/use-identity-name'
import {
  REFERENCE_PHOTO_NOT_SAVED_NOTICE,
  saveReferencePhotosAfterCreate,
} from '@/characters/photos/save-after-create'
import { useReferencePhotoDraft } from '@/characters/photos/use-reference-photo-draft'
import { errorSentence } from '@/core/error-sentence'
import { sanitizeCharacterProfileText } from '@/core/guard/sanitizers'
import { isSensitiveSaveError } from '@/core/guard/save-guards'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { getSessionUserId } from '@/core/session/access'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { watchVoiceSelectionCommit } from '@/ui/chat/voice-selection'
import { useDialog } from '@/ui/dialog/use-dialog'
import { useSensitiveSaveSheet } from '@/ui/sensitive-save/use-sensitive-save-sheet'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { uploadAvatar } from '../avatar-upload'
import { bumpCharacterListRefresh } from '../data/character-list-refresh'
import { createTuijianCharacter, type CreatedCharacter } from '../data/create-character'
import { useTuijianFriendAction } from '../marketplace/use-tuijian-friend-action'
import { manualDraft, manualDraftPhotos } from './manual-draft'

const TEMPLATE_KEY = 'ca_tuijian'
export const ROLE_SUMMARY_MAX = 10_000
const NAME = 'displayName'

const saveErrorText = (error: unknown): string =>
  editorSaveErrorText(errorSentence(error), { roleSummaryMaxLength: ROLE_SUMMARY_MAX })

interface PageParts {
  scrollToField: (key: string) => void
  whenNameRolled: () => Promise<unknown>
  closeKeyboard: () => void
}

/** A character made by filling in a form. What was typed outlives the page. */
export function useManualCreate({ scrollToField, whenNameRolled, closeKeyboard }: PageParts) {
  const { replaceCharacterReferencePhotos } = useCharactersRest()
  const { loadTemplateByKey } = useCharacterEditorTemplates()
  const loadIdentityName = useIdentityName()
  const { openWechatConversationAfterLeaving } = useTuijianFriendAction()
  const { alert, confirmDanger } = useDialog()
  const sheet = useSensitiveSaveSheet()

  // Must run before the draft is read and the photo draft is set up, since it may swap the user
  // and refill manualDraftPhotos.
  manualDraft.bind(getSessionUserId() ?? '')
  const kept = manualDraft.current
  const displayName = ref(clampDisplayName(kept?.displayName ?? ''))
  // The ref is shallow, so changes have to replace the whole object, as the writers below do.
  // Setting a key in place would wake neither the saving watcher nor the one that clears errors.
  const structuredProfile = shallowRef<StructuredProfile>(kept?.structuredProfile ?? {})
  const cultivationType = ref(kept?.cultivationType ?? null)
  const ttsVoiceId = ref(kept?.ttsVoiceId ?? null)
  const previewUrl = ref('')
  const template = shallowRef<EditorTemplate | null>(null)
  const templateLoading = ref(true)
  const isCreating = ref(false)
  const message = ref('')
  const invalidFieldKey = ref('')
  const isNameInvalid = ref(false)
  // Set once the server has made the character and kept for this page's lifetime, so a second
  // attempt after a failed chat opening doesn't make another one.
  let created: CreatedCharacter | null = null
  let isCleared = false

  const photos = useReferencePhotoDraft({
    items: manualDraftPhotos,
    generation: manualDraft.generation,
    locked: () => isCreating.value,
  })

  function pickAvatar(file: File | null): void {
    // An object URL holds its file in memory until it is revoked, so the old one goes before a new
    // one is made.
    if (previewUrl.value) URL.revokeObjectURL(previewUrl.value)
    manualDraft.avatar = file
    previewUrl.value = file ? URL.createObjectURL(file) : ''
  }
  // The file may have outlived an earlier page, but that page revoked its preview URL, so a new
  // one is made here.
  pickAvatar(manualDraft.avatar)
  onBeforeUnmount(() => previewUrl.value && URL.revokeObjectURL(previewUrl.value))

  async function loadTemplate(): Promise<void> {
    message.value = ''
    templateLoading.value = true
    try {
      template.value = await loadTemplateByKey(TEMPLATE_KEY)
    } catch (error) {
      message.value = errorSentence(error)
    } finally {
      templateLoading.value = false
    }
  }
  void loadTemplate()
  if (referencePhotosSupported.value) void photos.load()

  watch(
    [displayName, structuredProfile, cultivationType, ttsVoiceId, manualDraftPhotos],
    () => {
      // manualDraft.clear empties the photo list, which sets off this watcher. Without the flag
      // the refs, which still hold the old input, would be written straight back.
      if (isCleared) return
      manualDraft.save({
        displayName: displayName.value,
        structuredProfile: structuredProfile.value,
        cultivationType: cultivationType.value,
        ttsVoiceId: ttsVoiceId.value,
        referencePhotos: manualDraftPhotos.value,
      })
    },
    { deep: true },
  )
  watch(displayName, () => {
    isNameInvalid.value = false
    message.value = ''
  })
  watch(structuredProfile, () => {
    invalidFieldKey.value = message.value = ''
  })

  watchVoiceSelectionCommit(useRouteFrameKey(), (voiceId, language, { languageOnly }) => {
    const wanted = language?.trim()
    // A blank language leaves common_language alone. With languageOnly the chosen voice stays too,
    // and the toast appears only when there was a language to set.
    if (wanted) structuredProfile.value = { ...structuredProfile.value, common_language: wanted }
    if (!languageOnly) ttsVoiceId.value = voiceId
    else if (wanted) showCwGlobalToast('修改成功')
  })

  // The name is checked before the template's fields, so with both wrong the user hears of the
  // name first. A name of spaces counts as empty.
  const findProblem = () =>
    displayName.value.trim()
      ? validateProfileAgainstTemplate(template.value, structuredProfile.value, {
          roleSummaryMaxLength: ROLE_SUMMARY_MAX,
        })
      : { message: '角色姓名不能为空', fieldKey: NAME }

  /** Leads the user to what is left to fill in; false when nothing is. */
  function showProblem(): boolean {
    const problem = findProblem()
    if (!problem) return false
    message.value = problem.message
    isNameInvalid.value = problem.fieldKey === NAME
    invalidFieldKey.value = problem.fieldKey
    scrollToField(problem.fieldKey)
    return true
  }

  const submission = () => ({
    displayName: displayName.value.trim(),
    structuredProfile: structuredProfile.value,
  })
  const preflight = useRoleSettingPreflight({
    buildSubmission: submission,
    getFields: () => template.value?.fields ?? [],
    getDraft: () => ({ displayName: displayName.value, profile: structuredProfile.value }),
    applyDraft: (name, profile) => {
      displayName.value = clampDisplayName(name)
      structuredProfile.value = profile
    },
    applyRoleSummary: (text) => {
      structuredProfile.value = { ...structuredProfile.value, role_summary: text }
    },
    loadIdentityName,
    // The form is a single stage, so the index is 0 here and in runStagePreflight.
    findMissing: () => {
      const problem = findProblem()
      return problem && { stageIndex: 0, fieldKey: problem.fieldKey }
    },
  })
  onBeforeUnmount(preflight.cancel)

  const isAsking = (): boolean => preflight.pronounOpen.value || preflight.pronounResolving.value
  const canFinish = computed(() => template.value !== null && !photos.uploading.value)

  async function finish(): Promise<void> {
    if (!canFinish.value || isCreating.value || isAsking()) return
    // A name still being rolled or a photo still being picked has to settle first, or the
    // validation below would judge an older form.
    await Promise.all([whenNameRolled(), photos.whenPicked()])
    // State may have moved on during the wait, for example through a second tap. Uploads aren't
    // checked again here, because create waits for them with whenIdle.
    if (!template.value || isCreating.value || isAsking()) return
    closeKeyboard()
    if (showProblem()) return
    const answer = await preflight.runStagePreflight(0, null)
    if (answer.ok) await create()
    else if (!answer.cancelled && !showProblem()) scrollToField(answer.fieldKey)
  }

  /** Once the character is there, trying again only finishes what is left. */
  async function create(): Promise<void> {
    if (isCreating.value) return
    // Set before the first await, so a second call returns above. The photo draft also reads this
    // flag as its lock.
    isCreating.value = true
    message.value = ''
    try {
      await photos.whenIdle()
      // If the avatar upload or the creation throws, created stays null and the next attempt does
      // both again. Once it is set, a retry goes straight on to enterChat.
      if (!created) {
        created = await createTuijianCharacter({
          ...submission(),
          avatarObjectKey: await uploadAvatar(manualDraft.avatar),
          editorTemplateKey: TEMPLATE_KEY,
          ttsVoiceId: ttsVoiceId.value,
          cultivationType: cultivationType.value,
        })
        bumpCharacterListRefresh()
      }
    } catch (error) {
      isCreating.value = false
      // Blocked words open the sheet instead of a message. A required bond mode update sets no
      // message here either.
      if (isSensitiveSaveError(error)) sheet.onSaveBlocked()
      else if (!isBondModeUpdateRequired(error)) message.value = saveErrorText(error)
      return
    }
    // Outside the try, because the character exists by now and what fails from here on is no
    // failed creation. isCreating stays true until the chat step is through.
    await enterChat(created)
    isCreating.value = false
  }

  async function enterChat({ characterId, conversationLocalId }: CreatedCharacter): Promise<void> {
    // The keys are read before the draft is cleared, since clearing empties manualDraftPhotos.
    const keys = referencePhotosSupported.value
      ? manualDraftPhotos.value.map(({ objectKey }) => objectKey)
      : []
    const hasPhotos = await saveReferencePhotosAfterCreate(replaceCharacterReferencePhotos, characterId, keys)
    // Has to precede clear, so that the saving watcher already sees the flag when it runs.
    isCleared = true
    manualDraft.clear()
    // Lets the watchers set off by clearing run before an alert or the navigation.
    await nextTick()
    if (!hasPhotos) await alert(REFERENCE_PHOTO_NOT_SAVED_NOTICE)
    // An empty conversation id throws here. The character is made all the same, so the message
    // says that only the chat failed to open.
    try {
      openWechatConversationAfterLeaving(conversationLocalId)
    } catch (error) {
      message.value = `角色已创建，但打开聊天会话失败：${errorSentence(error)}`
    }
  }

  const holdsInput = (): boolean =>
    displayName.value.trim() !== '' ||
    Object.values(structuredProfile.value).some(hasProfileValue) ||
    ttsVoiceId.value !== null ||
    cultivationType.value !== null ||
    manualDraft.avatar !== null ||
    manualDraftPhotos.value.length > 0

  /** False keeps the user here. */
  async function mayLeave(): Promise<boolean> {
    // An empty form leaves without a question. Either way, leaving clears the draft, while a
    // refusal changes nothing.
    const isSure =
      !holdsInput() ||
      (await confirmDanger({
        title: '退出创建？',
        message: '已填写的内容不会保存。',
        cancelText: '继续创建',
        confirmText: '退出',
      }))
    if (isSure) {
      isCleared = true
      manualDraft.clear()
    }
    return isSure
  }

  function clearBlockedWords(): void {
    // Name and profile are cleaned together and written back to the refs, which also saves the
    // draft again. The sheet gets back what is still blocked.
    sheet.clearLiterals(() => {
      const cleaned = sanitizeCharacterProfileText(submission())
      displayName.value = clampDisplayName(cleaned.displayName)
      structuredProfile.value = cleaned.structuredProfile
      return cleaned.stillBlocked
    })
  }

  return {
    displayName,
    structuredProfile,
    cultivationType,
    ttsVoiceId,
    previewUrl,
    pickAvatar,
    template,
    templateLoading,
    loadTemplate,
    isCreating,
    message,
    invalidFieldKey,
    isNameInvalid,
    photos,
    preflight,
    sheet,
    canFinish,
    finish,
    /** Nothing is there to lose: no input yet, or the character is made or given up. */
    isDone: () => isCleared || !holdsInput(),
    mayLeave,
    clearBlockedWords,
  }
}
