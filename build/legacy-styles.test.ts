/*
 * Runs small stylesheets through the plugin and compares the rules it hands to its callback, where
 * an empty string stands for a stylesheet that needs none.
 */
import postcss from 'postcss'
import { expect, it } from 'vitest'
import { collectLegacyRules } from './legacy-styles'

const phone = (lack: string) => `:root[data-cw-platform='android'][data-cw-${lack}='true']`

// In `gap: 4px 8px` the row gap comes first, hence 4px at the bottom and 8px at the right. The
// ratio 4 / 5 turns into 5 / 4 = 125%, since padding in percent is measured by the width.
it.each([
  ['.a { display: flex; gap: 8px }', `${phone('no-flex-gap')} .a > * + * { margin-left: 8px }`],
  [
    '.a, .b { display: flex; flex-direction: column; gap: var(--x, 4px) 2px }',
    `${phone('no-flex-gap')} .a > * + *, ${phone('no-flex-gap')} .b > * + * { margin-top: var(--x, 4px) }`,
  ],
  [
    '.a { display: inline-flex; flex-wrap: wrap; gap: 4px 8px }',
    `${phone('no-flex-gap')} .a > * { margin-right: 8px; margin-bottom: 4px }`,
  ],
  ['.a { display: grid; gap: 8px }', ''],
  [
    '.a { aspect-ratio: 4 / 5 }',
    `${phone('no-ratio')} .a::before { content: ''; padding-top: 125%; float: left }`,
  ],
  ['.a { aspect-ratio: 1; height: 20px }', ''],
  [
    '.a { translate: -50% calc(1px + 2px); rotate: 3deg }',
    `${phone('no-translate')} .a { transform: translate(-50%, calc(1px + 2px)) rotate(3deg) }`,
  ],
  [
    '@media (width > 1px) { .a { height: calc(100dvh - 2px) } }',
    `@media (width > 1px) { ${phone('no-dvh')} .a { height: calc(100vh - 2px) } }`,
  ],
])('%s', async (css, expected) => {
  let kept = ''
  await postcss([collectLegacyRules((_, rules) => (kept = rules))]).process(css, { from: 'a.css' })
  expect(kept).toBe(expected)
})
