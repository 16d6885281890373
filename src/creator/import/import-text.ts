/*
 * Turns pasted text or a card's JSON into a display name and a structured profile. JSON is first
 * rewritten as text, so both kinds take the same path: sections are split off, labelled lines fill
 * the fields, and what is left becomes role_summary. The profile made by readLabelledLines is
 * changed in place by the later steps.
 */
import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { clampDisplayName, LONG_TEXT_MAX_LENGTH } from '@/characters/data/profile-limits'
import { profileText } from '../data/profile-text'
import { characterCardToText } from './card-text'
import { readLabelledLines } from './labelled-lines'
import { parseObject } from './png-card'

export interface ImportParseResult {
  displayName: string
  profile: StructuredProfile
  /** Of the whole role setting, before it was cut. */
  roleSummaryLength: number
  truncated: boolean
  error?: 'invalid_json'
}

const HEADING = /^【(对话示例|说话风格|表达风格|世界书)】$/

/** A character as people keep it elsewhere: labelled lines, free text, or a card's JSON. */
export function parseImportText(
  text: string,
  fields: readonly EditorTemplateField[],
  maxLength?: number,
): ImportParseResult {
  const empty: ImportParseResult = { displayName: '', profile: {}, roleSummaryLength: 0, truncated: false }
  const given = text.trim()
  if (!given) return empty
  // An opening brace commits the text to being JSON; it isn't tried as free text when parsing
  // fails.
  const card = given.startsWith('{') ? parseObject(given) : null
  if (given.startsWith('{') && !card) return { ...empty, error: 'invalid_json' }

  const { rest, example, worldBook } = splitSections(card ? characterCardToText(card) : given)
  const { name, profile, body } = readLabelledLines(rest, fields)
  const blocks = [body]
  // This comes after the labelled lines, so a labelled expression style wins over the section. The
  // fixed order of blocks also means that a cut takes from the world book first.
  if (example && !placeExample(example, profile, fields)) blocks.push(`【对话示例】\n${example}`)
  if (worldBook) blocks.push(`【世界书】\n${worldBook}`)

  const summary = blocks.filter(Boolean).join('\n\n')
  // A missing or zero maxLength means no cut. With a limit of 10 and 30 characters, the profile
  // gets 10 while roleSummaryLength says 30.
  const limit = maxLength && maxLength > 0 ? Math.trunc(maxLength) : summary.length
  if (summary) profile.role_summary = summary.slice(0, limit)
  return {
    displayName: clampDisplayName(name),
    profile,
    roleSummaryLength: summary.length,
    truncated: summary.length > limit,
  }
}

function splitSections(text: string) {
  const sections = { rest: [] as string[], example: [] as string[], worldBook: [] as string[] }
  let current = sections.rest
  for (const line of text.replace(/\r\n?/g, '\n').trim().split('\n')) {
    const heading = HEADING.exec(line.trim())?.[1]
    // A section runs until the next known heading, so labelled lines inside it aren't read as
    // fields. Repeated headings add to the same section.
    if (heading) current = heading === '世界书' ? sections.worldBook : sections.example
    else current.push(line)
  }
  const textOf = (lines: string[]) => lines.join('\n').trim()
  return {
    rest: sections.rest.join('\n'),
    example: textOf(sections.example),
    worldBook: textOf(sections.worldBook),
  }
}

/** True when the way of speaking has taken the example whole. */
function placeExample(
  example: string,
  profile: StructuredProfile,
  fields: readonly EditorTemplateField[],
): boolean {
  const field = fields.find(({ key }) => key === 'expression_style')
  if (!field || profileText(profile, 'expression_style')) return false
  const limit = field.maxLength || LONG_TEXT_MAX_LENGTH
  // The field gets the beginning even when the example is too long; false then makes the caller
  // keep the whole text in the summary.
  profile.expression_style = example.slice(0, limit)
  return example.length <= limit
}
