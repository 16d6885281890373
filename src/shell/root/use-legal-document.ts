/*
 * Keeps the one legal document that is open, chosen by the address fragment or by a descendant
 * through the provided function. Descendants and the caller share the same closing function.
 */
import { onMounted, onScopeDispose, provide, ref } from 'vue'
import { clearAddressFragment } from '@/shell/navigation/history-entries'
import { legalDocumentIdFromAnchor, type LegalDocumentId } from '@/settings/data/legal-documents'

/** A legal document opens above everything, also by an address such as "#legal-privacy". */
export function useLegalDocument() {
  const openDocument = ref<LegalDocumentId | null>(null)
  const readFragment = () => {
    // A change to a fragment that names no legal document closes the open one, however it was
    // opened.
    openDocument.value = legalDocumentIdFromAnchor(window.location.hash) ?? null
  }

  function closeLegalDocumentIfOpen(): boolean {
    const wasOpen = openDocument.value !== null
    openDocument.value = null
    // Left in the address, the fragment would open the document again at the next mount. Other
    // fragments stay.
    if (legalDocumentIdFromAnchor(window.location.hash)) clearAddressFragment()
    return wasOpen
  }

  provide('openLegalDocument', (id: LegalDocumentId) => {
    openDocument.value = id
  })
  provide('closeLegalDocumentIfOpen', closeLegalDocumentIfOpen)
  onMounted(() => {
    readFragment()
    window.addEventListener('hashchange', readFragment)
  })
  onScopeDispose(() => window.removeEventListener('hashchange', readFragment))
  return { openDocument, close: closeLegalDocumentIfOpen }
}
