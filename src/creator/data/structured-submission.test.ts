/*
 * Checks the form in which a profile is submitted, and that a required field counts as missing
 * when it holds only a blank.
 */
import { expect, test } from 'vitest'
import { testField } from '@/characters/data/test-field'
import { buildStructuredSubmission } from './structured-submission'
import { findWriterMissingFields } from './writer-missing-fields'

const number = { editor: { control: 'number_picker' } }
const fields = [
  testField('age', { ui: number }),
  testField('height', { ui: number }),
  testField('occupation', { label: '职业', inputType: 'tags', required: true }),
  testField('hobbies', { inputType: 'tags' }),
]

test('a profile leaves as the server keeps it, with every tag by itself', () => {
  // The age gets its unit though the field names none, the height loses its space, the repeated 看海
  // goes out once, and own is dropped because the form has no such field.
  const profile = { age: 25, height: '170 cm', occupation: '医生、律师', hobbies: '看海，看海\n下棋', own: 1 }
  expect(buildStructuredSubmission({ key: 't', fields }, profile)).toEqual({
    age: '25岁',
    height: '170cm',
    occupation: ['医生', '律师'],
    hobbies: ['看海', '下棋'],
  })
  const missing = (occupation: unknown) =>
    findWriterMissingFields({ fields, profile: { occupation }, displayName: '林夏' }).map(
      ({ message }) => message,
    )
  expect([missing('医生'), missing(' ')]).toEqual([[], ['还需要填写：职业']])
})
