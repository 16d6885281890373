/*
 * Covers the path from a character's text to elements: splitting into tokens, rendering them, and
 * checking addresses. Most cases mount the component and look at the resulting DOM. The token
 * shortcut and the address check are also called directly, since their exact return values matter.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import CwRichText from './CwRichText.vue'
import { richTextMarkdown, richTextTokens } from './rich-text-markdown'
import { safeRichTextUrl } from './safe-rich-text-url'

const render = (content: string) => mount(CwRichText, { props: { content } })

// The opening tag alone decides the type, so a thought closed as a dialogue stays a thought. Marks
// inside are still read, which is why the asterisks are gone from the first text.
test.each([
  ['[thought]好像*等了*很久[/thought]', '.cw-rt-thought', '好像等了很久'],
  ['[DIALOGUE] 你来了 [/DIALOQUE]', '.cw-rt-dialogue', '你来了'],
  ['[thought]还好[/dialogue]', '.cw-rt-thought', '还好'],
  ['[user-choice]推门进去[/user_choice]', '.cw-rt-user-choice', '推门进去'],
])('%s', (content, selector, text) => {
  expect(render(content).get(selector).text()).toBe(text)
})

// An unclosed tag doesn't match, strikethrough is switched off, and HTML is put out as text, so
// each string comes back character for character.
test.each([
  '[thought]没有说完',
  '~~不划掉~~',
  '说 <b>粗</b> 话',
  '<img src=x onerror=alert(1)>',
  '<script>alert(1)</script>',
  'Tom & Jerry &amp; "friends"',
])('%s stays as it is written', (content) => {
  const text = render(content)
  expect(text.text()).toBe(content)
  expect(text.find('b, img, script, del').exists()).toBe(false)
})

test('Markdown becomes elements, with the line breaks of the text', () => {
  const text = render('一\n二\n\n1. 三\n   - 四\n\n|a|b|\n|-|-|\n|c|`d`|')
  expect(text.get('p').findAll('br')).toHaveLength(1)
  expect(text.get('ol ul li').text()).toBe('四')
  expect(text.get('tbody td .cw-rt-codespan').text()).toBe('d')
  expect(render('').get('.cw-rich-text').element.childElementCount).toBe(0)
})

// The first three take the shortcut. The others go to the lexer because of a leading digit, a dot,
// or an outer space that trim would remove.
test.each([
  '店里刚到了一箱旧诗集，我先替你留了一本',
  'Really?! "Yes" (I think), it\'s $5 / 100% {ok}; 好 ^',
  '! 嗯　对  两个空格 😀',
  '3) 三',
  '去 www.example.com',
  '　空格',
])('%s is read alike with and without the short way for plain lines', (content) => {
  // The trip through JSON drops undefined fields and the extra links property that the lexer hangs
  // on its array.
  expect(JSON.parse(JSON.stringify(richTextTokens(content)))).toEqual(
    JSON.parse(JSON.stringify(richTextMarkdown.lexer(content))),
  )
})

// Whether the lexer gives up or the renderer reaches its depth limit, the rest must appear as
// written text.
test.each(['> ', '- '])('thousands of nested "%s" are still shown', (opener) => {
  expect(render(`${opener.repeat(4000)}雨`).text()).toContain('雨')
})

test('links open apart from the page; one that would run something leads nowhere', () => {
  const [good, bad] = render('[a](https://example.com/b) [c](<java\tscript:alert(1)>)').findAll('a')
  expect(good!.attributes()).toMatchObject({
    href: 'https://example.com/b',
    target: '_blank',
    rel: 'noopener noreferrer',
  })
  expect(bad!.attributes('href')).toBe('#')
})

// An accepted address comes back trimmed but otherwise unchanged, so a relative path stays
// relative. Schemes off the list and addresses that don't parse both give "#".
test.each([
  [' https://example.com/a?b=c ', 'https://example.com/a?b=c'],
  ['/media/photo.jpg', '/media/photo.jpg'],
  ['mailto:a@example.com', 'mailto:a@example.com'],
  ['javascript:alert(1)', '#'],
  ['java\tscript:alert(1)', '#'],
  ['\u0001 JavaScript\n:alert(1)', '#'],
  ['  DATA:text/html,x', '#'],
  ['vbscript:x', '#'],
  ['intent://x#Intent;end', '#'],
  ['https://[', '#'],
])('address %j', (url, safe) => {
  expect(safeRichTextUrl(url)).toBe(safe)
})
