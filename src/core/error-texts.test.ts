/*
 * Follows friendlyErrorText through its order of choice: a known fragment, then the fallback, then
 * the failure's own words.
 */
import { expect, it } from 'vitest'
import { friendlyErrorText } from './error-texts'

it('says what went wrong in one sentence', () => {
  // An empty fallback still counts as one and gives '', while undefined leads on to the default
  // sentence. Object.create(null) can't be converted to a string and is treated as an empty
  // message.
  const cases: [error: unknown, fallback: string | undefined, text: string][] = [
    [new Error('refused: SESSION_INVALID now'), '加载失败', '登录状态已失效，请重新登录'],
    ['invalid access token', undefined, '登录状态已失效，请重新登录'],
    [new Error('network timeout'), undefined, '处理时间过长，请重试'],
    ['ws_not_connected', undefined, '网络错误，请重试'],
    ['object_key_not_owned', undefined, '图片不属于当前账号，请重新上传'],
    ['  余额不足 ', undefined, '余额不足'],
    ['token missing', '保存失败', '保存失败'],
    ['other', '', ''],
    [null, undefined, '操作失败，请重试'],
    [Object.create(null), undefined, '操作失败，请重试'],
  ]
  for (const [error, fallback, text] of cases) expect(friendlyErrorText(error, { fallback })).toBe(text)
})
