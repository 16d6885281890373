/*
 * Checks the small word rules behind the character form: gender options, relationship groups,
 * personality picks and the dice for persona names. The fields under test go through the real
 * template reader, so they carry the defaults that the form would see. The functions are called
 * directly, and chance is handed in as a function, which makes every result repeatable.
 */
import { expect, test } from 'vitest'
import { readEditorTemplate, type EditorTemplateField } from './editor-template'
import { genderFieldOptions } from './gender-options'
import { FEMALE_PERSONA_NAMES, pickRandomPersonaName } from './persona-names'
import {
  isPresetPersonalityText,
  picksFromPersonalityText,
  togglePersonalityPick,
} from './personality-presets'
import { relationshipGroupOf } from './relationships'

/**
 * `given` is spread last, so it can replace the input type, and it must hold a key: the reader
 * drops a field without one, and the cast would then hide an undefined.
 */
const fieldOf = (given: object) =>
  readEditorTemplate({ fields: [{ label: '', inputType: 'single_select', ...given }] })
    .fields[0] as EditorTemplateField
const options = (...values: string[]) => values.map((value) => ({ value, label: value }))
const labels = (key: string, inputType: string, ...values: string[]) =>
  genderFieldOptions(fieldOf({ key, inputType, options: options(...values) })).map(({ label }) => label)

test('a gender field that knows two offers none as the third', () => {
  expect(labels('gender', 'single_select', '男', '女', '其他')).toEqual(['男', '女', '无性别'])
  // An option that already says none keeps its place, and the order stays as given.
  expect(labels('gender', 'single_select', '男', '无性别', '女')).toEqual(['男', '无性别', '女'])
  // The same three values under a text input come back unchanged, since the rule holds for single
  // choices.
  expect(labels('gender', 'text', '男', '女', '其他')).toEqual(['男', '女', '其他'])
})

test('relationships belong to their group, whatever blanks are around them', () => {
  expect([' 宿敌 ', '室友', ''].map(relationshipGroupOf)).toEqual(['rivalry', 'other', 'other'])
})

test('personalities are combined, refused and read back', () => {
  const field = fieldOf({
    key: 'personality',
    options: [{ value: '冷', label: '冷', description: '话少' }, ...options('暖', '急')],
    ui: { editor: { comboTexts: { '冷|暖': '外冷内热', '暖|冷': '外冷内热' } } },
  })
  const pick = (picks: string[], value: string, given = {}) =>
    togglePersonalityPick(field, picks, value, given)
  expect(pick([], '冷')).toMatchObject({ picks: ['冷'], text: '话少' })
  // The stored text comes from comboTexts under the key '冷|暖', not from joining the two labels.
  expect(pick(['冷'], '暖').text).toBe('外冷内热')
  // No combination of 冷 and 急 is listed, so the pick is refused: the old picks stay and the text
  // is null, which is different from an empty text.
  expect(pick(['冷'], '急')).toEqual({ picks: ['冷'], text: null, missingCombo: true })
  // With the fallback the two labels are joined by '、'; the test counts the parts and leaves their
  // order open.
  expect(pick(['冷'], '急', { fallbackToLabels: true }).text?.split('、')).toHaveLength(2)
  // Two picks are already held, so a third changes nothing.
  expect(pick(['冷', '暖'], '急')).toMatchObject({ picks: ['冷', '暖'], text: null })
  // Picking a value again takes it away, and the last one to go leaves an empty text.
  expect(pick(['冷'], '冷')).toMatchObject({ picks: [], text: '' })

  expect(picksFromPersonalityText(field, '暖、冷')).toEqual(['暖', '冷'])
  // A personality named twice is no pair, so nothing is read back.
  expect(picksFromPersonalityText(field, '暖、暖')).toEqual([])
  expect(['话少', '暖、冷、急', '自己写的'].map((text) => isPresetPersonalityText(field, text))).toEqual([
    true,
    false,
    false,
  ])
})

test('the dice never shows the same name again', () => {
  // Rolls from the bottom, the middle and just under the top of the range of Math.random.
  for (const roll of [0, 0.5, 0.9999]) {
    // The present name is passed with blanks around it and must still be recognised as 林晚.
    const name = pickRandomPersonaName('female', ' 林晚 ', () => roll)
    expect(FEMALE_PERSONA_NAMES.filter((each) => each !== '林晚')).toContain(name)
  }
  expect(pickRandomPersonaName('其他', '', () => 0.99)).toBe('周遥')
})
