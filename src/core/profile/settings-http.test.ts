/*
 * Checks the sentence and code made from a refused settings request: the server's message wins
 * over its error code, and an empty answer leaves just the status.
 */
import { expect, test } from 'vitest'
import { settingsHttpError } from './settings-http'

test.each([
  [{ error: 'forbidden' }, '保存失败：HTTP 403（forbidden）', 'forbidden'],
  [{ error: 'quiet_hours', message: '时间不对' }, '保存失败：HTTP 403（时间不对）', 'quiet_hours'],
  [{}, '保存失败：HTTP 403', undefined],
])('a refusal with %o is told as %s', (fields, message, code) => {
  const error = settingsHttpError({ status: 403, fields }, '保存失败')
  expect([error.message, error.code]).toEqual([message, code])
})
