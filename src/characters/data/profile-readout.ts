/*
 * Turns a template's fields and a stored profile into titled sections of rows and text blocks. The
 * builder walks the fields in the template's order and sorts each into a section by its writer
 * stage; in unified mode the profile section is filled from the archive rows instead, while the
 * other sections still follow the template. Rows for voice and bond come from the options, and the
 * long description comes as blocks from the block reader. Sections without content stay in the
 * result until `nonEmptyReadoutSections` filters them. Nothing is kept between calls.
 */
import {
  BIRTH_ROW_LABEL,
  WIDE_VALUE_LENGTH,
  birthFieldsOf,
  buildArchiveReadoutRows,
  formatBirthSummary,
} from '@/creator/data/archive-rows'
import { formatProfileFieldValue, relationshipDisplayLabel } from '@/creator/data/profile-display'
import { writerStageOfField, writerTitleOfField } from '@/creator/data/writer-fields'
import { isDictionary, trimmedText } from '@/platform/read-values'
import type { StructuredProfile } from './character'
import type { EditorTemplateField } from './editor-template'
import { personalityLabel } from './personality-label'
import { sectionDetailBlocks, type ProfileReadoutBlock } from './readout-blocks'

/**
 * Sections are returned in this order. The keys also type the record of rows in the builder, so a
 * new section does not compile until it has a list there.
 */
const SECTIONS = [
  { key: 'profile', title: '角色档案' },
  { key: 'detail', title: '详细设定' },
  { key: 'voice', title: '语言和声音' },
  { key: 'relationship', title: '关系和羁绊' },
] as const

/** The stage of the portrait is shown nowhere. */
const SECTION_OF_STAGE = ['profile', 'detail', 'voice', null, 'relationship'] as const

/** Shown as the name and as blocks. */
const NO_ROWS = [
  'displayName',
  'role_summary',
  'writer_detailed_setting_blocks',
  'expression_style',
  'speaking_style',
]

export interface ProfileReadoutRow {
  key: string
  label: string
  value: string
  /** Takes the full width, and several lines where it needs them. */
  wide: boolean
}

export interface ProfileReadoutSection {
  key: (typeof SECTIONS)[number]['key']
  title: string
  rows: ProfileReadoutRow[]
  /**
   * Filled for the `detail` section only.
   */
  blocks: ProfileReadoutBlock[]
}

export interface ProfileReadoutOptions {
  /** Of the character's template, in its order. */
  fields: readonly EditorTemplateField[]
  /**
   * Anything but a dictionary is read as an empty profile, null included.
   */
  profile: unknown
  /** The rows that every character has, in place of the template's. */
  unified?: boolean
  includeEmpty?: boolean
  /** A template without titles for the long description gets the usual ones; on unless switched off. */
  allowDetailedSettingFallback?: boolean
  voiceSet?: boolean
  voiceTitle?: string
  /**
   * Holds the voice row back while a voice is set but its title is still blank; a title that is
   * there wins over this flag.
   */
  voiceTitlePending?: boolean
  showUnsetVoice?: boolean
  bondEnabled?: boolean
}

/** What there is to read about somebody: always the same four sections, some perhaps empty. */
export function buildProfileReadoutSections(options: ProfileReadoutOptions): ProfileReadoutSection[] {
  const { fields, includeEmpty = false, allowDetailedSettingFallback = true } = options
  const profile: StructuredProfile = isDictionary(options.profile) ? options.profile : {}
  // Null means that the template fills the profile section. An empty list still counts as unified,
  // since an array is truthy.
  const unifiedRows = options.unified ? readUnifiedRows(fields, profile, includeEmpty) : null
  const rows: Record<ProfileReadoutSection['key'], ProfileReadoutRow[]> = {
    profile: unifiedRows ?? [],
    detail: [],
    voice: [],
    relationship: [],
  }

  // All birth fields share one row. It stands where the first of them stands in the template, and
  // the later ones are skipped.
  const birthFields = birthFieldsOf(fields)
  let isBirthRead = false
  for (const field of fields) {
    const key = field.key.trim()
    const section = SECTION_OF_STAGE[writerStageOfField(field)]
    // Fields without a key, those shown elsewhere, and those of the portrait stage give no row.
    // With unified rows the template's profile fields are left out too, or they would appear
    // twice.
    if (!key || NO_ROWS.includes(key) || !section || (unifiedRows && section === 'profile')) continue
    const isBirth = birthFields.includes(field)
    if (isBirth && isBirthRead) continue
    isBirthRead ||= isBirth
    const row = isBirth ? birthRow(birthFields, profile) : fieldRow(field, key, profile)
    if (!row.value && !includeEmpty) continue
    // An empty row gets this far only with `includeEmpty`; the language then shows 普通话 instead of
    // a blank.
    rows[section].push(!row.value && key === 'common_language' ? { ...row, value: '普通话' } : row)
  }

  const voice = voiceRow(options)
  if (voice) rows.voice.push(voice)
  if (options.bondEnabled) rows.relationship.push(plainRow('bond', '羁绊', '已开启'))

  // Blocks need a `role_summary` field in the template, at stage 1, which is the detail section.
  // Without it a stored description is not shown, however long it is.
  const summary = fields.find((field) => field.key.trim() === 'role_summary')
  const blocks =
    summary && writerStageOfField(summary) === 1
      ? sectionDetailBlocks(profile, summary, includeEmpty, allowDetailedSettingFallback)
      : []
  return SECTIONS.map((section) => ({
    ...section,
    rows: rows[section.key],
    blocks: section.key === 'detail' ? blocks : [],
  }))
}

