/*
 * Checks which errors reach the user in their own words and which are replaced by the caller's
 * fallback.
 */
import { expect, test } from 'vitest'
import { wechatErrorText } from './error-text'

test.each([
  ['wechat_conversation_not_found', '会话不存在或已删除'],
  ['内容包含敏感词，请修改后再保存', '内容包含敏感词，请修改后再保存'],
  ['image_summary_failed', '操作失败'],
  ['Bad Gateway', '操作失败'],
  ['unauthorized', '操作失败'],
  [' ', '操作失败'],
])('"%s" is told as "%s"', (message, text) => {
  expect(wechatErrorText(new Error(message), '操作失败')).toBe(text)
})
