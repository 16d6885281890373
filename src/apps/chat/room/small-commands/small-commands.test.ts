/*
 * Tables of messages for the matcher and of topics for the two topic functions, with results that
 * follow from the real command table.
 */
import { expect, test } from 'vitest'
import { suppressionTermsOf, validateTopicTerm } from './forbidden-topics'
import { matchSmallCommand } from './match-small-command'

// Exact commands take no extra particle, so 给我打语音吧 invokes nothing, while the phrases for food are
// found inside a longer line.
test.each([
  ['给我打语音。', 'voice_call_request'],
  ['给我打语音吧', undefined],
  ['\n  发语音 \n别的', 'voice_request'],
  ['我饿了！', 'tarvo_takeout'],
  ['“给我点外卖吧~”', 'tarvo_takeout'],
  ['我不饿', undefined],
  ['不是 我饿了', undefined],
  // Begins like a topic to be left alone.
  ['别说我饿了', 'memory_suppression'],
  ['不要发语音了', 'voice_disable'],
  ['', undefined],
])('the text "%s" invokes %s', (text, id) => expect(matchSmallCommand(text)?.id).toBe(id))

// 他 is too generic alone but fine as part of 他前任. A sixth topic is cut off, and a tail of 155
// characters yields none.
test.each([
  ['不要提 工作、考试、工作', ['工作', '考试']],
  ['不要再提他前任吧。', ['他前任']],
  ['不要再提这个', []],
  ['别说 一/二/三/四/五/六', ['一', '二', '三', '四', '五']],
  [`不要再提${'长'.repeat(155)}`, []],
  ['我想提工作', []],
])('the topics of "%s"', (text, terms) => expect(suppressionTermsOf(text)).toEqual(terms))

test.each([
  [' 前任啦！ ', '前任'],
  ['工作、', '工作'],
  ['工作 考试', '一次只发一个话题'],
  ['那些事情', '换个更具体的话题'],
  ['  ', '写下具体话题'],
  ['长'.repeat(31), '话题太长了，精简一点'],
])('the topic "%s" gives %s', (input, answer) => {
  const topic = validateTopicTerm(input)
  expect(topic.ok ? topic.term : topic.errorText).toBe(answer)
})
