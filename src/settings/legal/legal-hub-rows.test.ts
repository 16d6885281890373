/*
 * Checks which rows come for a given set of shown settings, including the row that needs none and
 * the one that two settings can bring.
 */
import { expect, test } from 'vitest'
import { legalHubRows } from './legal-hub-rows'

test.each([
  [[], ['AI水印说明']],
  [['legal-privacy'], ['隐私政策', '大模型服务数据处理须知', 'AI水印说明']],
  [
    ['legal-llm-data-processing', 'legal-sdk-inventory'],
    ['大模型服务数据处理须知', 'AI水印说明', '第三方 SDK 清单'],
  ],
])('the server that shows %j gets the rows %j', (settingIds: string[], titles) => {
  expect(legalHubRows((id) => settingIds.includes(id)).map(({ title }) => title)).toEqual(titles)
})
