/*
 * Checks which control, length limit and wheel rows a template field gets, then drives the mounted
 * form through DOM events. `edit` closes the v-model loop by writing each update into `state` and
 * passing it back as a prop, so later steps work on what earlier ones stored. `press` and `type`
 * search the whole document, because sheets and dialogs lie outside the wrapper. For that reason
 * each test that mounts an editor unmounts it at the end; a leftover form would be found by the
 * next search.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { nextTick, reactive } from 'vue'
import type { StructuredProfile } from '@/characters/data/character'
import CharacterStructuredFields from './CharacterStructuredFields.vue'
import { fieldKind, sheetFieldText, textMaxLength, wheelNumbers } from './field-kind'
import { testField } from '@/characters/data/test-field'

const gender = testField('gender', { inputType: 'single_select', options: ['男', '女', '其他'] })
const relationship = testField('relationship', {
  required: true,
  ui: { editor: { control: 'option_sheet' } },
})

// The rows pin the order of the rules as well as their outcome: `option_single` gives pills for an
// ordinary key, but `occupation` keeps its own control. The last two rows have no control hint and
// fall through to the input type.
it.each([
  [testField('personality', { ui: { wizard: { control: 'preset_generate' } } }), 'personality'],
  [gender, 'pills'],
  [testField('mood', { ui: { editor: { control: 'option_single' } } }), 'pills'],
  [testField('occupation', { ui: { editor: { control: 'option_single' } } }), 'occupation'],
  [relationship, 'sheet'],
  [testField('age', { ui: { editor: { control: 'number_picker' } } }), 'sheet'],
  [testField('x', { inputType: 'single_select' }), 'single_select'],
  [testField('y', { inputType: 'textarea' }), 'textarea'],
])('chooses the control of field %#', (field, kind) => {
  expect(fieldKind(field)).toBe(kind)
})

it('knows the limits, the units and the rows of the wheel', () => {
  const summary = testField('role_summary', { maxLength: 30_000 })
  // The template's 30,000 is above both caps, so the character type decides: 20,000 for an npc and
  // 5000 for a persona.
  expect([textMaxLength(summary, 'npc'), textMaxLength(summary, 'persona')]).toEqual([20_000, 5000])
  const editor = { control: 'number_picker', min: 140, max: 220, defaultValue: 170, suffix: 'cm' }
  const height = testField('height', { ui: { editor } })
  expect([sheetFieldText(height, '180'), sheetFieldText(height, '180cm')]).toEqual(['180cm', '180cm'])
  // Both ends count, so 140 to 220 makes 220 - 140 + 1 = 81 rows. '180cm' isn't a plain number,
  // hence the default of 170.
  expect(wheelNumbers(height, '180cm')).toMatchObject({ fallback: '170', options: { length: 81 } })
  // A number that can be read is clamped instead of being replaced by the default: 300 becomes
  // 220.
  expect(wheelNumbers(height, '300').fallback).toBe('220')
})

function edit(profile: StructuredProfile, fields = [gender, relationship], props = {}) {
  const state = reactive({ profile })
  const editor = mount(CharacterStructuredFields, {
    attachTo: document.body,
    props: {
      fields,
      modelValue: profile,
      'onUpdate:modelValue': (next: StructuredProfile) => {
        // The state is written before the prop goes back in. `editor` is read only when an update
        // arrives, which has to be after `mount` has returned and the constant is assigned.
        state.profile = next
        return editor.setProps({ modelValue: next })
      },
      ...props,
    },
  })
  /** Also what lies above the page. */
  async function press(text: string): Promise<void> {
    const buttons = [...document.querySelectorAll<HTMLElement>('button:not(:disabled)')]
    // The last match in document order wins, so that a button of an opened sheet or dialog is
    // preferred to one of the same text on the page. The text has to match only at its start.
    const button = buttons.reverse().find((each) => each.textContent?.trim().startsWith(text))
    if (!button) throw new Error(`no button ${text}`)
    // A real tap sends both events, and a control may already act on the first, so a click alone
    // wouldn't show the same behaviour.
    button.dispatchEvent(new Event('pointerdown', { bubbles: true }))
    button.click()
    await nextTick()
  }
  async function type(selector: string, text: string): Promise<void> {
    const input = document.querySelector<HTMLInputElement>(selector)!
    input.value = text
    input.dispatchEvent(new Event('input'))
    await nextTick()
  }
  return { state, editor, press, type }
}

