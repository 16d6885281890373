/*
 * Holds the editing side of the preview: it changes the shared draft, checks it and turns it into
 * what is needed to create the character. Edits, the preflight, the voice selection and the
 * stripping of sensitive words write to the same draft object. Confirming checks name, limits and
 * template first, then runs the preflight, and reads the draft again afterwards because that may
 * have changed it. Problems go into the shared `message`, and null is returned in place of a
 * submission.
 */
import { computed, onBeforeUnmount, type Ref } from 'vue'
import type { EditorTemplate } from '@/characters/data/editor-template'
import { ROLE_SUMMARY_NPC_DEFAULT, clampDisplayName } from '@/characters/data/profile-limits'
import { validateProfileAgainstTemplate, validateProfileLimits } from '@/characters/data/validate-profile'
import { useRoleSettingPreflight } from '@/characters/editor/use-role-setting-preflight'
import { applyBondModeRelationship } from '@/characters/life/data/bond-mode'
import { useIdentityName } from '@/characters/manager/use-identity-name'
import { sanitizeCharacterProfileText } from '@/core/guard/sanitizers'
import { trimmedText } from '@/platform/read-values'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { watchVoiceSelectionCommit } from '@/ui/chat/voice-selection'
import { dismissKeyboardIn } from '@/ui/input/use-keyboard-dismiss-on-tap'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { formatProfileFieldValue } from '../data/profile-display'
import type { AiCreateDraft } from './ai-create-draft'

export type NewSomebody = Pick<AiCreateDraft, 'ttsVoiceId' | 'cultivationType'> & {
  displayName: string
  structuredProfile: AiCreateDraft['draftStructuredProfile']
  editorTemplateKey: string
}

const NOT_AS_CHIPS = ['role_summary', 'common_language']
/**
 * Handed to both validators so that they measure a profile by the same limits.
 */
const LIMITS = { roleSummaryMaxLength: ROLE_SUMMARY_NPC_DEFAULT, profileCharacterType: 'npc' } as const

/** Somebody who was written, and what may still be changed about them. */
export function useAiPreview(
  draft: AiCreateDraft,
  template: () => EditorTemplate | undefined,
  message: Ref<string>,
) {
  const loadIdentityName = useIdentityName()
  // Replaces the profile by a copy instead of changing it in place, so an object handed out
  // earlier by `submission` keeps its values.
  const setField = (key: string, value: string) =>
    (draft.draftStructuredProfile = { ...draft.draftStructuredProfile, [key]: value })
  // Reads the draft at the time of the call, so a result kept across an await may be out of date.
  const submission = () => ({
    displayName: draft.draftDisplayName.trim(),
    structuredProfile: draft.draftStructuredProfile,
  })
  // Gives the first problem found: the name, then the general limits, then the template's demands.
  // The later checks don't run once an earlier one has failed.
  const findProblem = () => {
    const profile = draft.draftStructuredProfile
    if (!draft.draftDisplayName.trim()) return { message: '角色名称不能为空', fieldKey: 'displayName' }
    return (
      validateProfileLimits(profile, LIMITS) ?? validateProfileAgainstTemplate(template(), profile, LIMITS)
    )
  }

  const preflight = useRoleSettingPreflight({
    buildSubmission: submission,
    getFields: () => template()?.fields ?? [],
    // The name goes in untrimmed here, as it stands in the field, while `submission` trims it.
    getDraft: () => ({ displayName: draft.draftDisplayName, profile: draft.draftStructuredProfile }),
    // Texts changed by the preflight come back into the draft this way; the name is clamped again,
    // as it may have grown.
    applyDraft(name, profile) {
      draft.draftDisplayName = clampDisplayName(name)
      draft.draftStructuredProfile = profile
    },
    applyRoleSummary: (text) => setField('role_summary', text),
    loadIdentityName,
    // The preview is a single stage, so a problem is reported at index 0, the same one that
    // `confirm` runs.
    findMissing() {
      const problem = findProblem()
      return problem && { stageIndex: 0, fieldKey: problem.fieldKey }
    },
  })
  // Leaving the page cancels a preflight that is still under way.
  onBeforeUnmount(preflight.cancel)

  // One commit can carry a voice, a language or both. With `languageOnly` the voice in the draft
  // stays as it is, and a blank language leaves the old one in place.
  watchVoiceSelectionCommit(useRouteFrameKey(), (voiceId, commonLanguage, { languageOnly }) => {
    const language = trimmedText(commonLanguage)
    if (!languageOnly) draft.ttsVoiceId = voiceId
    if (language) setField('common_language', language)
    if (language && languageOnly) showCwGlobalToast('修改成功')
  })

  // Follows the template's order and drops fields whose formatted value is empty. Until the
  // template has loaded the list is empty.
  const chips = computed(() =>
    (template()?.fields ?? [])
      .filter(
        ({ key, inputType, ui }) =>
          !NOT_AS_CHIPS.includes(key) && inputType !== 'textarea' && ui.editor?.control !== 'preset_generate',
      )
      .map((field) => formatProfileFieldValue(draft.draftStructuredProfile[field.key], field))
      .filter(Boolean),
  )

  /** Null while something has to be settled first; the page says what. */
  async function confirm(): Promise<NewSomebody | null> {
    // With a name but no template the template's message is shown. With an empty name the problem
    // of the name comes first, whether or not the template is there.
    if (draft.draftDisplayName.trim() && !template()) message.value = '模板加载失败，请重试'
    else message.value = findProblem()?.message ?? ''
    // The message doubles as the result of the check: an empty one, which also clears an older
    // problem, means going on.
    if (message.value) return null
    dismissKeyboardIn()
    const answer = await preflight.runStagePreflight(0, null)
    // A cancelled preflight leaves the message empty, since the user stopped it.
    if (!answer.ok) {
      // Taking words out may have emptied what has to be there.
      if (!answer.cancelled) message.value = findProblem()?.message ?? ''
      return null
    }
    // Taken after the preflight and not before, or words it had replaced would be sent in their
    // old form.
    const { displayName, structuredProfile } = submission()
    // The relationship is fitted to the bond mode once more, because it may have been edited since
    // the draft was generated.
    return {
      displayName,
      structuredProfile: applyBondModeRelationship(structuredProfile, draft.cultivationType),
      editorTemplateKey: template()?.key ?? '',
      ttsVoiceId: draft.ttsVoiceId,
      cultivationType: draft.cultivationType,
    }
  }

  /** True when something is left that only the user can mend. */
  function stripSensitiveLiterals(): boolean {
    // Cleans name and profile together and writes both back, so the page shows what was taken out
    // even when something is still blocked.
    const cleaned = sanitizeCharacterProfileText(submission())
    draft.draftDisplayName = clampDisplayName(cleaned.displayName)
    draft.draftStructuredProfile = cleaned.structuredProfile
    return cleaned.stillBlocked
  }

  return { preflight, chips, setField, confirm, stripSensitiveLiterals }
}
