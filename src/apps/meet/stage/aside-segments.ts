/**
 * Cuts a line into text and bracketed asides, in their order and with the brackets kept, so that
 * the parts joined give the line again.
 */
export interface AsideSegment {
  kind: 'text' | 'aside'
  text: string
}

const CLOSERS: Readonly<Record<string, string>> = { '（': '）', '(': ')' }

/** Tells what is said from what is done: asides stand in brackets. */
export function splitAsideSegments(text: string): AsideSegment[] {
  const segments: AsideSegment[] = [{ kind: 'text', text: '' }]
  let closer: string | null = null
  for (const character of text) {
    if (!closer && CLOSERS[character]) {
      closer = CLOSERS[character]
      segments.push({ kind: 'aside', text: '' })
    }
    segments.at(-1)!.text += character
    // Only the closer of the same width ends an aside; an unclosed one runs to the end of the
    // line.
    if (closer && character === closer) {
      closer = null
      segments.push({ kind: 'text', text: '' })
    }
  }
  const filled = segments.filter((segment) => segment.text)
  return filled.length ? filled : [{ kind: 'text', text: '' }]
}
