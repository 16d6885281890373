/*
 * Lists the official actions: two lying poses, four selfies and four kisses, built by the sibling
 * modules.
 */
import type { ActionDefinition } from '../action-types'
import { makeOfficialKissAction } from './kiss-action'
import { officialLyingHug, officialLyingSide } from './lying-actions'
import { makeOfficialSelfieAction } from './selfie-action'

/**
 * The selfies cover both holders on both sides. The kisses differ in id and label alone, so a
 * changed id also changes which variant the solver finds, and the id must match its key in
 * ACTION_CHIP.
 */
export const OFFICIAL_ACTIONS: readonly ActionDefinition[] = [
  officialLyingSide,
  officialLyingHug,
  makeOfficialSelfieAction({ id: 'official-selfie', label: '对方在左边拍', holder: 'B', side: 'left' }),
  makeOfficialSelfieAction({
    id: 'official-selfie-b-right',
    label: '对方在右边拍',
    holder: 'B',
    side: 'right',
  }),
  makeOfficialSelfieAction({ id: 'official-selfie-a-left', label: '我在左边拍', holder: 'A', side: 'left' }),
  makeOfficialSelfieAction({
    id: 'official-selfie-a-right',
    label: '我在右边拍',
    holder: 'A',
    side: 'right',
  }),
  makeOfficialKissAction({ id: 'official-kiss', label: '亲吻' }),
  makeOfficialKissAction({ id: 'official-kiss-short', label: '垫脚吻' }),
  makeOfficialKissAction({ id: 'official-kiss-waist', label: '搂腰吻' }),
  makeOfficialKissAction({ id: 'official-kiss-embrace', label: '拥吻' }),
]
