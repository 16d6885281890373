import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { isPresetRelationship } from '@/characters/data/relationships'
import { loadNativeAppInfo } from '@/platform/native-app-info'
import { textOf } from '@/platform/read-values'

export type CultivationType = 'cultivate' | null

export const BOND_MODE_DEFAULT_RELATIONSHIP = '好友'
/** The place of the switch among a template's fields; it never reaches the server. */
export const BOND_MODE_FIELD_KEY = '__bond_mode'

const MIN_NATIVE_BUILD = { ios: 180002, android: 180002 }
const UPDATE_REQUIRED = 'bond_mode_requires_app_update'

export const bondModeTexts = {
  label: '羁绊模式',
  optionOff: '不开启',
  optionOn: '开启',
  dialogBody:
    '开启后，角色和你的相处方式会逐步变化，你们不仅可以成为知己、恋人甚至对手，还会体验无数种羁绊模式，收获独一无二的养成体验。\n\n*已保存的角色改关系和羁绊，要对方先同意；\n*羁绊模式不支持自定义关系',
  toastCustomBlocked: '羁绊模式不支持自定义关系',
  toastCustomChangedToFriend: '羁绊模式不支持自定义关系，已改为好友',
  toastCustomReplacementRequired: '羁绊模式不支持自定义关系，请先选择一个预设关系',
  toastLocked: '角色创建后，羁绊模式无法调整哦',
  toastRelationshipLocked: '角色创建后，关系无法调整哦',
  toastRequiresAppUpdate: '请前往应用商店或官网下载最新版本',
} as const

export const bondModeOptionLabel = (on: boolean): string =>
  on ? bondModeTexts.optionOn : bondModeTexts.optionOff

export const isBondModeEnabled = (cultivationType: unknown): boolean => cultivationType === 'cultivate'

export const cultivationTypeFor = (on: boolean): CultivationType => (on ? 'cultivate' : null)

/** What the relationship becomes when bond mode is turned on; `snapshot` is put back when it is turned off. */
export function coerceBondModeRelationship(relationship: unknown): {
  relationship: string
  toast: string
  snapshot: string
} {
  const snapshot = textOf(relationship)
  const given = snapshot.trim()
  if (isPresetRelationship(given)) return { relationship: given, toast: '', snapshot }
  const toast = given ? bondModeTexts.toastCustomChangedToFriend : ''
  return { relationship: BOND_MODE_DEFAULT_RELATIONSHIP, toast, snapshot }
}

export function relationshipAfterBondModeOff(snapshot: unknown, current: unknown): string {
  return typeof snapshot === 'string' ? snapshot : textOf(current)
}

export function applyBondModeRelationship(
  profile: StructuredProfile,
  cultivationType: unknown,
): StructuredProfile {
  if (!isBondModeEnabled(cultivationType)) return { ...profile }
  return { ...profile, relationship: coerceBondModeRelationship(profile.relationship).relationship }
}

const bondModeField = {
  key: BOND_MODE_FIELD_KEY,
  title: bondModeTexts.label,
  label: bondModeTexts.label,
  inputType: 'text',
  required: false,
  options: [],
  placeholder: null,
  helpText: null,
  ui: { wizard: { control: 'bond_mode' } },
} as const

const indexOfField = (fields: readonly { key: string }[], key: string) =>
  fields.findIndex((field) => field.key === key)

/** The switch stands right before the relationship, in a form as among the wizard's steps. */
export function insertBondModeField<Field extends { key: string }>(
  fields: readonly Field[],
): (Field | EditorTemplateField)[] {
  if (!Array.isArray(fields)) return []
  const at = indexOfField(fields, 'relationship')
  if (at < 0 || indexOfField(fields, BOND_MODE_FIELD_KEY) >= 0) return fields as Field[]
  return [...fields.slice(0, at), { ...bondModeField, options: [] }, ...fields.slice(at)]
}

/** An index into the template's own fields, as one into the list that also holds the switch. */
export function shiftIndexForBondModeField(
  index: number,
  fields: readonly { key: string }[],
  inserted: boolean,
): number {
  const at = indexOfField(fields, BOND_MODE_FIELD_KEY)
  return inserted && at >= 0 && index >= at ? index + 1 : index
}

export function stripBondModeField(profile: StructuredProfile): StructuredProfile {
  if (!(BOND_MODE_FIELD_KEY in profile)) return profile
  const { [BOND_MODE_FIELD_KEY]: _switch, ...rest } = profile
  return rest
}

export function showToastText(text: string): void {
  if (text.trim()) window.__cw_toast?.(text.trim())
}

/** A browser can always do it, a phone app from a certain build on. */
export async function isBondModeNativeSupported(): Promise<boolean> {
  try {
    const { platform, nativeAppBuildNumber } = await loadNativeAppInfo()
    if (platform !== 'ios' && platform !== 'android') return true
    return Number.parseInt(nativeAppBuildNumber.trim(), 10) >= MIN_NATIVE_BUILD[platform]
  } catch {
    return false // an app that can't say what it is counts as an old one
  }
}

class BondModeNativeBlockedError extends Error {
  override readonly name = 'BondModeNativeBlockedError'
  readonly code = UPDATE_REQUIRED

  constructor() {
    super(UPDATE_REQUIRED)
  }
}

/** Stands before every request that carries the mode. A refusal has been told to the user already. */
export async function ensureBondModeSupported<Given extends string | null | undefined>(
  cultivationType: Given,
): Promise<Given> {
  if (!isBondModeEnabled(cultivationType) || (await isBondModeNativeSupported())) return cultivationType
  showToastText(bondModeTexts.toastRequiresAppUpdate)
  throw new BondModeNativeBlockedError()
}

export function isBondModeUpdateRequired(error: unknown): boolean {
  return typeof error === 'object' && error !== null && 'code' in error && error.code === UPDATE_REQUIRED
}
