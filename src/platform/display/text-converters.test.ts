/*
 * Loads the real dictionaries and checks characters on which Taiwan and Hong Kong differ: 裡 and 裏,
 * 臺 and 台.
 */
import { expect, it } from 'vitest'
import { loadTextConverters } from './text-converters'

it('writes the characters of each place', async () => {
  const { tw, hk } = await loadTextConverters()
  expect(tw('头发里面，发现台湾')).toBe('頭髮裡面，發現臺灣')
  expect(hk('头发里面，发现台湾')).toBe('頭髮裏面，發現台灣')
})
