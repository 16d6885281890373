/*
 * Checks which address fragments lead to a document, that the texts keep their dates and sections,
 * and how the panel shows and closes the privacy policy.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { legalDocumentIdFromAnchor } from '../data/legal-documents'
import { LEGAL_DOCUMENTS } from './legal-document-texts'
import { legalParagraphText } from './legal-paragraphs'
import LegalDocumentPanel from './LegalDocumentPanel.vue'

// Unmounting takes the dialog out of the page again, so that a later test can't find it there.
enableAutoUnmount(afterEach)

// One leading # may be there or not, and a trailing space is dropped; a second # or another letter
// case finds nothing.
test.each([
  ['#legal-privacy', 'privacy'],
  ['legal-privacy ', 'privacy'],
  ['##legal-privacy', undefined],
  ['#Legal-Privacy', undefined],
  ['#', undefined],
  ['', undefined],
])('the address fragment %j leads to %s', (hash, id) => expect(legalDocumentIdFromAnchor(hash)).toBe(id))

test('every document has its dates and all its sections', () => {
  const sections = {
    userAgreement: 14,
    privacy: 13,
    llmDataProcessing: 5,
    paidServices: 11,
    aiContentLabelNotice: 6,
  }
  for (const [id, count] of Object.entries(sections)) {
    const texts = LEGAL_DOCUMENTS[id as keyof typeof sections].paragraphs.map(legalParagraphText)
    expect(texts.slice(0, 2).map((text) => text.slice(0, 5))).toEqual(['更新日期：', '生效日期：'])
    // Wants a numeral, a heading up to a 。 and at least one character behind it, so a section
    // without text isn't counted.
    expect(texts.filter((text) => /^[一二三四五六七八九十]+、.+?。./.test(text))).toHaveLength(count)
  }
})

test('the panel stresses what is sensitive and closes beside its sheet, not on it', () => {
  const panel = mount(LegalDocumentPanel, { props: { documentId: 'privacy' } })
  const mask = document.querySelector<HTMLElement>('[role=dialog]')!
  expect(mask.querySelector('h2')?.textContent).toBe('隐私政策')
  // Finds the first paragraph with a class: two dates and two plain lines stand before the
  // stressed notice.
  expect([...mask.querySelectorAll('p')].findIndex(({ className }) => className)).toBe(4)
  expect([...mask.querySelectorAll('strong')].map(({ textContent }) => textContent)).toContain('手机号码')
  expect(mask.querySelectorAll('strong')).toHaveLength(8)
  // This click bubbles up to the mask, yet must not close the panel.
  mask.querySelector('p')!.click()
  expect(panel.emitted('close')).toBeUndefined()
  mask.click()
  expect(panel.emitted('close')).toHaveLength(1)
})
