/*
 * Puts together the wording for hands and props that the popover, the panel and the toasts share,
 * so that they name a hand or prop in the same way.
 */
import { HAND_PROP_LABELS } from '@/pose/engine/props/hand-prop-options'
import type { StageSnapshot } from '@/pose/stage/stage-snapshot'
import type { Composer, Hand } from '../composer'

const labels: Readonly<Record<string, string | undefined>> = HAND_PROP_LABELS

export const CANT_HOLD = '这个动作里这只手拿不了'

/**
 * A known id gives its label, an unknown one the id itself, and null or an empty id the general
 * word.
 */
export const propLabel = (id: string | null | undefined): string => (id && (labels[id] ?? id)) || '道具'

export const sideText = (side: Hand['side']): string => (side === 'left' ? '左' : '右')

export const handTitle = ({ names }: Composer, { owner, side }: Hand): string =>
  `${names[owner]} · ${sideText(side)}手`

/** What the action itself has put into this hand. */
export function builtInPropText(prop: string, { actionId, posePresetId }: StageSnapshot): string {
  // The action's id counts first; the preset's is used only when there is no action.
  const isSelfie = (actionId ?? posePresetId)?.startsWith('official-selfie')
  return `这只手拿着${prop === 'phone' && isSelfie ? '自拍手机' : propLabel(prop)}（姿势自带）`
}

export const fixedPropText = (prop: string): string => `动作自带：${propLabel(prop)}，不能更换`
