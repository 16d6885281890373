/** A part of a long text that the writer has given a heading of its own. */
export interface HeadingSection {
  /** Of the heading's line. */
  start: number
  /** Where the next heading stands, or the text ends. */
  end: number
  title: string
  content: string
}

const TITLE_MAX_CHARACTERS = 12
/** Fewer lines than that aren't worth a place of their own. */
const MIN_LINES = 3
const BRACKETED = /^(?:【([^】]+)】|\[([^\]]+)\])[:：]?$/
const HASHED = /^#{1,6}[ \t]*([^【】[\]]+)$/
const SENTENCE_MARK = /[。？，,.?]/

function headingOf(line: string): string {
  const [, inFull, inHalf] = BRACKETED.exec(line.trim()) ?? []
  const title = (inFull ?? inHalf ?? HASHED.exec(line.trim())?.[1] ?? '').trim()
  return [...title].length <= TITLE_MAX_CHARACTERS && !SENTENCE_MARK.test(title) ? title : ''
}

export function findHeadingSections(text: string): HeadingSection[] {
  let offset = 0
  const lines = text.split('\n').map((line) => {
    const start = offset
    offset += line.length + 1
    return { line, start, title: headingOf(line) }
  })
  const headings = lines.flatMap(({ title }, at) => (title ? [at] : []))
  return headings.flatMap((at, index) => {
    const { start, title } = lines[at]!
    const next = headings[index + 1] ?? lines.length
    const body = lines.slice(at + 1, next).map(({ line }) => line)
    if (body.filter((line) => line.trim()).length < MIN_LINES) return []
    return [{ start, end: lines[next]?.start ?? text.length, title, content: body.join('\n').trim() }]
  })
}

export const withLineFeeds = (text: string): string => text.replaceAll('\r\n', '\n')

export const hasSplitCandidates = (text: string): boolean =>
  findHeadingSections(withLineFeeds(text).trim()).length > 0
