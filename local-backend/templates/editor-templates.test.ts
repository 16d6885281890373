/*
 * Checks that the personality texts in the template can be found from two picks and traced back to
 * them by the app's own helpers.
 */
import { expect, test } from 'vitest'
import { readEditorTemplate } from '@/characters/data/editor-template'
import {
  personalityComboKey,
  personalityTextForPicks,
  picksFromPersonalityText,
} from '@/characters/data/personality-presets'
import { EDITOR_TEMPLATES } from './editor-templates'

test('the app finds the text of every two personalities that have one', () => {
  const template = readEditorTemplate(EDITOR_TEMPLATES.find(({ key }) => key === 'ca_tuijian_v2'))
  const field = template.fields.find(({ key }) => key === 'personality')!
  const combos = Object.entries(field.ui.editor?.comboTexts as Record<string, string>)
  // Keeps the loop below from passing on an empty table.
  expect(combos.length).toBeGreaterThan(30)
  for (const [key, text] of combos) {
    const picks = key.split('|')
    // A misspelt value in a key would leave fewer than two options.
    expect(field.options.filter(({ value }) => picks.includes(value))).toHaveLength(2)
    expect(personalityComboKey(picks)).toBe(key)
    expect(personalityTextForPicks(field, picks)).toBe(text)
    expect(picksFromPersonalityText(field, text)).toEqual(picks)
  }
})
