/*
 * Checks the partner form from the server's blocks to the answers that go out, then the limits on
 * characters and pictures.
 */
import { expect, test } from 'vitest'
import {
  buildPartnerAnswers,
  clampToChars,
  imageBlockMaxCount,
  isPartnerFormComplete,
  supportedPartnerBlocks,
} from './partner-blocks'

const image = { objectKey: 'a', url: '/a' }
/**
 * 'video' is no supported type and drops out. A maxCount of 5 is out of range and means 1, so
 * 'one' later yields a bare image and 'more' a list.
 */
const blocks = supportedPartnerBlocks([
  { type: 'copy', text: '你好' },
  { type: 'video' },
  { type: 'input_text', key: 'about', required: true },
  { type: 'input_image', key: 'one', maxCount: 5 },
  { type: 'input_image', key: 'more', maxCount: 3 },
])

test('what is required has to be there; what is empty stays out', () => {
  expect(blocks.map(({ type }) => type)).toEqual(['copy', 'input_text', 'input_image', 'input_image'])
  expect(isPartnerFormComplete(blocks, { about: '  ' })).toBe(false)
  const answers = { about: ' 小红书 ', one: [image], more: [image] }
  expect(isPartnerFormComplete(blocks, answers)).toBe(true)
  expect(buildPartnerAnswers(blocks, answers)).toEqual({ about: '小红书', one: image, more: [image] })
  expect(buildPartnerAnswers(blocks, { about: ' ', one: [] })).toEqual({})
})

test('characters count as people see them; an odd number of pictures means one', () => {
  // Each of these emoji takes two UTF-16 units, so a plain slice to 2 would keep just one.
  expect(clampToChars('😀😀😀', 2)).toBe('😀😀')
  expect([0, 2.5, 2, 5].map((maxCount) => imageBlockMaxCount({ type: 'input_image', maxCount }))).toEqual([
    1, 1, 2, 1,
  ])
})
