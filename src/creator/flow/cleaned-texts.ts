import type { StructuredProfile } from '@/characters/data/character'
import { clampDisplayName } from '@/characters/data/profile-limits'
import { sanitizeCharacterProfileText } from '@/core/guard/sanitizers'
import { withSummaryOfBlocks } from '../data/role-summary-text'
import type { CreateFlowState } from './create-flow-state'

/** Takes over texts from which words were removed. Every setting stays a setting of its own. */
export function applyCleanedTexts(
  rp: CreateFlowState,
  displayName: string,
  profile: StructuredProfile,
): void {
  const summary = rp.template?.fields.find(({ key }) => key === 'role_summary')
  rp.displayName = clampDisplayName(displayName)
  rp.profile = withSummaryOfBlocks(profile, summary?.ui.detailedSettingCatalog)
}

/** True when words are left that only their writer can mend. */
export function takeOutBlockedWords(rp: CreateFlowState): boolean {
  const { displayName, profile } = rp
  const cleaned = sanitizeCharacterProfileText({ displayName, structuredProfile: profile })
  applyCleanedTexts(rp, cleaned.displayName, cleaned.structuredProfile)
  return cleaned.stillBlocked
}
