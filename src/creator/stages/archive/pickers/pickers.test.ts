/*
 * Checks the option helpers directly on a flow state, then the gender, personality and
 * relationship pickers through the buttons a user would press. The helpers below look in the whole
 * document, because a picker's bottom sheet needn't lie inside the mounted element. Toast texts
 * serve as the proof that a choice was refused.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { testField } from '@/characters/data/test-field'
import { globalToast } from '@/ui/toast/global-toast'
import { mountOnPage, testFlow } from '../test-flow'
import {
  addCustomOption,
  collectUnlistedSelections,
  readCustomOptions,
  removeCustomOption,
  toggleHobbyValue,
} from './custom-options'
import GenderStepView from './GenderStepView.vue'
import PersonalityStepView from './PersonalityStepView.vue'
import RelationshipStepView from './RelationshipStepView.vue'

let page: ReturnType<typeof mountOnPage> | undefined
// The first test mounts nothing, hence the optional call.
afterEach(() => page?.unmount())

const fields = [
  testField('gender', { inputType: 'single_select', options: ['男', '女', '其他'] }),
  testField('occupation', { inputType: 'tags', options: ['医生'] }),
  testField('hobbies', { inputType: 'tags' }),
  testField('relationship', { options: ['朋友', '恋人', '对手'], ui: { writerPinnedValues: ['朋友'] } }),
  testField('personality', { options: ['冷静', '爱笑', '嘴硬', '慢热'] }),
]
const button = (label: string) =>
  [...document.querySelectorAll('button')].find((each) =>
    [each.textContent?.trim(), each.getAttribute('aria-label')].includes(label),
  )!
const tap = async (label: string) => {
  button(label).click()
  await flushPromises()
}
const type = async (text: string, confirm: string) => {
  const input = document.querySelector<HTMLInputElement>('.cw-bottom-sheet input, .cw-bottom-sheet textarea')!
  input.value = text
  // Setting the value by script fires no event, so the component would not notice the text without
  // this one.
  input.dispatchEvent(new Event('input'))
  await flushPromises()
  await tap(confirm)
}

test('own values are offered beside the form’s, each once', () => {
  const rp = testFlow(fields, { occupation: '船长、医生', relationship: '前同事' })
  // "船长、医生" is read as two occupations. The form offers 医生 already, so only 船长 joins the own
  // values.
  collectUnlistedSelections(rp, 'occupation')
  expect(readCustomOptions(rp, 'occupation')).toEqual(['船长'])
  expect(addCustomOption(rp, 'occupation', '教师、律师')).toBeNull()
  expect(globalToast.message).toBe('请分开添加')

  // The text is trimmed and found among the form's options: it gets chosen but isn't added to the
  // own list.
  expect(addCustomOption(rp, 'relationship', ' 朋友 ')).toBe('朋友')
  expect([rp.text('relationship'), readCustomOptions(rp, 'relationship')]).toEqual(['朋友', []])

  addCustomOption(rp, 'hobbies', '看海')
  // 看海 and the first seven make eight, so the last one is refused with the toast.
  for (const hobby of '一二三四五六七八') toggleHobbyValue(rp, hobby)
  expect(globalToast.message).toBe('爱好最多选 8 个')
  // Removing an own value also takes back its selection, which leaves seven.
  removeCustomOption(rp, 'hobbies', '看海')
  expect(rp.hobbies).toEqual([...'一二三四五六七'])
})

// The same typed word is stored differently. With templateDriven, a stored 其他 shows as 无性别 and
// typing it gives 无性别; without it, 其他 stays as typed.
test.each([
  [true, '无性别', '自定义性别'],
  [false, '其他', '编辑自定义性别'],
])('a gender in one’s own words (a card for everyone: %s)', async (templateDriven, stored, label) => {
  const rp = testFlow(fields, { gender: '其他' })
  page = mountOnPage(GenderStepView, { rp, templateDriven })
  if (templateDriven) expect(button('无性别').getAttribute('aria-pressed')).toBe('true')
  await tap(label)
  await type('其他', '完成')
  expect(rp.text('gender')).toBe(stored)
})

test('free words about a personality survive the choice of a ready one', async () => {
  const rp = testFlow(fields, { personality: '话少，但都记得' })
  page = mountOnPage(PersonalityStepView, { rp, selectionLimit: 3 })
  // The limit is three, so the fourth tap only brings the toast. The picks are not kept in the
  // order of the taps.
  for (const label of ['冷静', '爱笑', '嘴硬', '慢热']) await tap(label)
  expect(globalToast.message).toBe('最多支持3个性格')
  expect(rp.text('personality_note')).toBe('话少，但都记得')
  expect(rp.personalityPicks).toEqual(['爱笑', '冷静', '嘴硬'])
})

test('a relationship that bond mode doesn’t know can be seen but not chosen', async () => {
  const rp = testFlow(fields, { relationship: '前同事' })
  page = mountOnPage(RelationshipStepView, { rp, bondModeEnabled: true })
  await tap('前同事')
  expect(readCustomOptions(rp, 'relationship')).toEqual(['前同事'])
  // This label belongs to a button and is also the text of the toast that the tap brings.
  await tap('羁绊模式不支持自定义关系')
  expect(globalToast.message).toBe('羁绊模式不支持自定义关系')
  // Bond mode still accepts a relationship from the form's own list.
  await tap('对手')
  expect(rp.text('relationship')).toBe('对手')
})

test('an existing character keeps the relationship', async () => {
  const rp = testFlow(fields, { relationship: '朋友' })
  page = mountOnPage(RelationshipStepView, { rp, relationshipLocked: true })
  // When locked, the button answers with a toast and the sheet must not open.
  await tap('更多关系')
  expect(globalToast.message).toBe('角色创建后，关系无法调整哦')
  expect(document.querySelector('.cw-bottom-sheet')).toBeNull()
})
