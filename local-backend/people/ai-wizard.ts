/*
 * Builds the questions of a character wizard, nearly all of them from the shared field
 * definitions, so that labels, placeholders and options need changing in one place only. step
 * looks a field up by key, lays the wizard settings over the field's own and applies the changes
 * last.
 */
import { RELATIONSHIP_PRESETS } from '../../src/characters/data/relationships'
import { CHARACTER_FIELDS } from '../templates/fields'

/**
 * An unknown key gives undefined despite the type, and step then throws while the module loads.
 */
const fieldOf = (key: string) => CHARACTER_FIELDS.find((field) => field.key === key)!

/**
 * wizard is merged into ui.wizard and leaves the rest of ui alone; changes replaces whole
 * properties, as relationship does with required and options.
 */
const step = (key: string, title: string, wizard: object = {}, changes: object = {}) => {
  const { label, inputType, required, placeholder, helpText, options } = fieldOf(key)
  const ui = fieldOf(key).ui as { wizard?: object; editor?: object }
  return {
    key,
    title,
    label,
    inputType,
    required,
    placeholder,
    helpText,
    options,
    ui: { ...ui, wizard: { ...ui.wizard, ...wizard } },
    ...changes,
  }
}

/** What is asked of whoever lets a character be written, one question a step. */
export const AI_WIZARD_STEPS = [
  step('gender', 'TA的性别是？', { control: 'option_single' }),
  {
    key: 'displayName',
    title: 'TA叫什么名字？',
    label: '姓名',
    inputType: 'text',
    required: true,
    placeholder: '给TA起个名字',
    helpText: null,
    options: [],
    ui: { wizard: { hint: '没想好的话，掷一下骰子' } },
  },
  step('age', 'TA多大了？', { control: 'number_wheel', min: 18, max: 80, defaultValue: '22', suffix: '岁' }),
  step('personality', 'TA的性格是？', { control: 'preset_generate' }),
  step('occupation', 'TA做什么工作？', { control: 'option_multi' }),
  step('hobbies', 'TA喜欢什么？', { control: 'option_multi', maxSelections: 5, allowCustom: true }),
  step('mbti', 'TA的 MBTI 是？', { control: 'option_single' }),
  step(
    'relationship',
    'TA是你的？',
    { allowCustom: true },
    { required: false, options: RELATIONSHIP_PRESETS.map(({ value, label }) => ({ value, label })) },
  ),
  step('role_summary', '还想让TA有什么故事？', {
    control: 'textarea',
    hint: '一句话也可以，剩下的会替你写好',
  }),
]
