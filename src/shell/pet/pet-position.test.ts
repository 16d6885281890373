/*
 * Checks the arithmetic that keeps the pet inside its container, and how its place is stored and
 * read back per user.
 */
import { beforeEach, expect, test } from 'vitest'
import { clampToContainer, defaultTop, readPetPosition, sideOf, storePetPosition } from './pet-position'

beforeEach(() => localStorage.clear())

test('the pet stays clear of the edges and goes to the nearer side', () => {
  // In a length of 800 the range ends at 800 - 48 - 16 = 736; in one of 70 it would end at 6, so
  // the margin of 16 wins.
  expect([-5, 300, 900].map((top) => clampToContainer(top, 800))).toEqual([16, 300, 736])
  expect([clampToContainer(50, 70), defaultTop(70), defaultTop(800)]).toEqual([16, 16, 656])
  // The centre for 170 is 194, left of the middle at 195; for 171 it lies on the middle and goes
  // right.
  expect([sideOf(170, 390), sideOf(171, 390)]).toEqual(['left', 'right'])
})

test('each user has a place of their own; an unreadable one is none', () => {
  storePetPosition('anna', { side: 'left', y: 40 })
  storePetPosition('', { side: 'right', y: 50 })
  expect([readPetPosition('anna'), readPetPosition('')]).toEqual([
    { side: 'left', y: 40 },
    { side: 'right', y: 50 },
  ])
  const readBack = (stored: string) => {
    localStorage.setItem('corvanepet:widget-pos:anna', stored)
    return readPetPosition('anna')
  }
  expect(['{', '{"side":"left"}', '{"side":"up","y":3}'].map(readBack)).toEqual([
    null,
    null,
    { side: 'right', y: 3 },
  ])
})
