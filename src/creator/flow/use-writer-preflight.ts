import { onBeforeUnmount } from 'vue'
import { clampDisplayName } from '@/characters/data/profile-limits'
import { useRoleSettingPreflight, type PreflightHost } from '@/characters/editor/use-role-setting-preflight'
import { useCurrentIdentity } from '@/characters/manager/use-current-identity'
import { meUser } from '@/platform/me-record'
import { DETAILED_BLOCKS_KEY } from '../data/detailed-blocks'
import { resolveDetailedSettingCatalog } from '../data/detailed-setting-catalog'
import { applyRoleSummaryEdit } from '../data/role-summary-parts'
import type { CreateFlowState } from './create-flow-state'
import { missingInFlow } from './use-writer-creation'

/** Settles who "我" is and which words can't stay, before a stage is left. */
export function useWriterPreflight(
  rp: CreateFlowState,
  buildSubmission: PreflightHost['buildSubmission'],
): ReturnType<typeof useRoleSettingPreflight> {
  const { identity, loadCurrentIdentity } = useCurrentIdentity()
  const preflight = useRoleSettingPreflight({
    buildSubmission,
    getFields: () => rp.template?.fields ?? [],
    getDraft: () => ({ displayName: rp.displayName, profile: rp.profile }),
    applyDraft(name, profile) {
      rp.displayName = clampDisplayName(name)
      // The cleaned text counts, so the blocks are made of it again.
      rp.profile = { ...profile, [DETAILED_BLOCKS_KEY]: [] }
    },
    applyRoleSummary(text) {
      const field = rp.template?.fields.find(({ key }) => key === 'role_summary')
      const catalog = resolveDetailedSettingCatalog(field?.ui.detailedSettingCatalog)
      rp.profile = applyRoleSummaryEdit(rp.profile, catalog, text)
    },
    async loadIdentityName() {
      const me = meUser.value
      if (me?.activeMaskDisplayName?.trim() || !me?.activeMaskCharacterId) {
        return me?.activeMaskDisplayName?.trim() ?? ''
      }
      await loadCurrentIdentity()
      return identity.value?.displayName ?? ''
    },
    findMissing() {
      const missing = missingInFlow(rp)
      return missing && { stageIndex: missing.stageIndex, fieldKey: missing.fieldKey }
    },
  })
  onBeforeUnmount(preflight.cancel)
  return preflight
}
