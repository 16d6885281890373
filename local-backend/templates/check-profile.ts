/*
 * Checks a character's profile against its editor template and turns the first problem into an API
 * error. The general validation runs first and its issue is mapped to a code; a separate rule then
 * guards the minimum age.
 */
import { readEditorTemplate, type EditorTemplate } from '../../src/characters/data/editor-template'
import { hasProfileValue, validateProfileAgainstTemplate } from '../../src/characters/data/validate-profile'
import { numberFieldBounds } from '../../src/creator/data/field-settings'
import { ApiFailure } from '../http'
import { EDITOR_TEMPLATES } from './editor-templates'

interface CheckedCharacter {
  characterType: 'npc' | 'persona'
  editorTemplateKey: string
  structuredProfile: Record<string, unknown>
}

const LONG_TEXTS = ['role_summary', 'expression_style', 'personality']

/** Refuses a profile that its template doesn't allow. What was saved before may stay as it is. */
export function checkProfile(character: CheckedCharacter, previous?: Record<string, unknown>): void {
  const found = EDITOR_TEMPLATES.find(({ key }) => key === character.editorTemplateKey)
  if (!found) throw new ApiFailure(400, 'editor_template_not_found')
  const template = readEditorTemplate(found)
  const issue = validateProfileAgainstTemplate(template, character.structuredProfile, {
    previousStructuredProfile: previous,
    profileCharacterType: character.characterType,
  })
  if (issue) {
    const code = refusalCode(template, issue.fieldKey, character.structuredProfile[issue.fieldKey])
    throw new ApiFailure(400, code, issue.message)
  }
  const { age } = character.structuredProfile
  const { min } = numberFieldBounds(template.fields.find(({ key }) => key === 'age'))
  // An unchanged age passes even below the minimum. With a minimum of 18, a new "17" is refused,
  // while text without a leading number parses to NaN and isn't caught here.
  if (age !== previous?.age && Number.parseInt(String(age), 10) < min) {
    throw new ApiFailure(400, 'invalid_editor_template_field_value', `年龄不能小于${min}岁`)
  }
}

function refusalCode({ fields }: EditorTemplate, fieldKey: string, value: unknown): string {
  // An empty value in a field that isn't required can't be a missing required field, so it is
  // reported as an unfilled group.
  if (!hasProfileValue(value)) {
    return fields.find(({ key }) => key === fieldKey)?.required
      ? 'editor_template_field_required'
      : 'editor_template_at_least_one_group_required'
  }
  // For these fields, an issue with a filled value is reported as its length, for example
  // structured_profile_personality_too_long.
  return LONG_TEXTS.includes(fieldKey)
    ? `structured_profile_${fieldKey}_too_long`
    : 'invalid_editor_template_field_value'
}
