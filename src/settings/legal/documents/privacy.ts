/*
 * Holds the privacy policy as data that a panel can render. Two dated lines come first, then two
 * plain paragraphs and one stressed as a whole, and last the numbered sections. The operator's
 * name, credit code, package name and mail addresses are put into the text when the module loads,
 * so they stay fixed from then on.
 */
import {
  BRAND_ANDROID_APPLICATION_ID,
  BRAND_COMPANY_NAME,
  BRAND_CONTACT_EMAIL,
  BRAND_CREDIT_CODE,
  BRAND_PRIVACY_EMAIL,
  BRAND_STORE_NAME,
} from '@/platform/operator-info'
import type { LegalDocument } from '../legal-paragraphs'
import { datedFrom, numbered, sensitive } from '../write-legal-document'

/**
 * The order counts: the panel test expects the stressed notice at index 4, behind two dates and
 * two plain lines. numbered() takes each numeral from the position, so a section put in between
 * renumbers those after it. Sections with a sensitive() run, here the second and the eleventh,
 * become inline paragraphs; the others are joined into one string.
 */
export const privacy: LegalDocument = {
  title: '隐私政策',
  paragraphs: [
    ...datedFrom(2026, 11, 29),
    `本页是示例文本。正式提供服务前，由运营者${BRAND_COMPANY_NAME}（统一社会信用代码：${BRAND_CREDIT_CODE}）在此放入自己的《隐私政策》全文。`,
    `《隐私政策》说明「${BRAND_STORE_NAME}」（Android 应用包名：${BRAND_ANDROID_APPLICATION_ID}）如何处理您的个人信息。以下各节说明正式文本需要写明的内容。`,
    {
      emphasis: 'sensitive',
      text: '敏感个人信息提示：为提供相应功能，我们会处理您的手机号码、您输入的文字、图片和语音、姓名、居民身份证号码、紧急联系人、订单与支付状态；未成年人模式还可能涉及不满十四周岁儿童的信息。请在同意前仔细阅读。',
    },
    ...numbered([
      ['适用范围', '本政策适用于应用、网页以及与其相连的服务。'],
      [
        '我们收集的个人信息',
        '(1) 账号与登录：用户名、邮箱、Apple 用户标识和',
        sensitive('手机号码'),
        '；(2) 设备与推送：设备型号、系统版本和各推送渠道的标识；(3) 内容与互动：您输入的',
        sensitive('文字、图片和语音'),
        '；(4) 实名认证：',
        sensitive('姓名'),
        '和',
        sensitive('居民身份证号码'),
        '，由外部核验服务处理；(5) 安全保障：您填写的',
        sensitive('紧急联系人'),
        '，未成年人模式的状态和以散列形式保存的监护密码；(6) 交易：',
        sensitive('订单信息'),
        '和',
        sensitive('支付状态'),
        '；(7) 客服与举报：您提交的说明、截图和处理记录。',
      ],
      ['使用目的', '上述信息用于提供聊天等功能、保障账号安全、履行订单和处理反馈。'],
      ['设备权限', '相机、相册、麦克风和通知权限只在您使用相应功能时申请，可随时在系统设置中关闭。'],
      ['共享、转让与公开披露', '除提供功能所需、法律要求或取得您的单独同意外，不向他人提供您的个人信息。'],
      ['各平台的外部功能', '登录、推送、支付、存储等外部功能见《第三方 SDK 清单》。'],
      ['存储', '个人信息存储在中国大陆境内，保存至实现目的所需的最短期限。'],
      ['安全', '我们以加密传输、访问控制等措施保护您的信息。'],
      ['您的权利', `您可以查询、更正、删除个人信息或撤回同意，也可以写信至 ${BRAND_PRIVACY_EMAIL}。`],
      ['注销账号', '您可以在账号管理中输入确认语句注销账号；注销后账号资料、角色和聊天内容将被删除。'],
      [
        '未成年人保护',
        '本服务仅面向成年人。如发现误收集了',
        sensitive('不满十四周岁儿童的个人信息'),
        '，我们会尽快删除。',
      ],
      ['政策的更新', '政策更新后在应用内公布，重要变更会重新征得您的同意。'],
      ['联系方式', `如有疑问，请写信至 ${BRAND_CONTACT_EMAIL}。`],
    ]),
  ],
}
