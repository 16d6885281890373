/*
 * Pins down how stored values, theme slots and the light or dark scheme combine into the custom
 * properties of the page, and which message a failure gets. `styled` runs the whole path, from raw
 * values through the merged defaults and the accent to CSS.
 */
import { expect, test } from 'vitest'
import {
  effectiveFriendcirclePageValues,
  FRIENDCIRCLE_ACTION_ACCENT_KEY as ACCENT,
  friendcircleAppearanceErrorText,
  friendcirclePageCssVars,
  normalizeFriendcirclePageValues,
} from './page-look'

const PUBLISH_BG = 'friendcircle.page.publishBg'
const styled = (values: Record<string, string>, slots: Record<string, string> = {}, isDark = false) =>
  friendcirclePageCssVars(effectiveFriendcirclePageValues(values, slots, isDark))

// A chosen #12AB34 survives the night, but #3c2a24 is a built-in accent whatever its letter case,
// so it gives way to the light night button. The style "ins" ignores the theme's primary colour,
// while "pink" takes it when there is one.
test.each([
  ['by day', {}, {}, false, '#3C2A24', '#FFFFFF'],
  ['at night', {}, {}, true, '#f2f0eb', '#3C2A24'],
  ['a chosen one stays at night', { [ACCENT]: '#12AB34' }, {}, true, '#12AB34', '#FFFFFF'],
  ['a usual one does not', { [ACCENT]: '#3c2a24' }, {}, true, '#f2f0eb', '#3C2A24'],
  [
    'the theme’s',
    {},
    { 'system.visual.style': 'pink', 'system.color.primary': '#FF0088' },
    false,
    '#FF0088',
    '#FFFFFF',
  ],
  ['a style without colours', {}, { 'system.visual.style': 'pink' }, false, '#F3A7B8', '#FFFFFF'],
  [
    'a style of its own',
    {},
    { 'system.visual.style': 'ins', 'system.color.primary': '#FF0088' },
    false,
    '#000000',
    '#FFFFFF',
  ],
] as const)('the accent: %s', (_, values, slots, isDark, bg, fg) => {
  expect(styled(values, slots, isDark)).toMatchObject({ '--fc-action-bg': bg, '--fc-action-fg': fg })
})

test('an older look is brought up to date, and the usual colours change with the light', () => {
  expect(normalizeFriendcirclePageValues({ [PUBLISH_BG]: '#00AA00', other: 'x' })).toEqual({
    [ACCENT]: '#00AA00',
    other: 'x',
  })
  // #B2B2B2 is the daytime default in capitals, so at night it is replaced as if nothing had been
  // chosen.
  const meta = { 'friendcircle.page.metaColor': '#B2B2B2' }
  expect(styled(meta, {}, true)['--fc-meta-color']).toBe('#8e8a82')
  // The shadow is the accent in decimal: 3C, 2A, 24 are 60, 42, 36.
  expect(styled(meta)['--fc-compose-fab-shadow']).toBe('0 14px 34px rgba(60, 42, 36, 0.36)')
  const radius = (value: string) => styled({ 'friendcircle.page.avatarRadius': value })['--fc-avatar-radius']
  // Large radii end at 30px and negative ones at 0px, while text that is no number gets the usual
  // 6px.
  expect(['12px', '50%', '40', 'abc', '-3'].map(radius)).toEqual(['12px', '30px', '30px', '6px', '0px'])
})

test.each([
  ['request failed: 503', '服务暂时不可用，请稍后再试', '服务暂时不可用，朋友圈美化保存失败，请稍后再试'],
  [
    '网络错误，请重试',
    '网络异常，朋友圈样式加载失败，请稍后再试',
    '网络异常，朋友圈美化保存失败，请稍后再试',
  ],
  ['?', '朋友圈样式加载失败，请稍后再试', '朋友圈美化保存失败，请稍后再试'],
])('says why the look failed: %s', (message, load, save) => {
  const error = new Error(message)
  expect([friendcircleAppearanceErrorText(error), friendcircleAppearanceErrorText(error, 'save')]).toEqual([
    load,
    save,
  ])
})
