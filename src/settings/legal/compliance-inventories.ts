/*
 * Brings two differently shaped inventories into one form, so that the same code can show either.
 * The mapping runs once, as the module loads. A new `ComplianceInventoryId` won't compile until
 * the record has an entry for it.
 */
import { BRAND_CONTACT_EMAIL, BRAND_STORE_NAME } from '@/platform/operator-info'
import type { InfoSection } from './info-section'
import { PERSONAL_INFO_INVENTORY } from './personal-info-inventory'
import { SDK_INVENTORY } from './sdk-inventory'

export type ComplianceInventoryId = 'personalInfo' | 'sdk'

/**
 * What both have in common once mapped. Fields that only one source has, such as `scenario` or
 * `provider`, become labelled lines.
 */
interface ComplianceInventory {
  title: string
  intro: string
  /**
   * Keyed by their titles, which therefore have to differ within one inventory.
   */
  sections: readonly InfoSection[]
  closing: string
}

/**
 * Each line pairs a label, its colon included, with a value from the source, in reading order.
 */
export const COMPLIANCE_INVENTORIES: Readonly<Record<ComplianceInventoryId, ComplianceInventory>> = {
  personalInfo: {
    title: '个人信息收集清单',
    intro: `本清单说明${BRAND_STORE_NAME}在提供服务的过程中可能收集的个人信息，是《隐私政策》的补充。两者不一致时，以《隐私政策》为准。`,
    sections: PERSONAL_INFO_INVENTORY.map(({ sectionTitle, purpose, scenario, infoTypes, required }) => ({
      key: sectionTitle,
      title: sectionTitle,
      lines: [
        ['使用目的：', purpose],
        ['使用场景：', scenario],
        ['信息类型：', infoTypes],
        ['是否必要：', required],
      ],
    })),
    closing: `如需查阅、更正、删除个人信息或注销账号，请在“设置－法律与协议”中阅读《隐私政策》，或发送邮件至 ${BRAND_CONTACT_EMAIL}。`,
  },
  sdk: {
    title: '第三方 SDK 清单',
    intro: `为实现登录、推送、支付、媒体存储和 AI 功能，${BRAND_STORE_NAME}可能使用下列第三方 SDK 或服务。各第三方按其自身规则处理数据，详情请阅读《隐私政策》。`,
    sections: SDK_INVENTORY.map(({ sectionTitle, sdkName, provider, purpose, infoTypes }) => ({
      key: sectionTitle,
      title: sectionTitle,
      lines: [
        ['名称：', sdkName],
        ['提供方：', provider],
        ['使用目的：', purpose],
        ['可能处理的信息：', infoTypes],
      ],
    })),
    closing: '本清单随产品更新。名称、使用目的或信息类型发生变化时，我们会在本页或《隐私政策》中公布。',
  },
}
