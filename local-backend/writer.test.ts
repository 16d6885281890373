/*
 * Checks what writeReply and openingOf choose from the real TALKS lines: memory, repetition,
 * comfort, silence and translation. The whole history goes in with each call as plain arrays, so
 * no test depends on another. Where the hour or the day matters, now is fixed.
 */
import { expect, test } from 'vitest'
import type { CharacterRecord } from './domains/characters'
import { answersIn } from './people/talk/talk'
import { TALKS } from './people/talk/talks'
import { translateToChinese } from './people/translator'
import { openingOf, writeReply } from './writer'

/**
 * The cast stands for a full record. The manner picks the talk directly, but structuredProfile
 * must still be an object, since the writer reads fields from it.
 */
const linxia = { manner: 'linxia', structuredProfile: {} } as unknown as CharacterRecord

test('a character answers what was said and remembers what it was told', () => {
  const said = ['我叫小满', '我喜欢桂花米酒', '我叫什么？']
  expect(writeReply(linxia, { said, answered: [] }).join()).toContain('小满')
  expect(writeReply(linxia, { said: [...said, '你还记得吗'], answered: [] }).join()).toContain('桂花米酒')
  // The forbidden word is shorter than the fact told earlier, so the fact has to go when it merely
  // contains the word.
  const forbidden = [...said, '不要再提桂花', '你还记得吗']
  expect(writeReply(linxia, { said: forbidden, answered: [] }).join()).not.toContain('桂花')
})

test("it doesn't say the same thing twice while it has something else to say", () => {
  const first = writeReply(linxia, { said: ['好累'], answered: [] })
  expect(writeReply(linxia, { said: ['好累', '真的好累'], answered: first })).not.toEqual(first)
})

test('an evening of talk repeats nothing and quotes nothing', () => {
  const texts = [
    '今天去了海边',
    '海水好冷',
    '你在干嘛',
    '嗯',
    '哈哈哈',
    '火锅还是烧烤',
    '几点了',
    '你呢',
    '后来就回家了',
  ]
  const said: string[] = []
  const answered: string[] = []
  // Forty turns over nine texts bring each text back at least four times. The minute moves with
  // the turn, so the question for the time, at turns 6, 15, 24 and 33, has a new true answer each
  // time.
  for (let at = 0; at < 40; at++) {
    said.push(texts[at % texts.length]!)
    const bubbles = writeReply(linxia, { said, answered, now: new Date(2026, 0, 1, 20, at) })
    expect(bubbles.filter((bubble) => answered.includes(bubble))).toEqual([])
    expect(bubbles.join()).not.toContain('今天去了海边')
    answered.push(...bubbles)
  }
})

test.each([
  ['火锅还是烧烤', /火锅|烧烤/],
  ['几点了', /20:05/],
  ['你还记得我说过什么吗', /没听你说过|真不记得/],
])('%s is answered', (text, answer) => {
  const now = new Date(2026, 0, 1, 20, 5)
  expect(writeReply(linxia, { said: [text], answered: [], now }).join()).toMatch(answer)
})

test('what was asked is heard, and what is begun goes on', () => {
  const asked = ['吃了，馄饨，加了很多醋', '你呢？']
  expect(writeReply(linxia, { said: ['没吃'], answered: asked }).join()).toContain('去吃点热的')
  // Just the second line of the story is handed over, because the writer finds its place from the
  // last line answered.
  const [, second] = ['从前有一盏路灯，它以为月亮是它妈妈', '有一天停电了，月亮照在它身上，照了整整一夜']
  expect(writeReply(linxia, { said: ['后来呢'], answered: [second!] }).join()).toContain('再也不逞强')
})

test('somebody who is down gets no jokes, and is asked the day after how it went', () => {
  const said = ['我和男朋友分手了', '他说我太粘人', '为什么总是我']
  // These are the lines before blanks are filled, so the reply must equal one of them bubble for
  // bubble.
  const comfort = answersIn(TALKS.linxia!.listen).map(({ bubbles }) => bubbles)
  expect(comfort).toContainEqual(writeReply(linxia, { said, answered: [] }))

  const now = new Date(2026, 0, 2, 9)
  // Twelve hours before nine in the morning is 21:00 on the day before, which makes the interview
  // yesterday's event.
  const saidAt = [now.getTime() - 12 * 3_600_000, now.getTime()]
  const answer = writeReply(linxia, { said: ['明天要面试', '早'], saidAt, answered: [], now }).join()
  expect(answer).toContain('面试')
})

test('nobody talks on and on to somebody who is silent', () => {
  const now = new Date(2026, 0, 2, 12)
  // One hour is well within the writer's patience of twenty: one further word is allowed after the
  // opening, then nothing.
  const waitingSince = now.getTime() - 3_600_000
  const first = openingOf(linxia, { answered: [], now })
  const second = openingOf(linxia, { answered: first, waitingSince, now })
  expect(second.length).toBeGreaterThan(0)
  expect(openingOf(linxia, { answered: [...first, ...second], waitingSince, now })).toEqual([])
})

test('every foreign sentence has its Chinese', () => {
  const mia = { manner: 'mia', structuredProfile: { common_language: '英语' } } as unknown as CharacterRecord
  const said = ['my name is Ann', 'do you remember my name?']
  expect(translateToChinese(writeReply(mia, { said, answered: [] }).join(' '))).toContain('Ann')
  for (const text of ['hi', 'I am tired', 'haha', 'what are you doing', 'tell me a story', 'hm', 'why?']) {
    // The test takes null for a sentence without a translation.
    expect(translateToChinese(writeReply(mia, { said: [text], answered: [] }).join(' '))).not.toBeNull()
  }
})
