import { displayText } from '@/platform/display/display-text'
import { scopeStyleSheet } from './scope-style-sheet'
import hostStyles from './styles/host.css?raw'

const TEXT_ATTRIBUTES = ['aria-label', 'title', 'alt', 'data-heading'] as const

/** The reader's script for all that is written in the page. */
function convertTexts(part: Node): void {
  if (part.nodeType === Node.TEXT_NODE) part.nodeValue = displayText(part.nodeValue)
  if (part instanceof Element) {
    for (const name of TEXT_ATTRIBUTES) {
      const text = part.getAttribute(name)
      if (text) part.setAttribute(name, displayText(text))
    }
  }
  part.childNodes.forEach(convertTexts)
}

function createStyles(text: string): HTMLStyleElement {
  const element = document.createElement('style')
  element.textContent = text
  return element
}

/** Puts the composer's page into one element of this document, with its styles confined to that. */
export function fillCoupleSelfieRoot(root: HTMLElement, pageHtml: string): void {
  const page = new DOMParser().parseFromString(pageHtml, 'text/html')
  const pageStyles = page.querySelector('style')?.textContent ?? ''
  const nodes = [...page.body.childNodes]
    .filter((node) => node.nodeName !== 'SCRIPT')
    .map((node) => document.importNode(node, true))
  nodes.forEach(convertTexts)
  root.replaceChildren(createStyles(scopeStyleSheet(pageStyles)), createStyles(hostStyles), ...nodes)
}
