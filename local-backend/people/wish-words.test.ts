/*
 * Runs wishes through `writeWishedPerson` and checks the person as the form would get it, then
 * checks that looks survive being described in words and read back. Both tests rely on the same
 * input giving the same result.
 */
import { expect, test } from 'vitest'
import { describeLooks } from '../art/person-photo/person-photo'
import { checkProfile } from '../templates/check-profile'
import { looksFromText } from './photo-of'
import { writeWishedPerson } from './wish-words'

test.each([
  ['我要一个会做饭的同桌', { occupation: ['厨师'] }],
  ['一个16岁的女高中生', { gender: '女' }],
  ['30岁的温柔医生哥哥', { age: '30', gender: '男', occupation: ['医生'], relationship: '哥哥' }],
  ['和其他人不一样的女朋友', { gender: '女', relationship: '恋人' }],
  ['', {}],
])('"%s" brings an adult whom the form accepts', (wish, expected) => {
  const { profile, parts } = writeWishedPerson(wish)
  expect(profile).toMatchObject(expected)
  expect(Number(profile.age)).toBeGreaterThanOrEqual(18)
  // A second run from the same wish has to agree, so a draw that isn't tied to the wish would show
  // here.
  expect(writeWishedPerson(wish).profile).toEqual(profile)
  // A character's description that says "I" makes the app ask who is meant.
  expect(JSON.stringify([profile, parts])).not.toMatch(/我|Ta/)
  // The result isn't looked at; this line fails the test by throwing.
  checkProfile({ characterType: 'npc', editorTemplateKey: 'ca_tuijian_wish', structuredProfile: profile })
})

test('a photo made anew from the description shows the same hair and clothes', () => {
  for (const words of ['厨师 甲', '书店店员 银发', '医生 乙', '歌手 丙', '律师 丁']) {
    for (const gender of ['女', '男']) {
      const { cut, hair, top } = looksFromText(words, gender)
      const again = looksFromText(describeLooks(looksFromText(words, gender), '她'), gender)
      // The words stand on both sides so that a failure names its case.
      expect([words, again.cut, again.hair, again.top]).toEqual([words, cut, hair, top])
    }
  }
})
