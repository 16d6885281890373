/*
 * Loads one persona and its editor template, holds the edited name, profile and picture, and
 * stores them together with the reference photos. Loading starts on mount and goes from the
 * persona to its template; saving stays shut until both are there. `save` checks the input, waits
 * for what is still being rolled or picked, and then lets `store` run the steps in order. Problems
 * travel as text: an empty one means success, any other ends up in `message`. A picture withdrawn
 * by the image review is taken out of the page while it is open.
 */
import { computed, onBeforeUnmount, onMounted, ref, shallowRef, watch } from 'vue'
import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplate } from '@/characters/data/editor-template'
import { prepareAvatarFile } from '@/characters/data/prepare-avatar-file'
import { clampDisplayName } from '@/characters/data/profile-limits'
import { readableErrorText } from '@/characters/data/readable-error-text'
import { referencePhotosSupported } from '@/characters/data/reference-photo-support'
import { useCharacterEditorTemplates } from '@/characters/data/use-character-editor-templates'
import { validateProfileAgainstTemplate } from '@/characters/data/validate-profile'
import { useCurrentIdentity } from '@/characters/manager/use-current-identity'
import { reviewRevertTarget } from '@/characters/photos/review-withdrawal'
import { useStoredReferencePhotos } from '@/characters/photos/use-stored-reference-photos'
import { sanitizeCharacterProfileText } from '@/core/guard/sanitizers'
import { isSensitiveSaveError } from '@/core/guard/save-guards'
import { onImageReviewReverted } from '@/core/notices/image-review-reverted'
import { refreshMe } from '@/core/root/session-lifecycle'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { useSensitiveSaveSheet } from '@/ui/sensitive-save/use-sensitive-save-sheet'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

const AVATAR_REFUSED = '头像上传失败，请换一张图片'

/** What the page needs of the parts that it shows. */
interface PageParts {
  scrollToField: (key: string) => void
  /** A name that is still being rolled belongs to what is saved. */
  whenNameRolled: () => Promise<unknown>
}

