/*
 * Draws a selfie of a character. The written profile gives the general looks, a known portrait
 * overrides the face so that both pictures show the same person, and the take number chooses place
 * and held thing.
 */
import {
  drawPersonPhoto,
  type HeldThing,
  type PersonLooks,
  type Place,
} from '../art/person-photo/person-photo'
import type { PortraitStyle } from '../art/portraits'
import type { CharacterRecord } from '../domains/characters'
import { FIRST_FRIENDS } from './first-friends'
import { MARKETPLACE } from './marketplace'
import { looksFromText } from './photo-of'

/** Where they are when they turn the camera round, and what they hold. */
const TAKES: Record<string, [Place, HeldThing][]> = {
  linxia: [
    ['books', 'book'],
    ['plants', 'cup'],
    ['books', 'cat'],
    ['night', 'cup'],
    ['books', 'flowers'],
  ],
  zhouyu: [
    ['hills', 'backpack'],
    ['kitchen', 'bowl'],
    ['hills', 'camera'],
    ['night', 'cup'],
  ],
  mia: [
    ['kitchen', 'bowl'],
    ['kitchen', 'cat'],
    ['studio', 'camera'],
    ['plants', 'cup'],
  ],
}
/**
 * Follows the person's own surroundings when the manner has no takes, which makes four in all.
 */
const ANYWHERE: [Place, HeldThing][] = [
  ['plants', 'cup'],
  ['night', 'cat'],
  ['studio', 'flowers'],
]

/**
 * Translates the portrait's names for a haircut into those of the photo; only 'short' differs.
 */
const CUTS: Record<PortraitStyle['cut'], PersonLooks['cut']> = { long: 'long', short: 'neat', bob: 'bob' }

/** Somebody as their own camera sees them; each take is another place. */
export function drawSelfie(character: CharacterRecord, take: number): string {
  const { displayName, manner = '', structuredProfile: profile } = character
  // `flat` allows for fields that are lists themselves, and `join` turns missing ones into
  // nothing.
  const words = [displayName, profile.occupation, profile.role_summary, profile.appearance].flat().join(' ')
  const looks = looksFromText(words, profile.gender === '男' ? '男' : '女')
  // Found by display name, so a renamed character falls back to the looks from the text.
  const known = [...FIRST_FRIENDS, ...MARKETPLACE].find((each) => each.displayName === displayName)?.portrait
  const takes = TAKES[manner] ?? [[looks.place, looks.holds] as const, ...ANYWHERE]
  // Takes start over at the end: for linxia, 7 % 5 = 2 gives books with the cat. A negative number
  // would find no entry.
  const [place, holds] = takes[take % takes.length]!
  const face = known && { cut: CUTS[known.cut], hair: known.hair, skin: known.skin, top: known.top }
  // Later spreads win, so the order counts: text first, then the known face, and the take's place
  // and thing last.
  return drawPersonPhoto({ ...looks, ...face, ...(known && { hasGlasses: false }), place, holds })
}
