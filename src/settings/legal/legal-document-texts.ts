/*
 * Gathers the legal texts into one record keyed by document id. The Record type demands an entry
 * for each LegalDocumentId, so an id without its text fails type checking.
 */
import type { LegalDocumentId } from '../data/legal-documents'
import { aiContentLabelNotice } from './documents/ai-content-label-notice'
import { llmDataProcessing } from './documents/llm-data-processing'
import { paidServices } from './documents/paid-services'
import { privacy } from './documents/privacy'
import { userAgreement } from './documents/user-agreement'
import type { LegalDocument } from './legal-paragraphs'

export const LEGAL_DOCUMENTS: Readonly<Record<LegalDocumentId, LegalDocument>> = {
  userAgreement,
  privacy,
  llmDataProcessing,
  paidServices,
  aiContentLabelNotice,
}
