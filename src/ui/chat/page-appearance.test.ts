/*
 * Checks how stored appearance values, plain strings by key, turn into icon classes, picture
 * addresses and flags, and how the value under the old send icon's key is carried over.
 */
import { expect, test } from 'vitest'
import {
  isBondLevelShown,
  isPageAppearanceHidden,
  migrateSendIconValues,
  pageAppearanceIconClass,
  pageAppearanceIconImageUrl,
} from './page-appearance'

const KEY = 'wechat.chat.photoIcon'

test.each([
  ['paper-plane-right', 'regular', 'ph ph-paper-plane-right'],
  ['paper-plane-right', 'light', 'ph-light ph-paper-plane-right'],
  ['smiley', undefined, 'ph-bold ph-smiley'],
  ['toString', undefined, 'ph-fill ph-image'],
  ['image: https://a/b.png ', undefined, ''],
] as const)('the icon %s in stroke %s', (value, stroke, iconClass) => {
  // 'toString' is inherited by ordinary objects, so it has to count as unknown and end at the
  // fallback, 'ph-fill ph-image'. With no stroke given, the icon keeps its listed weight.
  expect(pageAppearanceIconClass({ [KEY]: value }, KEY, 'image', stroke)).toBe(iconClass)
})

test('only the exact words switch things off, and a picture is known by its prefix', () => {
  expect(isPageAppearanceHidden({ [`${KEY}.hidden`]: '1' }, KEY)).toBe(false)
  expect(isPageAppearanceHidden({ [`${KEY}.hidden`]: 'true' }, KEY)).toBe(true)
  expect(isBondLevelShown({ 'wechat.showBondLevel': 'False' })).toBe(true)
  expect(pageAppearanceIconImageUrl('image: https://a/b.png ')).toBe('https://a/b.png')
  expect(pageAppearanceIconImageUrl('smiley')).toBe('')
})

test('the old send icon moves, unless there is a new one', () => {
  const [old, now] = ['wechat.chat.sendIcon', 'wechat.chat.sendActiveIcon']
  // The value is trimmed on its way, and toEqual also proves that the old key is gone.
  expect(migrateSendIconValues({ [old]: ' microphone ' })).toEqual({ [now]: 'microphone' })
  expect(migrateSendIconValues({ [old]: 'microphone', [now]: 'heart' })).toEqual({ [now]: 'heart' })
})
