/*
 * Turns the flow's current state into what is shown of a character: the readout card and the list
 * of tags. Both are built anew on each call and change nothing in the flow.
 */
import { buildEditorReadoutCard } from '@/characters/data/profile-readout-card'
import { collectProfileTags } from '../data/profile-display'
import type { PortraitDraft } from '../stages/portrait/portrait-draft'
import type { CreateFlowState } from './create-flow-state'

/** The card of whoever is being written, with the pictures that were just chosen. */
export const flowReadoutCard = (rp: CreateFlowState, portrait: PortraitDraft, bondModeEnabled: boolean) =>
  buildEditorReadoutCard<string>(rp, {
    portrait: portrait.photoPreviewUrl,
    avatar: portrait.avatarPreviewUrl,
    hasPhoto: portrait.photoPreviewUrl !== '',
    bondModeEnabled,
  })

/**
 * The tags read a copy of the profile, in which a stored zodiac wins over the one the flow derives
 * from the birthday.
 */
export function flowTags(rp: CreateFlowState) {
  const profile = { ...rp.profile, zodiac: rp.text('zodiac') || rp.zodiac }
  return collectProfileTags(profile, rp.template?.fields ?? [], 'full')
}
