/*
 * Pins down which failures keep their own words and which give way to a known text or the
 * fallback.
 */
import { expect, test } from 'vitest'
import { errorSentence } from './error-sentence'

// A cause in brackets survives only if it is meant for people: 时间不对 is kept, internal_error
// becomes a request to try again.
test.each([
  [new Error('GET /v1/themes/1 failed: 500 {"a":"错"}'), '加载失败'],
  [new TypeError('Failed to fetch'), '加载失败'],
  [new Error('角色不存在'), '角色不存在'],
  [new Error('session_invalid'), '登录状态已失效，请重新登录'],
  [new Error('加载设置失败：HTTP 500（internal_error）'), '加载设置失败，请重试'],
  [new Error('保存设置失败：HTTP 403（时间不对）'), '保存设置失败：时间不对'],
  [new Error('HTTP 403: 时间不对'), '时间不对'],
  [new Error('HTTP 500: internal_error'), '加载失败'],
  [undefined, '加载失败'],
])('%s is said as “%s”', (error, text) => expect(errorSentence(error, '加载失败')).toBe(text))
