/*
 * Describes a character for a portrait in a few labelled lines. `appearanceTextOf` collects the
 * values from the flow's state and finds the text on looks among the detailed blocks.
 * `buildPortraitAppearanceText` turns plain values into lines and needs no flow for it.
 */
import { formatNumberWithSuffix } from '@/characters/data/number-text'
import { textOf } from '@/platform/read-values'
import { appearanceBlockContent, DETAILED_BLOCKS_KEY } from '../../../data/detailed-blocks'
import { normalizeDetailedSettingCatalog } from '../../../data/detailed-setting-catalog'
import { detailedBlocksFromProfile } from '../../../data/role-summary-text'
import { profileSplitDecision } from '../../../data/writer-fields'
import type { CreateFlowState } from '../../../flow/create-flow-state'

const MAX_CHARACTERS = 2500

export interface PortraitAppearance {
  gender: string
  age: string
  height: unknown
  occupation: readonly string[]
  personality: string
  appearance: string
}

/** How the character is described to whoever draws the photo. */
export function buildPortraitAppearanceText(given: PortraitAppearance): string {
  const age = given.age.trim()
  const appearance = given.appearance.trim()
  const occupation = given.occupation.map((each) => each.trim()).filter(Boolean)
  // The unit is added to an age only if it's missing: `18` and `18岁` both end up as `年龄18岁`. The
  // look comes last and has no label.
  const lines: [label: string, value: string][] = [
    ['性别', given.gender.trim()],
    ['年龄', age && !age.endsWith('岁') ? `${age}岁` : age],
    ['身高', formatNumberWithSuffix(given.height, 'cm')],
    ['职业', occupation.join('、')],
    ['性格特点', given.personality.trim()],
    ['', appearance],
  ]
  // A line without a value disappears together with its label.
  const text = lines.flatMap(([label, value]) => (value ? [label + value] : [])).join('\n')
  // The spread counts code points, so an emoji made of a surrogate pair counts once. Beyond 2500
  // the other lines are given up and the look is returned alone, uncut.
  return [...text].length > MAX_CHARACTERS ? appearance : text
}

export function appearanceTextOf(rp: CreateFlowState, strictTemplateConfig: boolean): string {
  const summary = rp.template?.fields.find(({ key }) => key === 'role_summary')
  const catalog = normalizeDetailedSettingCatalog(summary?.ui.detailedSettingCatalog, !strictTemplateConfig)
  // Read straight from the profile, so this works without the blocks' editor, and nothing is
  // written back.
  const blocks = detailedBlocksFromProfile(
    rp.profile[DETAILED_BLOCKS_KEY],
    textOf(rp.profile.role_summary),
    catalog,
    profileSplitDecision(rp.profile),
  )
  return buildPortraitAppearanceText({
    gender: rp.text('gender'),
    age: rp.text('age'),
    height: rp.profile.height,
    occupation: rp.occupationValues,
    personality: rp.personalityLabel,
    appearance: appearanceBlockContent(blocks),
  })
}