/** One persona of the user, written as a form and saved as a whole. */
export function useMyIdentity(characterId: string | undefined, { scrollToField, whenNameRolled }: PageParts) {
  const rest = useCharactersRest()
  const { identity, loading, errorMsg: loadError, loadCurrentIdentity } = useCurrentIdentity()
  const { loadTemplateByKey } = useCharacterEditorTemplates()
  const sheet = useSensitiveSaveSheet()

  const displayName = ref('')
  // Shallow, so an edit shows only when the whole profile is replaced, not when a key inside it is
  // set.
  const structuredProfile = shallowRef<StructuredProfile>({})
  // The profile as last loaded or stored, which validation gets beside the edited one.
  let savedProfile: StructuredProfile = {}
  const currentAvatarUrl = ref('')
  const previewUrl = ref('')
  let avatarFile: File | null = null
  const template = shallowRef<EditorTemplate | null>(null)
  const templateLoading = ref(false)
  const saving = ref(false)
  const message = ref('')
  const invalidFieldKey = ref('')
  const photos = useStoredReferencePhotos({
    characterId: () => identity.value?.id ?? '',
    locked: () => saving.value,
  })
  const isReady = computed(() => !!identity.value && !!template.value)

  // The one place that changes the picked file, so each preview address is revoked before the next
  // is made. Null drops the choice and leaves the stored picture showing.
  function pickAvatar(file: File | null): void {
    if (previewUrl.value) URL.revokeObjectURL(previewUrl.value)
    avatarFile = file
    previewUrl.value = file ? URL.createObjectURL(file) : ''
  }

  async function load(): Promise<void> {
    const persona = await loadCurrentIdentity(characterId)
    if (!persona) return
    displayName.value = clampDisplayName(persona.displayName)
    structuredProfile.value = { ...persona.structuredProfile }
    // A copy of its own, so that the edited profile and the one to compare with don't share an
    // object.
    savedProfile = { ...persona.structuredProfile }
    currentAvatarUrl.value = persona.avatarUrl
    // Not awaited: the template doesn't have to wait for the photos.
    if (referencePhotosSupported.value) void photos.load()
    await loadTemplate()
  }

  async function loadTemplate(): Promise<void> {
    const key = identity.value?.editorTemplateKey
    message.value = ''
    // A persona without a key gets no template on its first load, so `isReady` stays false and
    // `save` returns at once.
    if (!key) {
      message.value = '当前身份缺少编辑模板，请前往多身份管理修复'
      return
    }
    templateLoading.value = true
    try {
      template.value = await loadTemplateByKey(key)
    } catch (error) {
      message.value = readableErrorText(error, { fallback: '模板加载失败，请稍后重试' })
    } finally {
      templateLoading.value = false
    }
  }

  // An empty text marks the field and scrolls to it without a message, as for a blank name; an
  // empty key shows the message alone.
  function showProblem(text: string, fieldKey: string): void {
    message.value = text
    invalidFieldKey.value = fieldKey
    if (fieldKey) scrollToField(fieldKey)
  }

  async function save(): Promise<void> {
    if (saving.value || !isReady.value) return
    if (!displayName.value.trim()) return showProblem('', 'displayName')
    const problem = validateProfileAgainstTemplate(template.value, structuredProfile.value, {
      previousStructuredProfile: savedProfile,
      profileCharacterType: 'persona',
    })
    if (problem) return showProblem(problem.message, problem.fieldKey)
    message.value = invalidFieldKey.value = ''
    // The rolled name and the picked photos must have arrived before `store` reads them, or the
    // save would go out without them.
    await Promise.all([whenNameRolled(), photos.whenPicked()])
    // Asked again because `saving` is raised only after the wait: two quick calls can both pass
    // the first check, and the second one has to stop here.
    if (saving.value) return
    saving.value = true
    try {
      message.value = await store()
      if (!message.value) showCwGlobalToast('保存成功')
    } catch (error) {
      // Blocked words open the sheet, where they can be cleared; other errors become a message.
      if (isSensitiveSaveError(error)) sheet.onSaveBlocked()
      else message.value = readableErrorText(error, { fallback: '保存失败，请重试' })
    } finally {
      saving.value = false
    }
  }

  /** First the profile, then the photos. Returns what is wrong, or an empty text. */
  async function store(): Promise<string> {
    const unfinished = await photos.settle()
    // The chain stops at the first text that isn't empty. If the picture is refused,
    // `storeProfile` returns that text and `photos.save` isn't called; with '' from both steps,
    // the result of `photos.save` is what counts.
    return unfinished || (await storeProfile()) || photos.save()
  }

  async function storeProfile(): Promise<string> {
    const persona = identity.value
    if (!persona || !template.value) return ''
    let avatar: File | null = null
    try {
      // Prepared before the request, so a picture that is refused leaves the stored persona
      // untouched.
      avatar = avatarFile && prepareAvatarFile(avatarFile)
    } catch (error) {
      return imagePickErrorText(error, AVATAR_REFUSED)
    }
    // Held for the whole request: an edit made while it runs replaces `structuredProfile.value`
    // and isn't taken for saved afterwards.
    const profile = structuredProfile.value
    const update = {
      displayName: displayName.value.trim(),
      worldbookId: persona.worldbookId,
      editorTemplateKey: template.value.key,
      structuredProfile: profile,
    }
    const saved = await rest.updateWithOptionalAvatarFromEditor(persona.id, update, avatar)
    identity.value = saved
    savedProfile = { ...profile }
    // An answer without an address keeps the picture shown so far.
    currentAvatarUrl.value = saved.avatarUrl || currentAvatarUrl.value
    pickAvatar(null)
    // The persona is stored by now, so a failure to refresh the user's own record must not turn
    // the save into an error.
    await refreshMe().catch(() => null)
    return ''
  }

  async function takeBackWithdrawn(review: Record<string, unknown>): Promise<void> {
    const id = identity.value?.id ?? ''
    const target = reviewRevertTarget(review, id)
    // Photos and the avatar go separate ways; another target changes nothing.
    if (target === 'reference_photo') await photos.takeOutWithdrawn()
    if (target !== 'avatar') return
    // The local choice goes first, since the preview would otherwise go on standing for a picture
    // that was withdrawn. The stored address is then asked for anew and becomes empty if that
    // fails.
    pickAvatar(null)
    const stored = await rest.getCharacter(id).catch(() => null)
    currentAvatarUrl.value = stored?.avatarUrl ?? ''
  }

  function clearBlockedWords(): void {
    // The cleaned texts go back into the form without being saved, and the sheet is told what is
    // still blocked.
    sheet.clearLiterals(() => {
      const cleaned = sanitizeCharacterProfileText({
        displayName: displayName.value,
        structuredProfile: structuredProfile.value,
      })
      displayName.value = clampDisplayName(cleaned.displayName)
      structuredProfile.value = cleaned.structuredProfile
      return cleaned.stillBlocked
    })
  }

  // Support can become known after the persona has loaded. If it is known earlier, `load` fetches
  // the photos itself, which is why nothing happens here without an identity.
  watch(referencePhotosSupported, (supported) => {
    if (supported && identity.value) void photos.load()
  })
  onImageReviewReverted(takeBackWithdrawn)
  onMounted(load)
  onBeforeUnmount(() => pickAvatar(null))

  return {
    identity,
    loading,
    loadError,
    load,
    displayName,
    structuredProfile,
    currentAvatarUrl,
    previewUrl,
    pickAvatar,
    template,
    templateLoading,
    loadTemplate,
    saving,
    message,
    invalidFieldKey,
    isReady,
    photos,
    sheet,
    save,
    clearBlockedWords,
  }
}
