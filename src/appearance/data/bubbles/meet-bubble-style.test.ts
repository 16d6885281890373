/*
 * Checks which colours the meet bubbles end up with: at night, with unusable input, and as a
 * gradient. The functions are pure, so the cases share constants but no state.
 */
import { expect, test } from 'vitest'
import {
  meetBubbleCssVars,
  meetBubbleDraftFromValues,
  MEET_BUBBLE_DEFAULT_DRAFT,
  MEET_BUBBLE_KEYS as KEYS,
  resolveMeetBubbleValues,
} from './meet-bubble-style'

const night = { renderWarmNightPeer: true }
const peerOf = (values: Readonly<Record<string, string>>) => [
  values[KEYS.peerBg],
  values[KEYS.peerBgTo],
  values[KEYS.peerText],
]

test('at night the other side turns dark, unless somebody chose its colours', () => {
  expect(peerOf(resolveMeetBubbleValues({}, {}, night))).toEqual(['#33312e', '#2f2d2a', '#ffffff'])
  // White is also the usual colour, so only the customized mark keeps it from turning dark.
  const chosen = { [KEYS.peerBg]: '#ffffff', 'jianmian.bubble.peer.customized': 'true' }
  expect(resolveMeetBubbleValues({}, chosen, night)[KEYS.peerBg]).toBe('#ffffff')
  // Each key is judged alone: the theme's background stays, while the end colour and the text
  // still turn dark.
  expect(peerOf(resolveMeetBubbleValues({ [KEYS.peerBg]: '#DDEEFF' }, {}, night))).toEqual([
    '#DDEEFF',
    '#2f2d2a',
    '#ffffff',
  ])
})

test('what is no colour of six digits counts as none', () => {
  // A colour name and a hex with five digits both fall back to the usual colours.
  const odd = { [KEYS.mineBg]: 'red', [KEYS.mineText]: '#12345' }
  expect(meetBubbleDraftFromValues(odd)).toEqual(MEET_BUBBLE_DEFAULT_DRAFT)
  expect(resolveMeetBubbleValues({}, odd)[KEYS.mineBg]).toBe('#8B5CF6')
})

// The first row differs from the usual colour in letter case only and so gets no gradient
// variable; the last has no end colour and gives a plain fill.
test.each([
  ['#8b5cf6', '#8B5CF6', undefined],
  ['#8B5CF6', '#EC4899', 'linear-gradient(135deg, #8B5CF6, #EC4899)'],
  ['#EC4899', '', '#EC4899'],
])('own bubbles from %s to %s are filled with %s', (from, to, fill) => {
  const vars = meetBubbleCssVars({ [KEYS.mineBg]: from, [KEYS.mineBgTo]: to })
  expect(vars['--jianmian-bubble-mine-bg-gradient']).toBe(fill)
})
