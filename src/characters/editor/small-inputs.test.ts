/*
 * Mounts four small inputs one by one and checks their limits and what they emit. The props stay
 * as they were passed, since no update is fed back, so each step starts from the same model value.
 * Refusals appear in two ways: the occupation editor emits `toast`, while the number picker and
 * the personality field write to the shared `globalToast`.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { globalToast } from '@/ui/toast/global-toast'
import CharacterPersonalityField from './CharacterPersonalityField.vue'
import CwCharCount from './CwCharCount.vue'
import NumberRangePickerBody from './NumberRangePickerBody.vue'
import OccupationTagEditor from './OccupationTagEditor.vue'
import { testField } from '@/characters/data/test-field'

it('counts a text against its limit', () => {
  const count = (props: object) => mount(CwCharCount, { props }).get('span')
  // Trimmed, the text has 2 characters, over the limit of 1. Untrimmed it has 5, as the last check
  // shows.
  expect(count({ value: '  ab ', max: 1 }).classes()).toContain('is-over')
  expect(count({ value: '  ab ' }).text()).toBe('2 字')
  expect(count({ value: '  ab ', trim: false, max: 5000 }).text()).toBe('5 / 5,000')
})

it('picks occupations from a list and in one’s own words', async () => {
  const options = [{ value: '医生', label: '医生' }]
  // One occupation and seven single characters make eight, which is already the limit.
  const editor = mount(OccupationTagEditor, { props: { modelValue: ['医生', ...'二三四五六七八'], options } })
  const add = async (text: string) => {
    await editor.get('input').setValue(text)
    await editor.get('input').trigger('keydown', { key: 'Enter' })
  }
  // The separator '、' joins the occupations in the emitted string, so a text that contains it
  // would come back as two; it is refused.
  await add('甲、乙')
  await add('九')
  // The first pill is the chosen '医生'. The click removes it and gives the only update, so neither
  // refused text was emitted.
  await editor.get('.pill').trigger('click')
  expect(editor.emitted('toast')).toEqual([['请分开添加'], ['职业最多 8 个']])
  expect(editor.emitted('update:modelValue')).toEqual([['二、三、四、五、六、七、八']])
})

it('slides over common numbers and types the others', async () => {
  const range = { open: true, min: 140, max: 220, defaultValue: 170, customMax: 999, suffix: 'cm' }
  const texts = { rangeAriaLabel: '身高', customLabel: '身高', customAriaLabel: '身高' }
  const pick = (modelValue: string, more = {}) =>
    mount(NumberRangePickerBody, { props: { ...range, ...texts, modelValue, ...more } })
  // By default a stored number below the range is shown at its lower end; with `outside` it is
  // shown as it is.
  expect(pick('100').get('output').text()).toBe('140')
  expect(pick('100', { customMode: 'outside' }).get('output').text()).toBe('100')
  const picker = pick('3000')
  // Numbers above the range may go up to `customMax`, so 3000 is shown as 999 and not as 220.
  expect(picker.get('output').text()).toBe('999')
  await picker.get('input').setValue('1000')
  expect(globalToast.message).toBe('无法超过999cm')
  await picker.get('input').setValue('139')
  // 139 is just below the minimum and invalid here, but valid with `outside` further down, where 0
  // is still refused.
  expect(picker.emitted('update:valid')?.at(-1)).toEqual([false])
  const anyNumber = pick('100', { customMode: 'outside' })
  await anyNumber.get('input').setValue('0')
  expect(anyNumber.emitted('update:valid')?.at(-1)).toEqual([false])
  await anyNumber.get('input').setValue('139')
  expect(anyNumber.emitted('update:valid')?.at(-1)).toEqual([true])
})

it('combines two personalities and no third', async () => {
  const field = testField('personality', { options: ['冷静', '温柔', '活泼'] })
  const editor = mount(CharacterPersonalityField, { props: { field, modelValue: '冷静、温柔' } })
  const [calm, , lively] = editor.findAll('.pill')
  await lively!.trigger('click')
  expect(globalToast.message).toBe('仅支持同时选择两种性格')
  await calm!.trigger('click')
  // The refused third choice emitted nothing; the single update comes from deselecting '冷静'.
  expect(editor.emitted('update:modelValue')).toEqual([['温柔']])
})
