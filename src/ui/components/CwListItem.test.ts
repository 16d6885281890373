/*
 * Checks three small components through their props, classes and emitted events. The row and the
 * switch are driven by events, while the icon is only mounted and inspected. Props change between
 * steps within a test, so the counts of emitted events add up over the whole test.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import CwListItem from './CwListItem.vue'
import CwSettingsIcon from './CwSettingsIcon.vue'
import CwSwitch from './CwSwitch.vue'

test('only a clickable row reacts, to a finger, the main button and the keyboard', async () => {
  const row = mount(CwListItem, { props: { title: '通知' } })
  await row.trigger('click')
  await row.setProps({ clickable: true })
  // Button 2 is the right mouse button, which must not show the row as pressed.
  await row.trigger('pointerdown', { pointerType: 'mouse', button: 2 })
  expect(row.classes()).not.toContain('is-pressed')
  await row.trigger('pointerdown', { pointerType: 'touch' })
  expect(row.classes()).toContain('is-pressed')
  await row.trigger('click')
  expect(row.classes()).not.toContain('is-pressed')
  await row.trigger('keydown', { key: 'Enter' })
  // The two are the click after clickable was set and the Enter key; the click before it left no
  // trace.
  expect(row.emitted('click')).toHaveLength(2)
})

test('a switch asks its owner and shows only what the owner says', async () => {
  const toggle = mount(CwSwitch, { props: { modelValue: false } })
  await toggle.trigger('click')
  expect(toggle.emitted('update:modelValue')).toEqual([[true]])
  // Nobody passes the new value back here, so the switch must still show false after asking for
  // true.
  expect(toggle.attributes('aria-checked')).toBe('false')
  await toggle.setProps({ disabled: true })
  await toggle.trigger('click')
  expect(toggle.emitted('update:modelValue')).toHaveLength(1)
})

test('a settings icon comes from its id or its own record, or not at all', () => {
  const spec = {
    iconClass: 'ph-bold ph-cat',
    iconBg: '#fff',
    iconColor: '#000',
    iconTone: 'x',
    iconEmoji: '',
    iconUrl: '',
  }
  expect(
    mount(CwSettingsIcon, { props: { icon: 'nothing' } })
      .find('span')
      .exists(),
  ).toBe(false)
  // The id haptics has a glyph of its own, ph-vibrate, so finding ph-cat shows that the given
  // record wins.
  expect(
    mount(CwSettingsIcon, { props: { icon: 'haptics', spec } })
      .get('i')
      .classes(),
  ).toContain('ph-cat')
  const small = mount(CwSettingsIcon, { props: { icon: 'haptics', size: 30 } })
  expect(small.attributes('style')).toContain('font-size: 14px')
})