it('takes a gender in one’s own words, and only whole ones', async () => {
  const { state, editor, press, type } = edit({ gender: '女', age: '20' })
  // The fourth pill stands for the user's own text and is empty until there is one.
  expect(editor.findAll('.pill').map((pill) => pill.text())).toEqual(['男', '女', '无性别', ''])
  await press('男')
  // An update carries the whole profile; the age must survive a change of gender.
  expect(state.profile).toEqual({ gender: '男', age: '20' })
  // This pill has no text to search for, and `press('')` would match whichever button comes last
  // in the document.
  editor.findAll('.pill').at(-1)!.element.dispatchEvent(new MouseEvent('click'))
  await nextTick()
  await type('.cw-dialog input', ' 星 星 ')
  await press('确定')
  // Spaces at the ends are dropped, the one between the words stays.
  expect(state.profile.gender).toBe('星 星')
  expect(editor.findAll('.pill').at(-1)!.text()).toBe('星 星')
  editor.unmount()
})

it('stores a relationship only with "确定"', async () => {
  const { state, editor, press, type } = edit({ relationship: '网友' })
  await press('relationship')
  await press('恋人')
  // A choice inside the sheet is only a draft; the stored value changes with the confirming press
  // below.
  expect(state.profile.relationship).toBe('网友')
  await press('确定')
  expect(state.profile.relationship).toBe('恋人')

  await press('relationship')
  await type('.field-sheet input', ' 笔 友 ')
  await press('更多关系选择')
  await press('亲情')
  await press('确定')
  // Neither of the two presses after typing may replace the typed text, which is stored with its
  // ends trimmed.
  expect(state.profile.relationship).toBe('笔 友')

  await editor.setProps({ bondModeEnabled: true, relationshipLocked: true })
  await press('relationship')
  // Once locked, a press on the row answers with the toast. It is also the only toast of the whole
  // test.
  expect(editor.emitted('toast')).toEqual([['角色创建后，关系无法调整哦']])
  editor.unmount()
})

it('lets a relationship be typed through the name of a ready one', async () => {
  const { state, editor, type } = edit({ relationship: '' }, [relationship], { layout: 'wizard' })
  const input = editor.get<HTMLInputElement>('.custom input')
  // '好友' is itself a ready choice, yet it lies on the way to '好友的表哥'. If the input emptied as soon
  // as its text matched a choice, the longer text could not be typed.
  for (const text of ['好', '好友', '好友的表哥', '好友']) {
    await type('.custom input', text)
    expect([state.profile.relationship, input.element.value]).toEqual([text, text])
  }
  await input.trigger('focusout')
  // Only when the focus leaves does the text count as the ready choice: the value stays and the
  // input empties.
  expect([state.profile.relationship, input.element.value]).toEqual(['好友', ''])
  editor.unmount()
})

it('keeps tags within their number, and the typed one when it is refused', async () => {
  const hobbies = testField('hobbies', { inputType: 'tags', label: '爱好' })
  const { state, editor, press, type } = edit({ hobbies: [...'一二三四五六七'] }, [hobbies])
  // Seven tags and the trimmed ' 八 ' make eight, the limit. The two further attempts, a duplicate
  // and a ninth tag, leave the list alone and raise one toast between them.
  await type('.tag-input input', ' 八 ')
  await press('添加标签')
  await type('.tag-input input', '八')
  await press('添加标签')
  await type('.tag-input input', '九')
  await press('添加标签')
  expect(state.profile.hobbies).toEqual([...'一二三四五六七八'])
  expect(editor.emitted('toast')).toEqual([['爱好最多 8 个']])
  // The refused text stays in the input, so it needn't be typed again after another tag has been
  // removed.
  expect(editor.find<HTMLInputElement>('.tag-input input').element.value).toBe('九')
  editor.unmount()
})
