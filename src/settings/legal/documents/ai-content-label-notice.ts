/*
 * Holds the notice on labels for AI-made content as data: a title and one flat list, into which
 * the date and the sections are spread.
 */
import { BRAND_COMPANY_NAME, BRAND_CONTACT_EMAIL } from '@/platform/operator-info'
import type { LegalDocument } from '../legal-paragraphs'
import { datedFrom, numbered } from '../write-legal-document'

/**
 * The wording quotes labels of the app, such as 「AI水印」 and 「我已知悉并关闭」, so it has to change when
 * they do.
 */
export const aiContentLabelNotice: LegalDocument = {
  title: '人工智能生成合成内容标识知悉',
  paragraphs: [
    ...datedFrom(2026, 10, 22),
    `本页是示例文本。正式提供服务前，由运营者${BRAND_COMPANY_NAME}在此放入自己的标识说明全文；以下各节说明其中需要写明的内容。`,
    ...numbered([
      [
        '显式标识',
        '已生成完成的角色图片默认带有「AI生成」字样（产品中称「AI水印」），聊天输入框旁显示「内容由AI生成」；生成中的图片、占位图、表情包和您自己的图片不加此标识。',
      ],
      ['隐式标识', '图片文件中保留生成属性、服务提供者名称和内容编号，任何情况下都不会移除。'],
      [
        '关闭显式标识',
        '只有在聊天图片的全屏浏览中关闭「AI水印」并确认「我已知悉并关闭」，才视为您要求提供不带显式标识的图片；重新打开即恢复。',
      ],
      ['关闭后的影响', '此后查看和保存的图片不带显式标识；已经保存到相册的图片不会改变。'],
      ['您的义务', '您发布或传播生成的图片时，应当主动声明并加上标识。'],
      ['联系方式', `如有疑问，请写信至 ${BRAND_CONTACT_EMAIL}。`],
    ]),
  ],
}
