/*
 * Checks how stored appearance values become a chat look, and how a look becomes CSS values.
 * Inputs and expectations are written under short names, and one helper turns them into storage
 * keys. The two tables feed theme and user values to the resolver; the later tests go through a
 * layout change and back, the CSS properties, and the arithmetic of corners.
 */
import { expect, test } from 'vitest'
import { opacityToTransparencyPercent, transparencyPercentToOpacity } from './appearance-numbers'
import { callAvatarRingRadius, momentRingRadius, scaledAvatarRadius } from './avatar-shape'
import { translucentTint } from './bubble-colors'
import { defaultWechatBubbleValues, parseBubbleThemePack, switchBubbleLayout } from './bubble-theme-pack'
import { resolveWechatAppearance, WECHAT_APPEARANCE_KEYS as K } from './wechat-appearance'
import { wechatAppearanceCssVars } from './wechat-appearance-css'

// Each row holds a title, the user's own values, the theme's values and the part of the result
// that matters. The colour 'white' isn't hex, so it counts as not chosen and the theme's colour
// shows.
test.each([
  ['nothing chosen', {}, {}, { layout: 'classic', radius: '18px', padding: '10px', mineName: '' }],
  ['only a layout', { layout: 'wechat' }, {}, { radius: '6px', padding: '8px', mineBg: '#FEE500' }],
  ['a colour by name', { peerBg: 'white' }, { peerBg: '#E0F0FF' }, { peerBg: '#E0F0FF' }],
  ['a radius from the theme', {}, { radius: '10px' }, { radius: '18px' }],
  ['a radius too large', { radius: '30px' }, {}, { radius: '22px' }],
  ['a radius too small', { radius: '3' }, {}, { radius: '4px' }],
  ['no radius at all', { radius: 'abc' }, {}, { radius: '18px' }],
  ['a faint fill', { fillOpacity: '0.3' }, {}, { fillOpacity: '0.45' }],
  ['half a fill', { fillOpacity: '0.5' }, {}, { fillOpacity: '0.50' }],
  ['more than a full fill', { fillOpacity: '2' }, {}, { fillOpacity: '1' }],
  [
    'round avatars',
    { avatarRadius: '50%', avatarSize: '100' },
    {},
    { avatarRadius: '30px', avatarSize: '60px' },
  ],
] as const)('the look with %s', (_name, own, themed, expected) => {
  // The resolver takes the theme first, while the rows list the user's values first. A partial
  // match lets a row name only the parts it is about.
  expect(resolveWechatAppearance(stored(themed), stored(own))).toMatchObject(stored(expected))
})

test.each([
  ['usual white', {}, {}, '#33312e', '#ffffff'],
  ['white that nobody chose', { peerBg: '#ffffff' }, {}, '#33312e', '#ffffff'],
  ['white that was chosen', { peerBg: '#ffffff', customized: 'true' }, {}, '#ffffff', '#191919'],
  ['a colour of the theme', {}, { peerBg: '#E0F0FF' }, '#E0F0FF', '#191919'],
])('at night, bubbles in %s', (_name, { customized, ...own }: Look, themed, peerBg, peerText) => {
  // The flag has no entry in the key table, so it is split off before `stored` and added under its
  // full key. A row without it adds nothing.
  const values = { ...stored(own), ...(customized && { 'wechat.bubble.peer.customized': customized }) }
  const look = resolveWechatAppearance(stored(themed), values, { renderWarmNightPeer: true })
  // Background and text are compared as a pair, because the text colour has to suit the bubble
  // that is shown.
  expect([look[K.peerBg], look[K.peerText]]).toEqual([peerBg, peerText])
})

test('a layout that was left comes back as it was', () => {
  // Two colours differ from the usual ones, so merely restoring the defaults would not pass.
  const mine = { ...defaultWechatBubbleValues(), ...stored({ mineBg: '#123456', momentRing: '#ABCDEF' }) }
  const sms = switchBubbleLayout(mine, 'sms')
  expect(sms).toMatchObject(stored({ mineBg: '#007AFF', mineText: '#FFFFFF', radius: '18px' }))
  const back = switchBubbleLayout(sms, 'classic')
  expect(back).toMatchObject(mine)
  // Coming back takes the classic look out of the pack and leaves the one just left, so only 'sms'
  // remains.
  expect(Object.keys(parseBubbleThemePack(back[K.themePack]))).toEqual(['sms'])
  // Valid JSON that is a list and text that is no JSON both count as an empty pack instead of
  // throwing.
  expect([parseBubbleThemePack('[1]'), parseBubbleThemePack('{')]).toEqual([{}, {}])
})

test('the styles of a look', () => {
  const look = { mineBg: '#FEE500', mineBgTo: '#FF8FAB', fillOpacity: '0.8', momentRing: '#FEE500' }
  // The whole result is compared, so a look without peer colours must give no peer properties.
  // #FEE500 reads as 254, 229, 0.
  expect(wechatAppearanceCssVars(stored({ ...look, momentRingSize: '4px' }))).toEqual({
    '--wechat-bubble-mine-bg': '#FEE500',
    '--wechat-bubble-mine-fill': 'rgba(254, 229, 0, 0.8)',
    '--wechat-bubble-mine-bg-gradient': 'linear-gradient(135deg, #FEE500, #FF8FAB)',
    '--wechat-bubble-mine-fill-gradient':
      'linear-gradient(135deg, rgba(254, 229, 0, 0.8), rgba(255, 143, 171, 0.8))',
    '--wechat-bubble-fill-opacity': '0.80',
    '--wechat-moment-ring-edge': 'rgba(254, 229, 0, 0.45)',
    '--wechat-moment-ring-start': 'rgba(255, 243, 140, 0.32)',
    '--wechat-moment-ring-core': 'rgba(254, 229, 0, 0.18)',
    '--wechat-moment-ring-size': '4px',
    '--wechat-moment-ring-stroke': '1.5px',
    '--wechat-moment-ring-blur': '12px',
  })
  expect(translucentTint('')).toBe('rgba(255, 244, 148, 0.52)')
  // Transparency is the rest up to 100: 100 - 45 = 55, and 20 percent leaves 0.8.
  expect([opacityToTransparencyPercent(0.45), transparencyPercentToOpacity(20)]).toEqual([55, 0.8])
})

test('corners of avatars and of the rings around them', () => {
  // A 2px ring around a 4px corner needs 6px. For a 40px avatar, 30px is beyond half the side, so
  // it is a circle.
  expect([momentRingRadius(40, '30px', 2), momentRingRadius(40, '4px', 2)]).toEqual(['50%', '6px'])
  // From 40px to 100px the corner grows 2.5 times, so 4px becomes 10px; 20px is half the side and
  // gives a circle.
  expect([scaledAvatarRadius('40px', '4px', 100), scaledAvatarRadius('40px', '20px', 100)]).toEqual([
    '10px',
    '50%',
  ])
  // 17.6 is 10 × 116 / 100 + 6.
  expect([callAvatarRingRadius(116, 6, 100, '10px'), callAvatarRingRadius(116, 6, 100, '50%')]).toEqual([
    '17.6px',
    '50%',
  ])
})

type Look = Partial<Record<keyof typeof K | 'customized', string>>

function stored(look: Look): Record<string, string> {
  return Object.fromEntries(Object.entries(look).map(([name, value]) => [K[name as keyof typeof K], value]))
}
