/*
 * Checks which "我" count as the user, then follows one text through grouping, replacing and
 * cutting into pieces.
 */
import { expect, it } from 'vitest'
import { findPronounHits, groupPronounSentences, pronounPieces, replacePronounHits } from './pronoun-hits'

const kinds = (text: string) => findPronounHits(text).map(({ kind }) => kind)

it.each([
  ['我们住在镇上。', []],
  ['他向来我行我素。', []],
  ['他说我很好。', []],
  ['这就是我', ['wo']],
  ['他弄丢了我的伞', ['wode']],
  ['　我喜欢海', ['wo']],
  ['他来了；我走了', ['wo']],
])('in "%s" speaks of the user: %j', (text, expected) => {
  expect(kinds(text)).toEqual(expected)
})

it('replaces only in the chosen sentences', () => {
  // The middle sentence has no hit and gets no index, so index 1 means 我走了.
  const text = '我的书是我写的。他睡了。\n我走了'
  // The second "我" follows 是.
  expect(groupPronounSentences(text).map((sentence) => [sentence.text, sentence.hits.length])).toEqual([
    ['我的书是我写的。', 2],
    ['我走了', 1],
  ])
  expect(replacePronounHits(text, ' 小林 ', [0])).toBe('小林的书是小林写的。他睡了。\n我走了')
  // A name that contains 我 is refused, so the text comes back unchanged although both sentences
  // are chosen.
  expect(replacePronounHits(text, '我自己', [0, 1])).toBe(text)
  const [first] = groupPronounSentences(text)
  expect(first && pronounPieces(first, '小林').map((piece) => piece.text)).toEqual([
    '小林',
    '的书是',
    '小林',
    '写的。',
  ])
})
