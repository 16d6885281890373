/*
 * Turns a letter template into the salutation, body, translation and look of a finished letter.
 * Every exported function chooses a template and the words for its blanks, then hands both to one
 * shared step along with the writer's manner, which also decides paper, envelope and font. Nothing
 * is stored or sent here; the caller gets plain values.
 */
import type { CharacterRecord } from '../domains/characters'
import { CAPSULE_ANSWERS, LETTER_MANNERS, LETTER_TRANSLATIONS, type LetterManner } from '../people/letters'
import { OCCASION_LETTERS, OCCASION_TRANSLATIONS } from '../people/occasion-letters'
import { echoOf, mannerKeyOf } from '../writer'
import { stockLook } from './catalog'
import type { StoredLetter } from './records'

/** What a character puts on paper. */
export type Writing = Pick<StoredLetter, 'salutation' | 'body' | 'translation' | 'look'>

const ownManner = (writer: CharacterRecord): LetterManner =>
  LETTER_MANNERS[mannerKeyOf(writer)] ?? LETTER_MANNERS.gentle!

/** The letter, with its Chinese beside it when it isn't written in Chinese. */
function written(
  template: string,
  { envelope, paper, font }: LetterManner,
  blanks: Record<string, string>,
): Writing {
  const fill = (line: string) => line.replace(/\{(\w+)\}/g, (_, blank: string) => blanks[blank] ?? '')
  const [salutation = '', ...paragraphs] = template.split('\n\n')
  // Looked up before the blanks are filled, because the translations are keyed by the raw
  // paragraph, placeholders included. One paragraph without a translation makes the whole
  // translation null.
  const translated = paragraphs.map((each) => LETTER_TRANSLATIONS[each] ?? OCCASION_TRANSLATIONS[each])
  return {
    salutation: fill(salutation),
    body: fill(paragraphs.join('\n\n')),
    translation: translated.every(Boolean) ? fill(translated.join('\n\n')) : null,
    look: stockLook(paper, envelope, font),
  }
}

/** With the answers that it offers. */
export function askedLetterOf(writer: CharacterRecord, reader: CharacterRecord) {
  const manner = ownManner(writer)
  const { submitCopy, options, body } = manner.asked
  const writing = written(body, manner, { me: reader.displayName })
  return { writing, submitCopy, options, skin: manner.envelope }
}

export function firstLetterOf(writer: CharacterRecord, reader: CharacterRecord): Writing {
  const manner = ownManner(writer)
  return written(manner.first, manner, { me: reader.displayName })
}

export function occasionLetterOf(
  occasion: 'bond' | 'festival',
  writer: CharacterRecord,
  reader: CharacterRecord,
  day = '',
): Writing {
  const template = OCCASION_LETTERS[mannerKeyOf(writer)]![occasion]
  return written(template, ownManner(writer), { me: reader.displayName, day })
}

export function answerTo(
  letter: StoredLetter,
  reader: CharacterRecord,
  writer: CharacterRecord,
  before: number,
): Writing {
  const manner = ownManner(writer)
  const me = reader.displayName
  if (letter.mailboxKey === 'time_capsule') {
    const when = writer.id === reader.id ? 'self' : (letter.ageSide ?? 'now')
    return written(CAPSULE_ANSWERS[when], manner, { me, age: String(letter.targetAge ?? '') })
  }
  const echo = echoOf(letter.body)
  const usable = manner.answers.filter((each) => echo || !each.includes('{echo}'))
  // Earlier answers move the choice along: with 3 usable ones, a `before` of 4 picks index 1. With
  // none usable the index is NaN, so the manner's first letter steps in.
  return written(usable[before % usable.length] ?? manner.first, manner, { me, echo: echo ?? '' })
}
