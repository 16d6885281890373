/**
 * Splits a role summary into titled blocks and compares two summaries by their parts. Parsing
 * trims the text, tells plain text from blocks by its first character, and then cuts one header
 * and body at a time. The comparison parses both sides, so spacing around the bodies does not
 * count as a change.
 */
export interface RoleSummaryBlock {
  title: string
  body: string
}

export type ParsedRoleSummary =
  { kind: 'empty' } | { kind: 'plain'; text: string } | { kind: 'blocks'; blocks: RoleSummaryBlock[] }

const HEADER = /^【([^】]*)】\n/
/**
 * A header begins a new block only after an empty line. The lookahead leaves it in the text for
 * the next round to read.
 */
const NEXT_HEADER = /\n\n(?=【[^】]*】\n)/

/** A retitled block counts as changed only beyond this length. */
export const ROLE_SUMMARY_BLOCK_TITLE_SLACK = 20

/** A role summary is plain text, or blocks that each stand under a line "【title】". */
export function parseRoleSummaryBlocks(value: string): ParsedRoleSummary {
  const text = value.trim()
  if (!text) return { kind: 'empty' }
  if (!text.startsWith('【')) return { kind: 'plain', text }

  const blocks: RoleSummaryBlock[] = []
  let rest = text
  while (rest) {
    const header = HEADER.exec(rest)
    // A text that opens with 【 but has no full header line is kept as a block with an empty title.
    if (!header) {
      addLooseText(blocks, rest.trim())
      break
    }
    rest = rest.slice(header[0].length)
    const end = NEXT_HEADER.exec(rest)
    // Without a next header `end` is null, and the slice runs to the end of the text.
    blocks.push({ title: header[1] ?? '', body: rest.slice(0, end?.index).trim() })
    rest = end ? rest.slice(end.index + end[0].length) : ''
  }
  return { kind: 'blocks', blocks }
}

function addLooseText(blocks: RoleSummaryBlock[], text: string): void {
  const last = blocks.at(-1)
  if (last) last.body = `${last.body}\n${text}`.trim()
  else blocks.push({ title: '', body: text })
}

export function isRoleSummaryUnchanged(a: string, b: string): boolean {
  if (a.trim() === b.trim()) return true
  const before = parseRoleSummaryBlocks(a)
  const after = parseRoleSummaryBlocks(b)
  if (before.kind !== 'blocks' || after.kind !== 'blocks') return false
  return (
    before.blocks.length === after.blocks.length &&
    before.blocks.every(({ title, body }, at) => {
      const other = after.blocks[at]
      // Titles are compared only by how far they exceed the slack: lengths 5 and 20 both give 0
      // and count as equal, while 22 gives 2 and counts as a change.
      return other?.body === body && titleOverflow(other.title) === titleOverflow(title)
    })
  )
}

const titleOverflow = (title: string) => Math.max(0, title.trim().length - ROLE_SUMMARY_BLOCK_TITLE_SLACK)
