export interface BrokenText {
  text: string
  rest: string
  lines: number
}

/** As much of a text as stands on so many lines, each so many characters wide. */
export function breakAlbumText(text: string, lineLimit: number, lineWidth: number): BrokenText {
  let lines = 1
  let width = 0
  let end = 0
  for (const character of text) {
    const needed = widthOf(character)
    const isNewLine = character === '\n'
    if (isNewLine || width + needed > lineWidth) {
      if (lines >= lineLimit) break
      lines++
      width = 0
    }
    if (!isNewLine) width += needed
    end += character.length
  }
  // Something is taken in any case, so that whoever asks again comes to an end.
  if (!end) end = String.fromCodePoint(text.codePointAt(0) ?? 0).length
  return { text: text.slice(0, end), rest: text.slice(end), lines }
}

/** A page ends before a word that it would tear, and never leaves a comma alone at the top of the next. */
export function breakAtWord({ text, rest, lines }: BrokenText): BrokenText {
  const isWithin = /[\p{Script=Latin}\d'’-]$/u.test(text) && /^[\p{Script=Latin}\d'’-]/u.test(rest)
  const isMark = /^[，。、；：！？…）」』】》”’]/u.test(rest)
  const [, word = ''] =
    (isWithin && /\s(\S{1,24})$/u.exec(text)) || (isMark && /.(\P{P}\p{P}{0,3})$/su.exec(text)) || []
  const end = text.length - word.length
  return { text: text.slice(0, end), rest: text.slice(end) + rest, lines }
}

export function countAlbumLines(text: string, lineWidth: number, lineLimit = Infinity): number {
  return breakAlbumText(text, lineLimit, lineWidth).lines
}

function widthOf(character: string): number {
  if (character === '\t') return 2
  return character <= '\u00ff' ? 0.55 : 1
}
