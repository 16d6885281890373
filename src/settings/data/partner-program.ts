/*
 * Reads the partner programme and sends back the answers and the read mark, all through one
 * fetcher made for it. The programme's answer is checked field by field, so that a page gets
 * usable texts, an array of blocks and a real boolean whatever is missing.
 */
import { createMeRequest } from '@/account/data/me-request'
import type { Dictionary } from '@/platform/read-values'

export const PARTNER_PROGRAM_DEFAULT_TITLE = 'Velmora合伙人计划'
export const PARTNER_PROGRAM_DEFAULT_SUBMIT_TEXT = '提交'

export interface PartnerProgram {
  title: string
  successText: string
  submitText: string
  /** The form as the server sent it. */
  blocks: unknown[]
  /**
   * Only a literal `true` from the server counts; 1 or 'true' reads as not submitted.
   */
  submitted: boolean
}

export const partnerProgramFetch = createMeRequest('partner_program')

export const markPartnerProgramRead = () =>
  partnerProgramFetch('/v1/partner-program/me/read', { method: 'POST', body: {} })

export const submitPartnerProgram = (answers: Dictionary) =>
  partnerProgramFetch('/v1/partner-program/submit', { method: 'POST', body: { answers } })

export async function getPartnerProgram(): Promise<PartnerProgram> {
  const { title, successText, submitText, blocks, submitted } =
    await partnerProgramFetch('/v1/partner-program')
  // Blank text counts as missing: '  ' trims to '' and gives way to the default, while ' A ' comes
  // out as 'A'.
  const text = (value: unknown, otherwise: string) => (typeof value === 'string' && value.trim()) || otherwise
  return {
    title: text(title, PARTNER_PROGRAM_DEFAULT_TITLE),
    successText: text(successText, '感谢提交！'),
    submitText: text(submitText, PARTNER_PROGRAM_DEFAULT_SUBMIT_TEXT),
    blocks: Array.isArray(blocks) ? blocks : [],
    submitted: submitted === true,
  }
}
