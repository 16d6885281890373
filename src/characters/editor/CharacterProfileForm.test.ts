/*
 * Checks how the profile form sorts its fields, handles bond mode, rolls a random name and opens
 * its advanced card. The mounted form only emits its changes, so the tests play the parent and
 * hand new values back with setProps. The random name request is mocked and time is faked, which
 * lets the wait during a roll be checked to the millisecond.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import CharacterBondModeField from '@/characters/life/bond/CharacterBondModeField.vue'
import { globalToast } from '@/ui/toast/global-toast'
import CharacterProfileForm from './CharacterProfileForm.vue'
import { advancedFields, basicFields } from './profile-form-fields'
import { testField } from '@/characters/data/test-field'

/**
 * vi.mock is lifted above the imports, so the mock function its factory uses has to be hoisted as
 * well.
 */
const { fetchRandomName } = vi.hoisted(() => ({ fetchRandomName: vi.fn() }))
vi.mock('@/creator/data/random-name', () => ({ fetchRandomName }))
beforeEach(() => {
  vi.useFakeTimers()
  // Vitest runs a function returned from beforeEach after the test, so real timers come back even
  // when a test fails.
  return () => vi.useRealTimers()
})

const advanced = { ui: { section: 'advanced' } }
const template = (...fields: EditorTemplateField[]) => ({ key: 'x', fields })
const keys = (fields: EditorTemplateField[]) => fields.map(({ key }) => key)

it('sorts the fields into two cards', () => {
  const form = template(
    testField('common_language'),
    testField('must', { required: true, ...advanced }),
    testField('speaking_style'),
    testField('hidden', { ui: { profileOnly: true } }),
    testField('last'),
    testField('more', advanced),
  )
  // A required field goes to the basic card even when its section is advanced, and one marked
  // profileOnly appears in neither. speaking_style comes before common_language although the
  // template has them the other way round.
  expect(keys(basicFields(form))).toEqual(['must', 'speaking_style', 'common_language', 'last'])
  expect(keys(advancedFields(form))).toEqual(['more'])
})

const mountForm = (props = {}) =>
  mount(CharacterProfileForm, {
    props: {
      displayName: '林晚',
      structuredProfile: {},
      template: template(testField('relationship')),
      ...props,
    },
  })

it('gives a custom relationship back when bond mode is turned off', async () => {
  const form = mountForm({ showBondMode: true, structuredProfile: { relationship: '网友' } })
  const bondSwitch = () => form.findComponent(CharacterBondModeField)
  bondSwitch().vm.$emit('update:modelValue', true)
  expect(globalToast.message).toBe('羁绊模式不支持自定义关系，已改为好友')
  // Hands back what the form has just emitted, as a parent would; without it the form would still
  // see 网友 and bond mode off.
  await form.setProps({ cultivationType: 'cultivate', structuredProfile: { relationship: '好友' } })
  bondSwitch().vm.$emit('update:modelValue', false)
  expect(form.emitted('update:structuredProfile')).toEqual([
    [{ relationship: '好友' }],
    [{ relationship: '网友' }],
  ])
  expect(form.emitted('update:cultivationType')).toEqual([['cultivate'], [null]])

  await form.setProps({ bondModeLocked: true })
  bondSwitch().vm.$emit('update:modelValue', false)
  // Still the two events from before: while locked, the switch changes nothing.
  expect(form.emitted('update:cultivationType')).toHaveLength(2)
})

it('rolls one name at a time, the phone’s own when the server has none', async () => {
  fetchRandomName.mockRejectedValue(new Error('offline'))
  const form = mountForm({ nameDice: true, structuredProfile: { gender: 'female' } })
  const dice = form.get('[aria-label="随机昵称"]')
  await dice.trigger('click')
  await dice.trigger('click')
  // Two clicks make one request, because the second falls within the running roll. The profile's
  // female is sent as 女, along with the current name.
  expect(fetchRandomName).toHaveBeenCalledExactlyOnceWith('女', ['林晚'])
  let isIdle = false
  void form.vm.whenNameRollIdle().then(() => (isIdle = true))
  // The request has failed long before, but the roll is held until 520 ms: at 519 it isn't idle
  // and no name has been emitted, and one more millisecond ends it.
  await vi.advanceTimersByTimeAsync(519)
  expect([isIdle, form.emitted('update:displayName')]).toEqual([false, undefined])
  await vi.advanceTimersByTimeAsync(1)
  await flushPromises()
  expect(isIdle).toBe(true)
  expect(form.emitted('update:displayName')?.[0]).not.toContain('林晚')
})

it('opens the advanced card for a field that is marked', async () => {
  const form = mountForm({ template: template(testField('more', advanced)) })
  // A field in the closed card isn't rendered at all, so it couldn't be marked unless the card
  // opened.
  expect(form.find('[data-profile-field="more"]').exists()).toBe(false)
  await form.setProps({ invalidFieldKey: 'more' })
  expect(form.find('[data-profile-field="more"].is-invalid').exists()).toBe(true)
  await form.get('#character-profile-name').setValue('长'.repeat(200))
  // Text beyond 128 characters is cut before it is emitted.
  expect(form.emitted('update:displayName')).toEqual([['长'.repeat(128)]])
})
