/*
 * Checks that the styles of a whole page can be confined to one element, and that filling such an
 * element gives a single clean copy of the page.
 */
import { expect, it } from 'vitest'
import pageText from './coupleselfie'
import { fillCoupleSelfieRoot } from './fill-couple-selfie-root'
import { scopeSelectorList, scopeStyleSheet } from './scope-style-sheet'

// The page's `html` and `body` both become the one root, so `html.theme-film body` shrinks to a
// single compound selector. The last row shows that commas in brackets do not split a list and
// that a trailing comma adds no empty selector.
it.each([
  [':root', '.coupleselfie-root'],
  ['html, body', '.coupleselfie-root, .coupleselfie-root'],
  ['html.theme-film body', '.coupleselfie-root.theme-film'],
  ['html.theme-dezaz.dezaz-night .controls', '.coupleselfie-root.theme-dezaz.dezaz-night .controls'],
  ['html:not(.theme-dezaz) #dock-grab', '.coupleselfie-root:not(.theme-dezaz) #dock-grab'],
  ['html[data-scene-ready] #boot-splash', '.coupleselfie-root[data-scene-ready] #boot-splash'],
  ['.toast.visible', '.coupleselfie-root .toast.visible'],
  ['*::before', '.coupleselfie-root *::before'],
  [
    '/* a, b */ .a:not(.b, .c), [title="x, y"], ',
    '.coupleselfie-root .a:not(.b, .c), .coupleselfie-root [title="x, y"]',
  ],
])('scopes %s', (selector, scoped) => {
  expect(scopeSelectorList(selector)).toBe(scoped)
})

// The braces in the string and in the comment do not count. `.h` is never closed, so the text from
// there on comes out unscoped.
it('keeps queries, frames and strings, and lets malformed text through', () => {
  expect(
    scopeStyleSheet(
      '@media (x) { .a { b: "}" } } @keyframes spin { to { c: d } } .e { /* } */ f: g } .h { i: j',
    ),
  ).toBe(
    '@media (x) {.coupleselfie-root .a{ b: "}" } } @keyframes spin { to { c: d } }.coupleselfie-root .e{ /* } */ f: g } .h { i: j',
  )
})

it('fills a root with one page, every id once, and nothing that runs', () => {
  const root = document.createElement('div')
  fillCoupleSelfieRoot(root, pageText.replace('<body>', '<body><script>boom()</script>'))
  // The second fill replaces the first; if it added to it, the ids would appear twice.
  fillCoupleSelfieRoot(root, pageText)
  const ids = [...root.querySelectorAll('[id]')].map(({ id }) => id)
  expect(new Set(ids).size).toBe(ids.length)
  expect(root.querySelectorAll(':scope > style')).toHaveLength(2)
  expect(root.querySelectorAll('script')).toHaveLength(0)
  expect([...root.querySelectorAll<HTMLElement>('.camera-tab')].map((tab) => tab.dataset.sheet)).toEqual([
    'people',
    'poses',
    'props',
    'labels',
  ])
  // An empty page still leaves the two style elements.
  fillCoupleSelfieRoot(root, '')
  expect(root.childElementCount).toBe(2)
})
