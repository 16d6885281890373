/*
 * Checks that trimming and an unknown style name leave the tone of a seed unchanged, and that a
 * blank or missing seed yields null.
 */
import { expect, it } from 'vitest'
import { avatarCardBackground, avatarFaceTone, avatarTintColor, djb2Hash } from './avatar-tones'

it('gives the same seed the same tone in every look', () => {
  expect(djb2Hash('abc')).toBe(193485963)
  const abc = avatarFaceTone(' abc ', 'violet')
  expect(abc).toEqual(avatarFaceTone('abc', ' violet '))
  expect(abc).toMatchObject({
    className: 'avatar-fallback-tone is-dark',
    style: {
      '--af-glow': 'radial-gradient(circle at 50% 0%, rgba(245, 160, 74, 0.22) 0, transparent 70%)',
      '--af-ring': 'none',
    },
  })
  // `toString` exists on each object's prototype, so this fails if the lookup accepts inherited
  // names.
  expect(avatarFaceTone('abc', 'toString')).toEqual(avatarFaceTone('abc', 'cheese'))
  expect(avatarCardBackground('abc')).toBe(
    'linear-gradient(rgba(196, 150, 110, 0.42), rgba(196, 150, 110, 0.42))',
  )
  expect([avatarFaceTone('  '), avatarTintColor(null)]).toEqual([null, null])
})