export const nonEmptyReadoutSections = (
  sections: readonly ProfileReadoutSection[],
): ProfileReadoutSection[] => sections.filter(({ rows, blocks }) => rows.length > 0 || blocks.length > 0)

const plainRow = (key: string, label: string, value: string): ProfileReadoutRow => ({
  key,
  label,
  value,
  wide: false,
})

function readUnifiedRows(
  fields: readonly EditorTemplateField[],
  profile: StructuredProfile,
  includeEmpty: boolean,
): ProfileReadoutRow[] {
  // The personality field supplies the options by which the stored text is turned into labels. The
  // filter runs after that step, so it judges the value as it will be shown.
  const personality = fields.find(({ key }) => key.trim() === 'personality')
  return buildArchiveReadoutRows(profile, includeEmpty, fields)
    .map((row) =>
      row.key === 'personality' ? { ...row, value: personalityLabel(profile.personality, personality) } : row,
    )
    .filter(({ value }) => value || includeEmpty)
}

function birthRow(birthFields: EditorTemplateField[], profile: StructuredProfile): ProfileReadoutRow {
  // A part counts only if the template has its field and the profile has text for it.
  const isTold = (key: string) =>
    birthFields.some((field) => field.key.trim() === key) && trimmedText(profile[key]) !== ''
  // Birthday goes before sign, and age is what remains, even with nothing told. With 02-29 and 双鱼座
  // the key is `birthday` and the row is wide; with 双鱼座 alone it is `zodiac` and narrow.
  const key = ['birthday', 'zodiac'].find(isTold) ?? 'age'
  const value = formatBirthSummary(birthFields, profile)
  return { key, label: BIRTH_ROW_LABEL, value, wide: key === 'birthday' }
}

function fieldRow(field: EditorTemplateField, key: string, profile: StructuredProfile): ProfileReadoutRow {
  const stored = profile[key]
  // A stored number becomes text before it is formatted.
  const text = formatProfileFieldValue(typeof stored === 'number' ? String(stored) : stored, field)
  // The width below is measured on this shown text and not on the stored one: 对手, for example, is
  // shown as 死对头.
  const value = key === 'relationship' ? relationshipDisplayLabel(text) : text
  const isLong = field.inputType === 'textarea' || field.inputType === 'tags'
  return {
    key,
    label: key === 'relationship' ? relationshipRowLabel(field) : writerTitleOfField(field),
    value,
    wide: isLong || value.length > WIDE_VALUE_LENGTH,
  }
}

function relationshipRowLabel({ label }: EditorTemplateField): string {
  // A blank label, or one with the placeholder still in it such as `{pronoun}是你的`, cannot stand as
  // a row's title.
  return !label.trim() || label.includes('{pronoun}') ? '关系' : label.trim()
}

function voiceRow(options: ProfileReadoutOptions): ProfileReadoutRow | null {
  const title = (options.voiceTitle ?? '').trim()
  // The three outcomes: a set voice with no title yet gives no row while the title is pending, a
  // known title is shown, and otherwise the row reads `--`. An unset voice has a row only with
  // `showUnsetVoice`.
  const isLoading = options.voiceSet && !title && options.voiceTitlePending
  if ((!options.voiceSet && !options.showUnsetVoice) || isLoading) return null
  return plainRow('voice', '声音', title || '--')
}
