/*
 * Runs messages of several kinds through `quotePreviewOf`. The long text is 119 characters and an
 * emoji of two UTF-16 units, so the limit of 120 falls inside the emoji, which is then dropped
 * whole.
 */
import { expect, test } from 'vitest'
import { fakeMessage } from '../../data/fake-chat'
import { quotePreviewOf } from './quote-preview'

test.each([
  ['a text', { body: ' 晚上吃什么 ' }, '晚上吃什么'],
  ['a long text that would end in half an emoji', { body: `${'字'.repeat(119)}🍜` }, '字'.repeat(119)],
  ['an answer', { body: '火锅', metadata: { quotedPreview: '晚上吃什么' } }, '晚上吃什么'],
  ['a voice memo', { messageKind: 'voice_memo' }, '[语音留言]'],
  [
    'a photo with its description',
    { messageKind: 'image', metadata: { imageGenerateStatus: 'x' } },
    '[图片]',
  ],
  ['a silent voice message', { messageKind: 'voice', body: '' }, '[语音]'],
])('%s is quoted in short', (_what, message, preview) => {
  expect(quotePreviewOf(fakeMessage(1, message))).toBe(preview)
})
