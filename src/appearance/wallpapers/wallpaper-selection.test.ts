/*
 * Checks in a table which cell gets the mark for a selection, against a library of one wallpaper.
 */
import { expect, test } from 'vitest'
import type { Wallpaper } from '../data/theme-records'
import { currentWallpaperId, NO_WALLPAPER, surfaceSelection } from './wallpaper-selection'

const sea = { id: 'sea', imageUrl: '/sea.svg' } as Wallpaper

// Without an id the picture decides: '/sea.svg' finds 'sea', '/x' finds nothing. The last row
// gives null because its source is 'default', not 'scoped'.
test.each([
  ['nothing is chosen', NO_WALLPAPER, false, null],
  ['a wallpaper is chosen', surfaceSelection({ wallpaperId: 'sea', imageUrl: '/sea.svg' }), false, 'sea'],
  ['only its picture is known', surfaceSelection({ wallpaperId: null, imageUrl: '/sea.svg' }), false, 'sea'],
  ['the picture is in no library', surfaceSelection({ wallpaperId: null, imageUrl: '/x' }), false, undefined],
  ['a chat follows the default', surfaceSelection({ wallpaperId: 'sea', imageUrl: '/sea.svg' }), true, null],
])('when %s, that cell is marked and no other', (_case, selection, isChat, marked) => {
  expect(currentWallpaperId(selection, isChat, [sea])).toBe(marked)
})
