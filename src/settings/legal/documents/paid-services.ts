/*
 * Holds the paid services agreement as data, with the operator's name and mail address filled in
 * as the module loads.
 */
import { BRAND_COMPANY_NAME, BRAND_CONTACT_EMAIL } from '@/platform/operator-info'
import type { LegalDocument } from '../legal-paragraphs'
import { datedFrom, numbered } from '../write-legal-document'

/**
 * Each section pairs a heading with its text. Two of them leave open points and disputes to
 * 《用户协议》, so that document has to cover both.
 */
export const paidServices: LegalDocument = {
  title: '付费服务协议',
  paragraphs: [
    ...datedFrom(2026, 7, 15),
    `本页是示例文本。正式提供服务前，由运营者${BRAND_COMPANY_NAME}在此放入自己的《付费服务协议》全文；以下各节说明其中需要写明的内容。`,
    ...numbered([
      ['付费服务', '付费服务是您付费后获得的电量等虚拟权益。'],
      ['购买规则', '价格、数量和有效期以购买页面展示的为准，请在付款前核对。'],
      ['交付与使用', '付款成功后权益发放到当前账号，仅限在本服务内使用，不能转让或兑换现金。'],
      ['退款', '未使用的权益可以按购买渠道的规则申请退款，法律另有规定的从其规定。'],
      ['仅限成年人购买', '付费服务仅面向年满18周岁并具备相应资格的用户。'],
      ['异常交易', '对盗刷、重复扣款等异常交易，我们会核实并作相应处理。'],
      ['服务变更', '付费服务调整时会提前公布，并妥善处理已购买的权益。'],
      ['责任', '因付款信息有误或渠道故障造成的延误，我们会协助您处理。'],
      ['与用户协议的关系', '本协议是《用户协议》的补充，未作约定的适用《用户协议》。'],
      ['联系方式', `如有疑问，请写信至 ${BRAND_CONTACT_EMAIL}。`],
      ['争议解决', '争议的处理适用《用户协议》的约定。'],
    ]),
  ],
}
