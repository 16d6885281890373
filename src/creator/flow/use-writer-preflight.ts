/*
 * Connects the role setting preflight to the creation form. The callbacks read `rp` when they are
 * called, so the preflight works on the present text, and what it changes is written back into the
 * same state.
 */
import { onBeforeUnmount } from 'vue'
import { useRoleSettingPreflight, type PreflightHost } from '@/characters/editor/use-role-setting-preflight'
import { useIdentityName } from '@/characters/manager/use-identity-name'
import { resolveDetailedSettingCatalog } from '../data/detailed-setting-catalog'
import { applyRoleSummaryEdit } from '../data/role-summary-parts'
import { applyCleanedTexts } from './cleaned-texts'
import type { CreateFlowState } from './create-flow-state'
import { missingInFlow } from './use-writer-creation'

/** Settles who "我" is and which words can't stay, before a stage is left. */
export function useWriterPreflight(
  rp: CreateFlowState,
  buildSubmission: PreflightHost['buildSubmission'],
): ReturnType<typeof useRoleSettingPreflight> {
  const loadIdentityName = useIdentityName()
  const preflight = useRoleSettingPreflight({
    buildSubmission,
    getFields: () => rp.template?.fields ?? [],
    getDraft: () => ({ displayName: rp.displayName, profile: rp.profile }),
    applyDraft: (name, profile) => applyCleanedTexts(rp, name, profile),
    applyRoleSummary(text) {
      const field = rp.template?.fields.find(({ key }) => key === 'role_summary')
      // The catalog is resolved again at each edit, as the template may not have been loaded when
      // this was set up.
      const catalog = resolveDetailedSettingCatalog(field?.ui.detailedSettingCatalog)
      rp.profile = applyRoleSummaryEdit(rp.profile, catalog, text)
    },
    loadIdentityName,
    findMissing() {
      const missing = missingInFlow(rp)
      // Passes on the place alone; the message of the missing field is left out.
      return missing && { stageIndex: missing.stageIndex, fieldKey: missing.fieldKey }
    },
  })
  // Registered during setup, because Vue ties the hook to the component being set up.
  onBeforeUnmount(preflight.cancel)
  return preflight
}
