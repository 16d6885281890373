/*
 * Pins the colours worked out for paper, lines and tape to fixed hex values, so a change to the
 * mixing numbers shows up here.
 */
import { expect, test } from 'vitest'
import { adaptCollectColor } from './collect-colors'
import { collectPageStyleVars } from './page-styles'

test.each([
  ['#FAF8F4', '#D5D4D1', '#6E6C68', '#979591'],
  ['#FFF9E8', '#D9D4C7', '#777160', '#9F9988'],
  ['#F8EEE9', '#D4CCC8', '#736964', '#9B918C'],
  ['#EEF4ED', '#CCD1CB', '#696F68', '#919790'],
  ['#EDF3F8', '#CBD0D4', '#666C71', '#8E9499'],
  ['#F4EFF8', '#D1CDD4', '#6C6770', '#948F98'],
])('paper of %s by day and by night', (color, lines, darkPaper, darkLines) => {
  const look = (scheme: 'light' | 'dark') => {
    // Goes in as lower case and is expected in upper case, which covers the normalising too.
    const vars = collectPageStyleVars('lined', color.toLowerCase(), scheme)
    return [vars['--collect-page-paper'], vars['--collect-page-pattern']]
  }
  expect([look('light'), look('dark')]).toEqual([
    [color, lines],
    [darkPaper, darkLines],
  ])
})

test('tape keeps its colour by day, and dark tape always', () => {
  expect(adaptCollectColor('#E8D8C2', 'dark', 'tape')).toBe('#A38966')
  expect(adaptCollectColor('#e8d8c2', 'light', 'tape')).toBe('#e8d8c2')
  // Its lightness is about 0.13, far below the 0.62 from which tape is darkened.
  expect(adaptCollectColor('#332211', 'dark', 'tape')).toBe('#332211')
})
