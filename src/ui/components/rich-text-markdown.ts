import { Marked } from 'marked'
import type { Token, TokenizerExtension, Tokens } from 'marked'

export type ScriptTagType = 'thought' | 'dialogue' | 'userChoice'
export interface ScriptTagToken {
  type: ScriptTagType
  raw: string
  tokens: Token[]
}

const OPENER = /\[(?:thought|dialogue|user-choice)\]/i
/** Generated texts misspell the closing tags and mix them up. */
const TAG =
  /^\[(thought|dialogue|user-choice)\]([\s\S]*?)\[\/(?:thought|dialogue|dialoque|thougth|user-choice|user_choice)\]/i

const scriptTag: TokenizerExtension = {
  name: 'scriptTag',
  level: 'inline',
  start: (source) => {
    const at = source.search(OPENER)
    return at < 0 ? undefined : at
  },
  tokenizer(source) {
    const [raw, opener, text] = TAG.exec(source) ?? []
    if (raw === undefined || opener === undefined || text === undefined) return undefined
    const name = opener.toLowerCase()
    return {
      type: name === 'user-choice' ? 'userChoice' : name,
      raw,
      tokens: this.lexer.inlineTokens(text.trim()),
    } satisfies Tokens.Generic
  },
}

/** Markdown as characters write it: line breaks stay, tables work, struck-out text doesn't. */
export const richTextMarkdown = new Marked({
  breaks: true,
  gfm: true,
  extensions: [scriptTag],
  tokenizer: { del: () => undefined },
})

/** What may mean something: a line break, a number in front, a mark or a part of an address. */
const MARKDOWN_SIGN = /^\d|[\r\n\t\\`*_~[\]<>&|=#+\-.:@]/

/** Most of a chat is plain sentences, for which the search for everything else would be the slowest step. */
const isPlainLine = (content: string): boolean =>
  content !== '' && content.trim() === content && !MARKDOWN_SIGN.test(content)

/** A text that is nested too deeply to be taken apart is one piece. */
export function richTextTokens(content: string): Token[] {
  if (isPlainLine(content)) {
    const text: Token = { type: 'text', raw: content, text: content, escaped: false }
    return [{ type: 'paragraph', raw: content, text: content, tokens: [text] }]
  }
  try {
    return richTextMarkdown.lexer(content)
  } catch {
    return [{ type: 'text', raw: content, text: content }]
  }
}
