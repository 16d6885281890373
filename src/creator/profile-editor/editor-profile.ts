/*
 * Builds the complete profile to save by laying the edited template fields over the saved profile,
 * then brings the titles in its role summary into line where needed. Keys the template doesn't
 * cover aren't lost by an edit.
 */
import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplate } from '@/characters/data/editor-template'
import { resolveDetailedSettingCatalog } from '../data/detailed-setting-catalog'
import { needsPronounTitleRewrite, rewritePronounTitles } from '../data/role-summary-parts'
import { buildStructuredSubmission } from '../data/structured-submission'
import { mergeUnifiedArchiveProfile, PERSONALITY_NOTE_KEY } from '../data/unified-archive'
import { profileSplitDecision } from '../data/writer-fields'

interface EditedProfile {
  template: EditorTemplate
  /** As last saved. What no field shows stays as it was. */
  saved: StructuredProfile
  edited: StructuredProfile
  isUnified: boolean
}

/** The whole profile as every save sends it. */
export function buildEditorProfile({ template, saved, edited, isUnified }: EditedProfile): StructuredProfile {
  const { fields } = template
  const templateProfile = buildStructuredSubmission(template, edited)
  // The personality note is taken out whichever way the profile was merged. In the plain merge,
  // saved a=1, b=2 with a template value b=3 gives a=1, b=3.
  const { [PERSONALITY_NOTE_KEY]: _note, ...profile } = isUnified
    ? mergeUnifiedArchiveProfile({
        original: saved,
        templateProfile,
        templateFields: fields,
        current: edited,
      })
    : { ...saved, ...templateProfile }

  const { role_summary: roleSummary } = profile
  const summaryField = fields.find(({ key }) => key === 'role_summary')
  const catalog = resolveDetailedSettingCatalog(summaryField?.ui.detailedSettingCatalog)
  // Judged on the merged profile, because the decision has to fit what is sent.
  const split = profileSplitDecision(profile)
  return typeof roleSummary === 'string' && needsPronounTitleRewrite({ split, roleSummary, catalog })
    ? { ...profile, role_summary: rewritePronounTitles(roleSummary, catalog) }
    : profile
}
