/*
 * Pins down how a letter's style, text and reply options are read from loose metadata, which copy
 * of a letter wins, and how a voice memo is labelled in the list.
 */
import { expect, test } from 'vitest'
import {
  handwrittenLetterPaperBody,
  letterStyleOf,
  normalizeLetterReply,
  pickLetterReplyWithChoice,
} from './handwritten-letter'
import { voiceMemoListLabel } from './voice-memo'

// A known skin decides the tone even against `letterTone`; an unknown one leaves it to
// `letterTone`. `constructor` exists on every plain object and must not pass for a known skin, and
// `sad` is no tone, so `normal` remains.
test.each([
  [{}, 'normal', 'normal_cotton'],
  [{ letterSkinKey: 'romantic_blush', letterTone: 'hostile' }, 'romantic', 'romantic_blush'],
  [{ letterSkinKey: 'new', letterTone: 'rival' }, 'rival', 'new'],
  [{ letterSkinKey: 'constructor', letterTone: 'sad' }, 'normal', 'constructor'],
])('the style of %o', (metadata, tone, skinKey) => {
  expect(letterStyleOf(metadata)).toEqual({ tone, skinKey })
})

test('the words on the envelope are not the letter', () => {
  expect(handwrittenLetterPaperBody({}, ' 拆开看看 ')).toBe('')
  expect(handwrittenLetterPaperBody({}, ' 见字如面 ')).toBe('见字如面')
  expect(handwrittenLetterPaperBody({ paperBody: ' 展信佳 ' }, '已拆开')).toBe('展信佳')
})

test('reply options need a key and a label', () => {
  // Only the first entry survives: the second has no label and the third is no object. Its blocked
  // keys lose the blank and the number.
  const options = [{ key: ' a ', label: ' 好 ', blockedLineKeys: ['x', ' ', 3] }, { key: 'b' }, null]
  expect(normalizeLetterReply({ letterReply: { heading: ' ', options } })).toEqual({
    heading: '回信',
    submitCopy: '',
    options: [{ key: 'a', label: '好', blockedLineKeys: ['x'] }],
    chosenOptionKey: '',
    chosenAt: '',
  })
  expect(normalizeLetterReply({ letterReply: { options: [{ key: 'b' }] } })).toBeNull()
})

test('a choice that reached one copy is not lost to the other', () => {
  const letter = (id: string, chosenOptionKey = '') => ({
    id,
    metadata: { letterReply: { options: [{ key: 'a', label: '好' }], chosenOptionKey } },
  })
  const plain = letter('m')
  const chosen = letter('m', 'a')
  expect(pickLetterReplyWithChoice(plain, chosen)).toBe(chosen)
  expect(pickLetterReplyWithChoice(chosen, plain)).toBe(chosen)
  // Another id means another letter, so its choice doesn't count.
  expect(pickLetterReplyWithChoice(plain, letter('other', 'a'))).toBe(plain)
  expect(pickLetterReplyWithChoice(null, plain)).toBe(plain)
})

test('a memo is unread until it has been listened to', () => {
  // A blank `openedAt` counts as not listened to.
  const memo = (openedAt: string) => ({ messageKind: 'voice_memo', metadata: { openedAt } })
  expect(voiceMemoListLabel(memo(' '))).toBe('[未读][语音留言]')
  expect(voiceMemoListLabel(memo('2026-05-01T10:00:00Z'))).toBe('[语音留言]')
  expect(voiceMemoListLabel({ messageKind: 'voice' })).toBeNull()
})
