/*
 * Checks how a theme's slots reach the document's root element, how the letter icon pack follows
 * the theme's colour, and which colour notations can be read. The first tests go through apply and
 * look at the inline style and the data attributes. The pack test calls letterIconPackCssVars
 * directly and compares finished colours.
 */
import { beforeEach, expect, test } from 'vitest'
import { parseCssColor } from './css-color'
import { letterIconPackCssVars } from './letter-icon-pack'
import { applyResolvedSlotsToDom } from './resolved-slots'

const root = document.documentElement
const value = (property: string) => root.style.getPropertyValue(property)
/**
 * The scheme must be on the root first, because applyResolvedSlotsToDom reads it from there during
 * the call.
 */
const apply = (slots: Record<string, string>, scheme = '') => {
  root.setAttribute('data-color-scheme', scheme)
  applyResolvedSlotsToDom(slots)
}

// The tests share one root element, so inline properties would otherwise carry over. The data
// attributes stay, and each apply sets or removes them anew.
beforeEach(() => root.removeAttribute('style'))

test('a theme colours the document; at night its daylight colours make way', () => {
  const slots = {
    'system.color.bg': '#eee',
    'system.color.primary': '#36f',
    'system.font.size.body': 'large',
    'system.font.family': 'song',
    'system.visual.style': 'neon',
  }
  apply(slots)
  expect(value('--cw-ambient-bg')).toBe('#eee')
  expect(value('--wechat-font-size-bubble')).toBe('17px')
  expect(value('--cw-font-family')).toContain('Songti SC')
  expect(root.dataset).toMatchObject({ themeStyle: 'neon', cwIconFamily: 'original' })

  // The same slots over the daylight result: the background has to be taken away, not just left
  // unset, while the primary colour holds in both schemes.
  apply(slots, 'dark')
  expect(value('--cw-ambient-bg')).toBe('')
  expect(value('--app-primary')).toBe('#36f')

  // Step names are matched by case, so 'Large' sets no size.
  apply({ 'system.font.size.body': 'Large', 'system.font.family': 'privateChat' })
  expect(value('--wechat-font-size-bubble')).toBe('')
  expect(value('--cw-font-family'), 'a font that is still on its way').toMatch(/^"CwNunito"/)

  // An empty theme clears everything but the font, which falls back to the default stack.
  apply({})
  expect(root.getAttribute('style')).toMatch(/^--cw-font-family:[^;]*;?$/)
  expect(root.dataset.themeStyle).toBeUndefined()
})

test('the letter look brings its icon pack, also when its name is written otherwise', () => {
  // The attribute keeps the name as written, spaces included; only the family is found by a looser
  // match.
  apply({ 'system.visual.style': ' Letter ', 'system.color.primary': '#FEE500' })
  expect(root.dataset).toMatchObject({ themeStyle: ' Letter ', cwIconFamily: 'letter' })
  expect(value('--cw-pack-icon-radius')).toBe('23.5%')
  // Named colours aren't parsed, so no pack is made and the radius of the previous one must
  // vanish, though the family remains 'letter'.
  apply({ 'system.visual.style': 'letter', 'system.color.primary': 'red' })
  expect(root.dataset.cwIconFamily).toBe('letter')
  expect(value('--cw-pack-icon-radius')).toBe('')
})

test('the icon pack takes the colour of the theme', () => {
  const pack = (primary: string, text: string, scheme = 'light') => {
    const vars = letterIconPackCssVars({ style: 'letter', scheme, primary, text }) ?? {}
    const { '--cw-pack-icon-chat-end': chat, '--cw-pack-icon-ink': ink } = vars
    return [chat, ink]
  }
  const drawn = ['rgba(255, 246, 196, 0.54)', 'rgba(112, 90, 76, 1)']
  expect(pack('rgb(254, 229, 0)', '')).toEqual(drawn)
  expect(pack('#FE5', '')).not.toEqual(drawn)
  // The chat colour is white with 22% of the blue; the ink is the brown with 18% of it, darkened
  // and lightened again.
  expect(pack('#3366FF', '#1E1A18')).toEqual(['rgba(210, 221, 255, 0.54)', 'rgba(98, 92, 107, 1)'])
  expect(pack('#3366FF', '', 'dark')[0]).toBe('rgba(46, 68, 137, 0.88)')
  expect(pack('#827E7E', '')[0], 'nearly grey').toBe('rgba(227, 227, 227, 0.54)')
  // Light words on a white ground darken the icon by 8%, from 255 to 235; the dark words below
  // leave it white.
  expect(pack('#FFFFFF', '#F0F0F0')[0], 'light words').toBe('rgba(235, 235, 235, 0.54)')
  expect(pack('#FFFFFF', '#111111')[0]).toBe('rgba(255, 255, 255, 0.54)')
})

// Short hex doubles each digit, so A becomes AA, or 170. Opacity is read but left out of the
// result, fractions are kept, and a channel above 255 or a colour name gives null.
test.each([
  [' #AbC ', { r: 170, g: 187, b: 204 }],
  ['#11223344', { r: 17, g: 34, b: 51 }],
  ['RGBA( 1.5 , 2 , 3 / 40% )', { r: 1.5, g: 2, b: 3 }],
  ['rgb(1 2 3)', { r: 1, g: 2, b: 3 }],
  ['rgb(1, 2, 256)', null],
  ['rgb(1.2.3, 2, 3)', null],
  ['#12345', null],
  ['teal', null],
])('reads the colour %s', (text, color) => {
  expect(parseCssColor(text)).toEqual(color)
})
