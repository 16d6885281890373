import { translateFact } from './facts'
import { TRANSLATIONS } from './talk/talks'

const SENTENCES = Object.entries(TRANSLATIONS)
  // The longer one is meant when another begins like it.
  .sort(([one], [other]) => other.length - one.length)
  .map(([sentence, chinese]) => {
    const escaped = sentence.replace(/[.*+?^$()|[\]\\]/g, '\\$&').replace(/\{\w+\}/, '(.+?)')
    return { pattern: new RegExp(`^${escaped}`), chinese }
  })

/** Also of several sentences in a row; null when one of them isn't known. */
export function translateToChinese(text: string): string | null {
  for (const { pattern, chinese } of SENTENCES) {
    const match = pattern.exec(text)
    if (!match) continue
    const [known, blank = ''] = match
    const first = chinese.replace(/\{\w+\}/, () => translateFact(blank) ?? blank)
    const rest = text.slice(known.length).trimEnd()
    if (!rest) return first
    const gap = /^\s*/.exec(rest)![0]
    const others = translateToChinese(rest.slice(gap.length))
    // Chinese needs no space between sentences; paragraphs stay.
    if (others !== null) return `${first}${gap.includes('\n') ? gap : ''}${others}`
  }
  return null
}
