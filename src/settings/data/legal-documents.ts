/** Names and addresses of the legal documents, apart from their long texts, which load when one is read. */
export type LegalDocumentId =
  'userAgreement' | 'privacy' | 'llmDataProcessing' | 'paidServices' | 'aiContentLabelNotice'

export interface LegalDocumentRef {
  id: LegalDocumentId
  title: string
  /** For rows with little room. */
  compactTitle?: string
}

/** What a user accepts when signing in, in this order. */
export const LEGAL_CONSENT_DOCUMENTS: readonly LegalDocumentRef[] = [
  { id: 'userAgreement', title: '用户协议' },
  { id: 'privacy', title: '隐私政策' },
  { id: 'llmDataProcessing', title: '大模型服务数据处理须知', compactTitle: '大模型数据处理须知' },
]

export const LEGAL_DOCUMENT_ANCHORS: Readonly<Record<LegalDocumentId, string>> = {
  userAgreement: 'legal-user-agreement',
  privacy: 'legal-privacy',
  llmDataProcessing: 'legal-llm-data-processing',
  paidServices: 'legal-paid-services',
  aiContentLabelNotice: 'legal-ai-content-label-notice',
}

/** The document that an address fragment names, with or without its "#". */
export function legalDocumentIdFromAnchor(hash: string): LegalDocumentId | undefined {
  const anchor = hash.replace(/^#/, '').trim()
  const ids = Object.keys(LEGAL_DOCUMENT_ANCHORS) as LegalDocumentId[]
  return ids.find((id) => LEGAL_DOCUMENT_ANCHORS[id] === anchor)
}
