/*
 * Checks the order, kind and text of the parts: an unclosed mark stays text, tags match in either
 * case, and a code block inside a thought isn't split off.
 */
import { expect, test } from 'vitest'
import { splitAssistantReply } from './split-assistant-reply'

test.each([
  ['', []],
  [' \n', []],
  ['[thought]a[/thought]', [['thought', 'a']]],
  ['[thought]不闭合', [['text', '[thought]不闭合']]],
  [
    ' 先说 [Thought] 想\n想 [/thought]```HTML\n<b>1</b>\n``` 后说',
    [
      ['text', ' 先说 '],
      ['thought', '想\n想'],
      ['html', '<b>1</b>'],
      ['text', ' 后说'],
    ],
  ],
  ['[thought]```html\nx```[/thought]', [['thought', '```html\nx```']]],
])('%j is split into its parts', (reply, chunks) => {
  expect(splitAssistantReply(reply).map(({ kind, text }) => [kind, text])).toEqual(chunks)
})
