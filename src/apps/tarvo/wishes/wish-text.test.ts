/*
 * Checks how chosen words join the text, how much room they leave for it, and how a quote reads as
 * a price.
 */
import { expect, test } from 'vitest'
import { chosenWords, composeWish, textLimit, wishPrice } from './wish-text'

const groups = [
  { label: '口味', words: ['麻辣', '清淡'] },
  { label: '时候', words: ['深夜', '麻辣'] },
]

test('chosen words follow the text unless it says them as words of their own', () => {
  const words = chosenWords(groups, new Set(['深夜', '麻辣']))
  expect(words).toEqual(['麻辣', '深夜'])
  expect(composeWish(' 想吃 麻辣 ', words)).toBe('想吃 麻辣 深夜')
  // 麻辣烫 contains 麻辣 but isn't that word standing alone, so the word is still added.
  expect(composeWish('麻辣烫', words)).toBe('麻辣烫 麻辣 深夜')
  expect(composeWish('', words)).toBe('麻辣 深夜')
})

test('what the words take is taken from the text', () => {
  expect(textLimit('面', [])).toBe(500)
  // 14 + 5 letters and the space between them make 20, one more space parts them from the text:
  // 500 - 21 = 479.
  expect(textLimit('面', ['a'.repeat(14), 'b'.repeat(5)])).toBe(479)
})

test.each([
  [{ kind: 'gold', amountCents: 250 } as const, '2.5Orvil'],
  [{ kind: 'battery', batteryAmount: 2 } as const, '2小电池'],
  [{ kind: 'battery', batteryAmount: 0 } as const, ''],
  [null, ''],
])('%o costs %s', (quote, price) => expect(wishPrice(quote)).toBe(price))
