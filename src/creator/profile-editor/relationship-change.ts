/*
 * Decides what a relationship edit calls for, and words the errors that can follow. An edit ends
 * as nothing to do, as a refusal with its reason, or as a change that carries the old and new
 * values.
 */
import { isPresetRelationship } from '@/characters/data/relationships'
import { errorSentence } from '@/core/error-sentence'
import { errorCodeOf } from '@/ui/chat/voice-error-texts'

/** What the character is asked for, or told, once the rest of its profile is saved. */
export interface RelationshipChange {
  /** The character has to agree to another relationship; bond mode alone is switched. */
  kind: 'invite' | 'bond'
  savedRelationship: string
  savedBond: boolean
  draftRelationship: string
  draftBond: boolean
}

export type RelationshipDecision = RelationshipChange | 'none' | 'empty' | 'custom-bond'

export function decideRelationshipChange(values: Omit<RelationshipChange, 'kind'>): RelationshipDecision {
  const { savedRelationship, savedBond, draftRelationship, draftBond } = values
  const isSame = savedRelationship === draftRelationship
  // Comes first, so an untouched pair passes even if it is blank or custom.
  if (isSame && savedBond === draftBond) return 'none'
  // Asked before the preset check, so a blank reads as empty even with bond mode on.
  if (!draftRelationship) return 'empty'
  if (draftBond && !isPresetRelationship(draftRelationship)) return 'custom-bond'
  // When relationship and bond mode both change, one invite carries both.
  return { ...values, kind: isSame ? 'bond' : 'invite' }
}

const TEXTS: Partial<Record<string, string>> = {
  wechat_not_friends: '先加好友',
  wechat_dm_blocked: '已拉黑',
  battery_insufficient: '电量不足',
  relationship_change_invite_pending: '还有一封关系邀请没选完',
  relationship_pending_identity: '还有一封关系询问没回复',
  relationship_change_invite_custom_bond: '羁绊模式不支持自定义关系',
  relationship_change_invite_not_ready: '关系邀请还没准备好，请稍后再试',
  relationship_change_invite_bond_only: '只改羁绊不用邀请',
  relationship_bond_switch_not_ready: '羁绊信还没准备好，请稍后再试',
  battery_check_failed: '电量暂时无法确认，请稍后再试',
  relationship_required: '请先填写关系',
}

export const relationshipErrorText = (error: unknown): string =>
  TEXTS[errorCodeOf(error)] ?? errorSentence(error, '没发出去，请稍后再试')
