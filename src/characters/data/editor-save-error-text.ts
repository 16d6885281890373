/*
 * Translates the codes with which the server refuses a profile into sentences for the user,
 * matching them exactly.
 */
import { LONG_TEXT_MAX_LENGTH, ROLE_SUMMARY_PERSONA_MAX } from './profile-limits'

/** What the server's refusal of a profile means; any other text stays as it is. */
export function editorSaveErrorText(
  code: string,
  { roleSummaryMaxLength = ROLE_SUMMARY_PERSONA_MAX }: { roleSummaryMaxLength?: number } = {},
): string {
  switch (code) {
    case 'editor_template_field_required':
      return '请补全必填资料后再保存'
    case 'editor_template_at_least_one_group_required':
      return '请完成至少一项资料后再保存'
    case 'invalid_editor_template_field_value':
      return '有资料项取值无效，请重新选择'
    case 'editor_template_not_found':
      return '编辑模板缺失，请刷新后重试'
    case 'structured_profile_role_summary_too_long':
      // The limit shown is the caller's, or the persona's when none is given.
      return `角色设定请控制在 ${roleSummaryMaxLength} 字以内`
    case 'structured_profile_expression_style_too_long':
      return `表达风格请控制在 ${LONG_TEXT_MAX_LENGTH} 字以内`
    case 'structured_profile_personality_too_long':
      // The 300 is written into the sentence, so a changed limit must be changed here too.
      return '性格特点请控制在 300 字以内'
    default:
      return code
  }
}
