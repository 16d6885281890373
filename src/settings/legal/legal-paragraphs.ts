/**
 * Defines what a legal text is made of and how to tell its kinds of paragraph apart. A paragraph
 * is a plain string or one of two object shapes, recognised by the key they carry;
 * legalParagraphText flattens all three to bare text.
 */
export interface LegalDocument {
  title: string
  paragraphs: readonly LegalParagraph[]
}

/** Plain text, a paragraph that is stressed as a whole, or one with stressed terms in its flow. */
export type LegalParagraph = string | SensitiveParagraph | InlineParagraph
export type LegalInline = string | { mark: 'sensitive'; text: string }

interface SensitiveParagraph {
  emphasis: 'sensitive'
  text: string
}

interface InlineParagraph {
  inlines: readonly LegalInline[]
}

/**
 * The typeof check must come first, because `in` throws on a string.
 */
export function isInlineLegalParagraph(paragraph: LegalParagraph): paragraph is InlineParagraph {
  return typeof paragraph === 'object' && 'inlines' in paragraph
}

export function isSensitiveLegalParagraph(paragraph: LegalParagraph): paragraph is SensitiveParagraph {
  return typeof paragraph === 'object' && 'emphasis' in paragraph && paragraph.emphasis === 'sensitive'
}

/**
 * Stress is lost here: ['和', { mark: 'sensitive', text: '姓名' }] gives '和姓名'.
 */
export function legalParagraphText(paragraph: LegalParagraph): string {
  if (typeof paragraph === 'string') return paragraph
  if (!isInlineLegalParagraph(paragraph)) return paragraph.text
  return paragraph.inlines.map((run) => (typeof run === 'string' ? run : run.text)).join('')
}
