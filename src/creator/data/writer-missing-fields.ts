/*
 * Finds what a character still lacks before it can be created. The name comes first, then the
 * template's fields stage by stage, with the groups of stage 0 and the required detailed setting
 * of stage 1 after the fields of their stage. Results gather in a map by field key, which keeps
 * the order of asking and lets the first entry for a key win.
 */
import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { splitTagList } from '@/characters/data/tag-list'
import { isDictionary, listOf } from '@/platform/read-values'
import { DETAILED_BLOCKS_KEY } from './detailed-blocks'
import { detailedDefinitionTitle, type DetailedSettingCatalog } from './detailed-setting-catalog'
import { profileText } from './profile-text'
import { writerStageOfField } from './writer-fields'

export interface WriterMissingField {
  /** A profile key, `displayName`, or the key of a detailed setting. */
  fieldKey: string
  stageIndex: number
  label: string
  message: string
}

export interface WriterCheck {
  fields: readonly EditorTemplateField[]
  detailedSettingCatalog?: DetailedSettingCatalog | null
  profile: StructuredProfile
  displayName: string
  /** All of them unless given. */
  stages?: readonly number[]
}

/** The pictures are never required. */
const CHECKED_STAGES = [0, 1, 2, 4]

const isFilled = (text: unknown): boolean => String(text ?? '').trim() !== ''

function isPresent({ key, inputType }: EditorTemplateField, profile: StructuredProfile): boolean {
  // An occupation counts only if splitting it leaves at least one tag.
  if (key === 'occupation') return splitTagList(profile[key]).length > 0
  if (inputType === 'tags') return listOf(profile[key]).some(isFilled)
  // A personality note stands in for the personality field, so either of them satisfies it.
  const note = key === 'personality' && isFilled(profile.personality_note)
  return note || profileText(profile, key) !== ''
}

function missingDefinition(catalog: DetailedSettingCatalog, profile: StructuredProfile) {
  const blocks = listOf(profile[DETAILED_BLOCKS_KEY]).filter(isDictionary)
  // A definition without a block is as blank as one whose block has only spaces. Only the first
  // block with the key is looked at.
  const isBlank = (key: string) =>
    !isFilled(blocks.find(({ definitionKey }) => definitionKey === key)?.content)
  return catalog.find(({ required, key }) => required && isBlank(key))
}

/** What the creation still needs, in the order in which it is asked; each field once. */
export function findWriterMissingFields(check: WriterCheck): WriterMissingField[] {
  const { fields, detailedSettingCatalog, profile, displayName, stages = [0, 1, 2, 3, 4] } = check
  const missing = new Map<string, WriterMissingField>()
  const add = (fieldKey: string, stageIndex: number, label: string) => {
    // A field can be required and also lead a group; the earlier entry keeps its own label.
    if (missing.has(fieldKey)) return
    missing.set(fieldKey, { fieldKey, stageIndex, label, message: `还需要填写：${label}` })
  }
  if (stages.includes(0) && !isFilled(displayName)) add('displayName', 0, '名字')

  for (const stage of CHECKED_STAGES.filter((each) => stages.includes(each))) {
    // A missing birth_year is never reported, even if the template requires it.
    const own = fields.filter((field) => writerStageOfField(field) === stage && field.key !== 'birth_year')
    for (const field of own) {
      if (field.required && !isPresent(field, profile)) add(field.key, stage, field.label)
    }
    if (stage === 0) {
      const groups = new Set(own.flatMap(({ atLeastOneGroup }) => atLeastOneGroup || []))
      for (const group of groups) {
        // One filled member is enough for the group. Otherwise the entry points to the first
        // member and names them all: labels 年龄 and 生日 give 年龄或生日.
        const members = own.filter(({ atLeastOneGroup }) => atLeastOneGroup === group)
        const isAnyThere = members.some((field) => isPresent(field, profile))
        if (!isAnyThere) add(members[0]!.key, 0, members.map(({ label }) => label).join('或'))
      }
    }
    // Reports one definition at a time, the first blank one in the catalog's order; the next shows
    // up once that is filled.
    const definition = stage === 1 && missingDefinition(detailedSettingCatalog ?? [], profile)
    if (definition) add(definition.key, 1, detailedDefinitionTitle(definition))
  }
  return [...missing.values()]
}

/**
 * Runs the whole check and takes its first entry, so it agrees with the order of the full list.
 */
export const firstWriterMissingField = (check: WriterCheck): WriterMissingField | null =>
  findWriterMissingFields(check)[0] ?? null
