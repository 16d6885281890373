import { expect, test } from 'vitest'
import type { CharacterRecord } from './domains/characters'
import { writeReply } from './writer'

const linxia = { manner: 'linxia', structuredProfile: {} } as unknown as CharacterRecord

test('a character answers what was said and remembers what it was told', () => {
  const said = ['我叫小满', '我喜欢桂花米酒', '我叫什么？']
  expect(writeReply(linxia, { said, answered: [] }).join()).toContain('小满')
  expect(writeReply(linxia, { said: [...said, '你还记得吗'], answered: [] }).join()).toContain('桂花米酒')
  const forbidden = [...said, '不要再提桂花', '你还记得吗']
  expect(writeReply(linxia, { said: forbidden, answered: [] }).join()).not.toContain('桂花')
  expect(writeReply(linxia, { said: ['今天去了海边'], answered: [] })[0]).toContain('今天去了海边')
})

test("it doesn't say the same thing twice while it has something else to say", () => {
  const first = writeReply(linxia, { said: ['好累'], answered: [] })
  expect(writeReply(linxia, { said: ['好累', '真的好累'], answered: first })).not.toEqual(first)
})
