/*
 * Holds the notice on data sent to large models, with the operator's name filled in as the module
 * loads.
 */
import { BRAND_COMPANY_NAME } from '@/platform/operator-info'
import type { LegalDocument } from '../legal-paragraphs'
import { datedFrom, numbered } from '../write-legal-document'

/**
 * Refers to 《第三方 SDK 清单》 and 《隐私政策》 by title, so a new title there needs a change here.
 */
export const llmDataProcessing: LegalDocument = {
  title: '大模型服务数据处理须知',
  paragraphs: [
    ...datedFrom(2026, 8, 24),
    `本页是示例文本。正式提供服务前，由运营者${BRAND_COMPANY_NAME}在此放入自己的《大模型服务数据处理须知》全文。`,
    '您在登录时勾选同意，即表示接受本须知。以下各节说明正式文本需要写明的内容。',
    ...numbered([
      ['处理目的', '角色回复、翻译和其他AI辅助功能需要由大模型生成内容。'],
      ['发送的内容', '只发送生成所必需的内容，例如您的消息、相关的上下文和角色设定。'],
      ['接收方', '境内的大模型与生成算法提供方，见《第三方 SDK 清单》和「算法信息」。'],
      ['模型训练', '未经您单独同意，您的内容不会用于训练模型。'],
      ['存储与您的权利', '存储期限和您的查询、删除等权利见《隐私政策》。'],
    ]),
  ],
}
