/*
 * Ties the onboarding form together: the draft, the avatar with its preview, rolling a name, and
 * creating the persona. The draft is saved at every change and picked up again on the next visit,
 * while template, limits and world come from `usePersonaBasis`. `create` builds the payload and
 * hands it to one long-lived maker. Errors end either in `failure` or, for blocked words, in the
 * sheet, from which `clearBlockedWords` cleans the draft.
 */
import { computed, onBeforeUnmount, reactive, ref, shallowRef, watch } from 'vue'
import { prepareAvatarFile } from '@/characters/data/prepare-avatar-file'
import { rollPersonaName } from '@/characters/data/roll-persona-name'
import { formDraftOf, saveDraft } from '@/core/drafts'
import { sanitizeCharacterProfileText } from '@/core/guard/sanitizers'
import { isSensitiveSaveError } from '@/core/guard/save-guards'
import { refreshMe } from '@/core/root/session-lifecycle'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { getSessionUserId } from '@/core/session/access'
import { trackJourneyEvent } from '@/platform/journey-events'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { useSensitiveSaveSheet } from '@/ui/sensitive-save/use-sensitive-save-sheet'
import { createFirstPersonaMaker } from './first-persona'
import { BASIS_MISSING_TEXT, onboardingCreateErrorText } from './onboarding-error-text'
import { emptyPersonaDraft, NICKNAME_MAX_LENGTH, personaPayload, type PersonaDraft } from './persona-draft'
import { usePersonaBasis } from './use-persona-basis'

const PLACE = 'first-persona'

/** What a new user tells about themselves, and how it becomes their first persona. */
export function useOnboarding(onDone: () => void) {
  const basis = usePersonaBasis()
  const sheet = useSensitiveSaveSheet()
  const kept = formDraftOf<PersonaDraft>(PLACE)
  // Kept values are laid over the empty draft, so a field missing from what was kept still has its
  // default.
  const draft = reactive<PersonaDraft>({ ...emptyPersonaDraft(), ...kept })
  watch(draft, () => saveDraft(PLACE, JSON.stringify(draft)))
  const avatar = shallowRef<File | null>(null)
  const previewUrl = ref('')
  const rolling = ref(false)
  const saving = ref(false)
  const failure = ref('')
  // Made once for the life of the form, because the maker remembers earlier attempts. A new one
  // for each tap would not know that a persona may already exist.
  const makeFirstPersona = createFirstPersonaMaker({
    rest: useCharactersRest(),
    userId: getSessionUserId,
    refreshMe,
    onCreated() {
      saveDraft(PLACE, '')
      trackJourneyEvent('onboarding.completed')
      onDone()
    },
  })

  // A missing world doesn't block the button, since `create` tries once more to load it.
  const canProceed = computed(
    () =>
      !saving.value &&
      !basis.isLoading.value &&
      basis.isReady.value &&
      draft.nickname.trim() !== '' &&
      avatar.value !== null,
  )

  watch(basis.defaultAge, (age) => {
    // The template arrives after the form is set up; its default age must not replace one the user
    // had kept.
    if (kept.age === undefined && age !== undefined && age !== null && age !== '') draft.age = String(age)
  })
  // Watches the limit as well as the text: a template that arrives later with a lower limit
  // shortens what is already there.
  watch([() => draft.roleSummary, basis.roleSummaryLimit], ([text, limit]) => {
    if (text.length > limit) draft.roleSummary = text.slice(0, limit)
  })

  function pickAvatar(file: File | null): void {
    // An object URL holds on to its file until it is revoked, so the old one goes before a new one
    // is made. Passing `null` on unmount releases the last.
    if (previewUrl.value) URL.revokeObjectURL(previewUrl.value)
    avatar.value = file
    previewUrl.value = file ? URL.createObjectURL(file) : ''
  }
  onBeforeUnmount(() => pickAvatar(null))

  async function rollName(): Promise<void> {
    if (rolling.value || saving.value) return
    rolling.value = true
    try {
      const name = await rollPersonaName(draft.gender, draft.nickname)
      // Without a name from the roll the present nickname stays.
      if (name) draft.nickname = name.slice(0, NICKNAME_MAX_LENGTH)
    } finally {
      rolling.value = false
    }
  }

  async function create(): Promise<void> {
    failure.value = ''
    const picture = avatar.value
    if (!canProceed.value || !picture) return
    // While this loads, `isLoading` makes `canProceed` false, so a second tap during the wait
    // stops at the check above.
    if (!basis.worldbookId.value) await basis.loadWorldbook()
    if (!basis.worldbookId.value) {
      failure.value = BASIS_MISSING_TEXT
      return
    }
    saving.value = true
    try {
      const payload = personaPayload(draft, basis.worldbookId.value, basis.roleSummaryLimit.value)
      await makeFirstPersona(payload, prepareAvatarFile(picture))
    } catch (error) {
      // Blocked words can be cleaned up in the sheet, so they don't appear as a plain failure
      // text.
      if (isSensitiveSaveError(error)) sheet.onSaveBlocked()
      else failure.value = failureText(error)
    } finally {
      saving.value = false
    }
  }

  function failureText(error: unknown): string {
    const message = error instanceof Error ? error.message : String(error)
    return imagePickErrorText(error, onboardingCreateErrorText(message, basis.roleSummaryLimit.value))
  }

  function clearBlockedWords(): void {
    // The sheet gets back what cleaning couldn't remove. Only nickname and role summary are
    // written to the draft.
    sheet.clearLiterals(() => {
      const { nickname, gender, age, roleSummary } = draft
      const cleaned = sanitizeCharacterProfileText({
        displayName: nickname,
        structuredProfile: { gender, age, role_summary: roleSummary },
      })
      draft.nickname = cleaned.displayName
      draft.roleSummary = cleaned.structuredProfile.role_summary ?? ''
      return cleaned.stillBlocked
    })
  }

  return {
    ...basis,
    draft,
    previewUrl,
    rolling,
    saving,
    failure,
    canProceed,
    sheet,
    pickAvatar,
    rollName,
    create,
    clearBlockedWords,
  }
}
