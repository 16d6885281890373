/**
 * Decides which rows the legal hub shows and which page each one opens. Small builders turn a
 * title and an id into an entry with its page, props and the settings that bring it; legalHubRows
 * then keeps the entries whose settings the caller allows, in the order of the list.
 */
export interface LegalHubRow {
  title: string
  icon: string
  page: string
  props?: Record<string, string>
}

interface HubEntry extends LegalHubRow {
  /** Any of these settings brings the row; without them it always stands there. */
  settingIds?: readonly string[]
}

/**
 * The icon name doubles as the first setting id, so renaming an icon also changes what brings the
 * row. With 'legal-privacy' as an extra id, the data processing notice shows up when either
 * setting does.
 */
const legalDocument = (title: string, docId: string, icon: string, ...more: string[]): HubEntry => ({
  title,
  icon,
  page: 'LegalDocument',
  props: { docId },
  settingIds: [icon, ...more],
})

const inventory = (title: string, inventoryId: string, icon: string): HubEntry => ({
  title,
  icon,
  page: 'ComplianceInventory',
  props: { inventoryId },
  settingIds: [icon],
})

const entryOf = (title: string, page: string, icon: string): HubEntry => ({
  title,
  icon,
  page,
  settingIds: [icon],
})

const ENTRIES: readonly HubEntry[] = [
  legalDocument('用户协议', 'userAgreement', 'legal-user-agreement'),
  legalDocument('隐私政策', 'privacy', 'legal-privacy'),
  legalDocument('大模型服务数据处理须知', 'llmDataProcessing', 'legal-llm-data-processing', 'legal-privacy'),
  {
    title: 'AI水印说明',
    icon: 'legal-user-agreement',
    page: 'LegalDocument',
    props: { docId: 'aiContentLabelNotice' },
  },
  entryOf('算法信息', 'AlgorithmInfo', 'legal-algorithm-info'),
  legalDocument('付费服务协议', 'paidServices', 'legal-paid-services'),
  inventory('个人信息收集清单', 'personalInfo', 'legal-personal-info-inventory'),
  inventory('第三方 SDK 清单', 'sdk', 'legal-sdk-inventory'),
  entryOf('举报', 'ContentReport', 'legal-content-report'),
]

/**
 * One allowed setting is enough. An entry with an empty list would never show, unlike one with no
 * list at all.
 */
export function legalHubRows(canShow: (settingId: string) => boolean): LegalHubRow[] {
  return ENTRIES.filter(({ settingIds }) => !settingIds || settingIds.some(canShow))
}
