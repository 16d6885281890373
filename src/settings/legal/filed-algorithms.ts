/*
 * Pairs each algorithm name with the filing number at the same position, so both lists must keep
 * the same order.
 */
import { BRAND_ALGORITHM_FILING_NUMBERS } from '@/platform/operator-info'

export interface FiledAlgorithmEntry {
  sectionTitle: string
  algorithmName: string
  filingNumber: string
}

const NAMES = [
  '达摩院交互式多能型合成算法',
  '智谱交互式内容生成算法',
  'DeepSeek大语言模型算法',
  '豆包企业版大模型算法',
]

/**
 * The numerals reach only to four, as the names do; a name without a filing number gets an empty
 * string.
 */
export const filedAlgorithms = NAMES.map((algorithmName, index): FiledAlgorithmEntry => ({
  sectionTitle: `${'一二三四'[index]}、${algorithmName}`,
  algorithmName,
  filingNumber: BRAND_ALGORITHM_FILING_NUMBERS[index]?.trim() ?? '',
}))
