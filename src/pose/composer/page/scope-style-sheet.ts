const SCOPE = '.coupleselfie-root'
const COMMENTS = /\/\*[\s\S]*?(?:\*\/|$)/g
const WHOLE_PAGE = /\bhtml\b/g
const BODY_OF_PAGE = /(\.coupleselfie-root(?:\.[\w-]+|\[[^\]]*\])*)\s+body(?!\w)/g
const BODY = /\bbody\b/g
const IN_SCOPE = /^\.coupleselfie-root(?:$|[ .#:[])/

/** Where the comment or string that begins at `at` ends; `at` itself when none does. */
function skipQuiet(text: string, at: number): number {
  if (text.startsWith('/*', at)) {
    const end = text.indexOf('*/', at + 2)
    return end < 0 ? text.length : end + 2
  }
  const quote = text[at]
  if (quote !== '"' && quote !== "'") return at
  let end = at + 1
  while (end < text.length && text[end] !== quote) end += text[end] === '\\' ? 2 : 1
  return Math.min(text.length, end + 1)
}

/** The first of `characters` outside comments and strings, or -1. */
function findOutside(text: string, characters: string, from: number): number {
  let at = from
  while (at < text.length) {
    const next = skipQuiet(text, at)
    if (next > at) at = next
    else if (characters.includes(text.charAt(at))) return at
    else at += 1
  }
  return -1
}

function findBlockEnd(text: string, open: number): number {
  let depth = 1
  let at = open
  while (depth > 0) {
    at = findOutside(text, '{}', at + 1)
    if (at < 0) return -1
    depth += text[at] === '{' ? 1 : -1
  }
  return at
}

function splitSelectors(list: string): string[] {
  const selectors = ['']
  let round = 0
  let square = 0
  for (const character of list) {
    if (character === ',' && round === 0 && square === 0) {
      selectors.push('')
      continue
    }
    if (character === '(') round += 1
    if (character === ')') round = Math.max(0, round - 1)
    if (character === '[') square += 1
    if (character === ']') square = Math.max(0, square - 1)
    selectors[selectors.length - 1] += character
  }
  return selectors.map((selector) => selector.trim()).filter(Boolean)
}

/** Selectors of a whole page, so that they mean the composer's root and what is in it. */
export function scopeSelectorList(prelude: string): string {
  return splitSelectors(prelude.replace(COMMENTS, ''))
    .map((selector) => {
      const scoped = selector
        .replaceAll(':root', SCOPE)
        .replace(WHOLE_PAGE, SCOPE)
        .replace(BODY_OF_PAGE, '$1')
        .replace(BODY, SCOPE)
      return IN_SCOPE.test(scoped) ? scoped : `${SCOPE} ${scoped}`
    })
    .join(', ')
}

/** Confines the rules of a page to the composer's root. What is malformed passes through as it is. */
export function scopeStyleSheet(text: string, isKept = false): string {
  let scoped = ''
  let from = 0
  for (;;) {
    const open = findOutside(text, '{', from)
    const close = open < 0 ? -1 : findBlockEnd(text, open)
    if (close < 0) return scoped + text.slice(from)
    const prelude = text.slice(from, open)
    const inner = text.slice(open + 1, close)
    const named = prelude.replace(COMMENTS, '').trim()
    if (named.startsWith('@')) {
      const isKeyframes = /^@(?:-webkit-)?keyframes/.test(named)
      scoped += `${prelude}{${scopeStyleSheet(inner, isKeyframes)}}`
    } else if (isKept || !named) scoped += `${prelude}{${inner}}`
    else scoped += `${scopeSelectorList(prelude)}{${inner}}`
    from = close + 1
  }
}
