/*
 * Pins down the rules that turn wizard steps into controls, limits, options, toggled answers and
 * wheel positions, and checks the progress guesses at the edges of their time bands. The helper
 * builds a step by running a raw field through the real template reader, so what is tested is the
 * normalised shape. The functions under test keep no state, so the cases don't depend on their
 * order.
 */
import { expect, test } from 'vitest'
import { readEditorTemplate } from '@/characters/data/editor-template'
import {
  controlOf,
  isStepAnswered,
  stepHint,
  stepOptions,
  stepWheel,
  textLimitOf,
  toggledAnswer,
} from './ai-step'
import type { AiWizardStep } from './ai-wizard-api'
import { generationMessage, generationPercent } from './generation-progress'

/**
 * The entries of `more` are spread last and can therefore replace the default `inputType` of
 * 'text'. The reader has to accept the field, or `field!` would spread undefined.
 */
function step(key: string, wizard: object = {}, more: object = {}): AiWizardStep {
  const [field] = readEditorTemplate({ fields: [{ key, inputType: 'text', ui: { wizard }, ...more }] }).fields
  return { ...field!, title: key }
}
const options = (...values: string[]) => ({ options: values.map((value) => ({ value })) })
const gender = step('gender', {}, { inputType: 'single_select', ...options('男', '女', '其他') })

test('a step gets its control and its length from what it asks for', () => {
  // Some rows set a hint against the key on purpose: displayName stays 'text' although 'textarea'
  // is wanted, and role_summary gets 10,000 although its template says 50.
  const cases: [AiWizardStep, string, number | undefined][] = [
    [step('__bond_mode', { control: 'text' }), 'bond_mode', undefined],
    [step('relationship', { control: 'text' }), 'relationship_identity', undefined],
    [step('displayName', { control: 'textarea' }), 'text', 128],
    [step('role_summary', {}, { inputType: 'textarea', maxLength: 50 }), 'textarea', 10_000],
    [step('catchphrase', { control: 'option_single' }), 'option_single', 2500],
    [step('motto', { max: 12 }), 'text', 12],
    [step('hobbies', {}, { inputType: 'tags' }), 'option_multi', undefined],
    [gender, 'option_single', undefined],
  ]
  // The key stands on both sides so that a failed comparison names the step it belongs to.
  for (const [each, control, limit] of cases) {
    expect([each.key, controlOf(each), textLimitOf(each)]).toEqual([each.key, control, limit])
  }
  expect(stepHint(step('x', { hint: '欢迎来到这个世界' }))).toBe('')
  expect(isStepAnswered({ ...gender, required: true }, ' ')).toBe(false)
  expect(isStepAnswered(step('role_summary'), '长'.repeat(10_001))).toBe(false)
})

test('options: 其他 has words of its own, and a full list takes no more', () => {
  expect(stepOptions(gender, '狐狸')).toMatchObject({
    visible: [{ value: '男' }, { value: '女' }, { value: '无性别' }],
    own: ['狐狸'],
    allowsOwn: true,
    ownMax: 10,
  })
  // A second tap leaves a gender as it is, while the same tap on mbti below clears the answer.
  expect(toggledAnswer(gender, '男', '男')).toBe('男')
  const mbti = step('mbti', {}, { inputType: 'single_select' })
  expect(toggledAnswer(mbti, 'INFP', 'INFP')).toBe('')
  const hobbies = step('hobbies', { maxSelections: 2 }, { inputType: 'tags' })
  expect(toggledAnswer(hobbies, ['a', 'b'], 'c')).toEqual(['a', 'b'])
  expect(toggledAnswer(hobbies, ['a', 'b'], 'a')).toEqual(['b'])
})

test('a wheel stands on the answer, the usual number or the first one', () => {
  // An answer outside the range is clamped: '7' against the usual minimum of 18 gives '18'.
  const stands = (wizard: object, answer?: string) => stepWheel(step('age', wizard), answer).current
  expect([
    stands({}),
    stands({ defaultValue: '22' }),
    stands({ defaultValue: 22 }, '31'),
    stands({}, '7'),
  ]).toEqual(['18', '22', '31', '18'])
  expect(stepWheel(step('age', { min: 20, max: 22 }), undefined).options).toEqual(['20', '21', '22'])
})

test('the wait is quick at first, never done too early, and says so when it gets long', () => {
  expect([0, 8000, 25_000, 60_000].map(generationPercent)).toEqual([8, 45, 75, 95])
  // An hour would come to 95 + ln(1 + 3,540,000 / 20,000), about 100.2, so this meets the cap of
  // 98.
  expect(generationPercent(3_600_000)).toBe(98)
  expect([0, 8000, 25_000, 60_000].map(generationMessage)).toEqual([
    '正在整理角色设定…',
    '正在补全TA的经历和说话方式…',
    '快好了，正在做最后整理…',
    '生成还在继续，请稍等片刻…',
  ])
})
