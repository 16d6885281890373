/*
 * Turns the tokens of a parsed text into Vue nodes. The list function calls the token function for
 * each entry, and that one calls back for the children, with the depth counted along the way.
 * Strings reach Vue as text children, so they are never parsed as HTML.
 */
import type { MarkedToken, Token, Tokens } from 'marked'
import { h } from 'vue'
import type { VNode } from 'vue'
import { displayText } from '@/platform/display/display-text'
import type { ScriptTagToken } from './rich-text-markdown'
import { safeRichTextUrl } from './safe-rich-text-url'

type Key = string | number
type Shown = VNode | string

/** What lies deeper is shown as written: a few thousand nested quotes would exhaust the browser's stack. */
const DEEPEST = 40

/** The nodes of a list of tokens. Markup in the text stays text: nothing here makes HTML from a string. */
export function renderRichTextTokens(tokens: readonly Token[], depth = 0): Shown[] {
  // Tokens that show nothing give null, which becomes an empty array and vanishes in the
  // flattening. The index serves as key among siblings.
  return tokens.flatMap((token, index) => renderRichTextToken(token, index, depth) ?? [])
}

export function renderRichTextToken(anyToken: Token, key: Key, depth = 0): Shown | null {
  // The raw source still has its marks, so nothing of the text is lost, only its formatting.
  if (depth > DEEPEST) return displayText(anyToken.raw)
  const token = anyToken as MarkedToken | ScriptTagToken
  // All nesting has to go through here or add to the depth itself; otherwise the limit would never
  // be reached.
  const childrenOf = (tokens: readonly Token[] = []): Shown[] => renderRichTextTokens(tokens, depth + 1)
  const element = (tag: string, name?: string): VNode =>
    h(tag, { key, class: name }, childrenOf('tokens' in token ? token.tokens : []))

  switch (token.type) {
    case 'space':
      return null
    case 'paragraph':
      return element('p')
    case 'text':
      // The lexer wraps the inline content of a list item in a text token with tokens of its own;
      // a plain text token has none.
      return token.tokens ? element('span') : displayText(token.text)
    case 'thought':
      return element('span', 'cw-rt-thought')
    case 'dialogue':
      return element('span', 'cw-rt-dialogue')
    case 'userChoice':
      return element('span', 'cw-rt-user-choice')
    case 'escape':
    // Tags typed into the text arrive as html tokens and are shown as the characters they consist
    // of.
    case 'html':
      return displayText(token.text)
    case 'strong':
      return element('strong', 'cw-rt-strong')
    case 'em':
      return element('em', 'cw-rt-em')
    case 'codespan':
      return h('code', { key, class: 'cw-rt-codespan' }, token.text)
    case 'br':
      return h('br', { key })
    case 'list':
      // Items are rendered one level down and their content another, so each nested list uses up
      // two of the forty levels.
      return h(
        token.ordered ? 'ol' : 'ul',
        { key, class: 'cw-rt-list' },
        token.items.map((item, index) => renderRichTextToken(item, `${key}-item-${index}`, depth + 1)),
      )
    case 'list_item':
      return element('li', 'cw-rt-li')
    case 'hr':
      return h('hr', { key, class: 'cw-rt-hr' })
    case 'heading':
      return element(`h${token.depth}`, `cw-rt-h cw-rt-h${token.depth}`)
    case 'code':
      return h('pre', { key, class: 'cw-rt-pre' }, h('code', { class: 'cw-rt-code' }, token.text))
    case 'blockquote':
      return element('blockquote', 'cw-rt-blockquote')
    case 'link':
      return h(
        'a',
        {
          key,
          class: 'cw-rt-link',
          href: safeRichTextUrl(token.href),
          target: '_blank',
          rel: 'noopener noreferrer',
        },
        childrenOf(token.tokens),
      )
    case 'image':
      // A refused address leaves "#" as the source, and the alternative text still tells what was
      // meant. An undefined title leaves the attribute out.
      return h('img', {
        key,
        class: 'cw-rt-image',
        src: safeRichTextUrl(token.href),
        alt: displayText(token.text),
        title: token.title ? displayText(token.title) : undefined,
      })
    case 'table':
      // The table gets childrenOf handed in, so its cells go on counting from the current depth.
      return renderTable(token, key, childrenOf)
    default:
      // Token types without a case here fall back to their source; an empty result becomes null
      // and is dropped by the caller.
      return displayText(token.raw) || null
  }
}

function renderTable(
  { header, rows }: Tokens.Table,
  key: Key,
  childrenOf: (tokens: readonly Token[]) => Shown[],
): VNode {
  const cells = (row: Tokens.TableCell[], tag: 'th' | 'td'): VNode[] =>
    row.map(({ tokens }, index) => h(tag, { key: `${tag}-${index}` }, childrenOf(tokens)))
  return h('div', { key, class: 'cw-rt-table-wrap' }, [
    h('table', { class: 'cw-rt-table' }, [
      h('thead', h('tr', cells(header, 'th'))),
      h(
        'tbody',
        rows.map((row, index) => h('tr', { key: `r-${index}` }, cells(row, 'td'))),
      ),
    ]),
  ])
}
