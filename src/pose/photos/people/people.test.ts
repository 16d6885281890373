/*
 * Checks by table how heights are read and how a new photo key joins a list.
 */
import { expect, test } from 'vitest'
import { parseHostHeight } from './host-profile'
import { mergeReferenceKeys } from './merge-reference-keys'

// '2米' gives 2, which is raised to 140; 230 is lowered to 200; '一米八' has no digits and falls back
// to 165.
test.each([
  ['180cm', 180],
  ['2米', 140],
  ['170.5', 170],
  [230, 200],
  ['一米八', 165],
  [undefined, 165],
])('a height of %s is %i', (value, height) => {
  expect(parseHostHeight(value, 165)).toBe(height)
})

// Each letter is a key and n is the new one.
test.each([
  ['has room', 'ab', 4, 'a', 'nab'],
  ['has it already', 'anb', 3, 'a', 'nab'],
  ['is full: only the one shown makes room', 'abc', 3, 'b', 'nac'],
  ['is full, none is shown', 'abc', 3, '', 'nab'],
  ['takes none', '', 0, '', ''],
])('a new photo in a list that %s', (_name, keys, photoMax, shownKey, merged) => {
  expect(mergeReferenceKeys({ keys: [...keys], photoMax, shownKey }, 'n').join('')).toBe(merged)
})
