/*
 * Reads text line by line and moves labelled values into a profile, while the remaining lines
 * become the body. Each taker stores what it can and answers whether the line was used up; if not,
 * the line stays in the body, so a value can appear in both places. After a label for the setting,
 * every further line belongs to the body, and only birthdays and birth years are still picked out
 * of it. The first value stored for a field stays, except that tags are merged.
 */
import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { LONG_TEXT_MAX_LENGTH } from '@/characters/data/profile-limits'
import { MAX_TAGS, TAG_MAX_LENGTH } from '@/characters/data/tag-list'
import { numberFieldBounds } from '../data/field-settings'
import { ageFromBirthYear } from '../data/profile-dates'
import { profileText } from '../data/profile-text'
import { findYear, parseDateText } from './date-text'
import { IMPORT_GENDER_WORDS, IMPORT_LABEL_ALIASES, type ImportTarget } from './import-labels'

type Fields = readonly EditorTemplateField[]

export interface LabelledLines {
  name: string
  profile: StructuredProfile
  /** Every line that the profile couldn't take whole. */
  body: string
}

/**
 * Both kinds of colon count, and the first one ends the label. The length limit keeps a long
 * sentence with a colon from being looked up as a label.
 */
const LABELLED = /^([^:：]{1,12})[:：]\s*([^]*)$/
const LABELLED_IN_BODY = /^([^:：]{1,8}?)\s*[:：]\s*([^]*)$/
/**
 * Letters on either side rule out a match inside a longer word, while INFP-T still gives INFP.
 */
const MBTI = /(?:^|[^a-z])([ei][ns][tf][jp])(?![a-z])/i
const NAME_END = /[，,。；;、]/
/** What may stay around a date or a year. */
const REST_OF_DATE = /^[\s，,。；;、]*$/
const REST_OF_YEAR = /^[\s，,。；;、年]*$/
/**
 * Stands in for an unknown birthday. The last day of the year gives the lowest possible age, so a
 * year alone passes only if the age limit is met either way.
 */
const LAST_BIRTHDAY = '12-31'
const SENTENCE = /[。！？!?]/
const TAG_SEPARATOR = /[、,，/；;|]/

const labelOf = (label: string) => IMPORT_LABEL_ALIASES.get(label.trim().toLowerCase())

export function readLabelledLines(text: string, fields: Fields): LabelledLines {
  const lines: string[] = []
  const values = createImportValues(fields)
  let isBody = false

  function readInBody(line: string): void {
    // The line is kept first, whatever the fields take from it, since the setting should stay as
    // it was written. That is why the answer of take is ignored here.
    lines.push(line)
    const [, label = '', value = ''] = LABELLED_IN_BODY.exec(line.trim()) ?? []
    const target = labelOf(label)
    if (target === 'birthday') values.take(target, value)
    else if (target === 'birth_year') values.fillBirthYear(value)
  }

  for (const line of text.split('\n').map((each) => each.trimEnd())) {
    const [, label = '', given = ''] = (!isBody && LABELLED.exec(line)) || []
    const target = labelOf(label)
    const value = given.trim()
    if (!line) lines.push('')
    else if (isBody) readInBody(line)
    else if (target === 'body') {
      isBody = true
      if (value) lines.push(value)
    } else if (!target || (value && !values.take(target, value))) lines.push(line)
  }
  return {
    ...values.result(),
    body: lines
      .join('\n')
      .replace(/\n{3,}/g, '\n\n')
      .trim(),
  }
}

/** What the labelled lines give a profile. The first value of a field stays. */
function createImportValues(fields: Fields) {
  const profile: StructuredProfile = {}
  let name = ''

  const fieldOf = (key: string) => fields.find((field) => field.key === key)

  function optionOf(key: string, text: string): string {
    const wanted = text.trim()
    const options = wanted ? fieldOf(key)?.options : []
    // Either the value or the label of an option may match, but the value is what gets stored. No
    // match gives '', which store refuses.
    return options?.find(({ value, label }) => value === wanted || label.trim() === wanted)?.value ?? ''
  }

  function store(key: string, value: string): boolean {
    const known = profileText(profile, key)
    if (value && !known) profile[key] = value
    // Repeating the stored value counts as taken. After 女, another 女 uses up its line, while 男 is
    // refused and its line stays.
    return value !== '' && (!known || known === value)
  }

  function takeName(value: string): boolean {
    if (name) return false
    // 林晚，24岁 gives the name 林晚 and then false, because the name isn't the whole value. If nothing
    // stands before the first separator, the whole value is the name.
    const first = value.split(NAME_END)[0]?.trim() || value
    name = first.replace(/\s+/g, ' ')
    return name === value
  }

  /** Nobody becomes younger than the form allows. */
  function storeYear(year: string): boolean {
    const age = ageFromBirthYear(year, profileText(profile, 'birthday') || LAST_BIRTHDAY)
    const isTooYoung = age !== '' && Number(age) < numberFieldBounds(fieldOf('age')).min
    return fieldOf('birth_year') !== undefined && !isTooYoung && store('birth_year', year)
  }

  function takeBirthday(value: string): boolean {
    const date = parseDateText(value)
    if (!date || !fieldOf('birthday')) return false
    const { birthday, birthYear, source } = date
    // Day and year are stored separately before the results are joined, so a refused year doesn't
    // cost the day.
    const isDayStored = store('birthday', birthday)
    const isYearStored = !birthYear || storeYear(birthYear)
    // An age is set only when the profile holds both parts of this very date, not a day or year
    // from an earlier line.
    const isWhole = profile.birthday === birthday && profile.birth_year === birthYear
    const age = fieldOf('age') && isWhole && ageFromBirthYear(birthYear, birthday)
    if (age) profile.age = age
    return isDayStored && isYearStored && REST_OF_DATE.test(value.replace(source, ''))
  }

  function takeBirthYear(value: string): boolean {
    const year = findYear(value)
    return storeYear(year) && REST_OF_YEAR.test(value.replace(year, ''))
  }

  function takeExpressionStyle(value: string): boolean {
    const field = fieldOf('expression_style')
    if (!field || value.length > (field.maxLength || LONG_TEXT_MAX_LENGTH)) return false
    return store('expression_style', value)
  }

  function personalityOf(value: string): string {
    // The whole value is tried first, in case one option contains a separator itself.
    const whole = optionOf('personality', value)
    if (whole) return whole
    const parts = value.split(/[、,，/·\s]+/).filter(Boolean)
    const matched = new Set(parts.map((part) => optionOf('personality', part)))
    // At most two different, known options pass. 温柔、傲娇 is joined again; a third part, a repeated
    // one or an unknown one gives ''.
    const isKnown = parts.length <= 2 && matched.size === parts.length && !matched.has('')
    return isKnown ? [...matched].join('、') : ''
  }

  function takeTags(key: string, value: string): boolean {
    const field = fieldOf(key)
    // Sentence punctuation marks the value as prose, which isn't cut into tags.
    const parts = SENTENCE.test(value) ? [] : splitTags(value)
    const tags = parts.slice(0, MAX_TAGS).map((tag) => tag.slice(0, TAG_MAX_LENGTH))
    const known = profile[key]
    // Earlier tags come first and duplicates fall away. If the union is over MAX_TAGS, nothing of
    // the new line is added.
    const all = [...new Set([...(Array.isArray(known) ? known : splitTags(known)), ...tags])]
    if (!field || !tags.length || all.length > MAX_TAGS) return false
    profile[key] = field.inputType === 'tags' ? all : all.join('、')
    // Shortened or dropped tags are stored all the same, but false keeps the original line in the
    // body.
    return parts.length === tags.length && parts.every((part) => part.length <= TAG_MAX_LENGTH)
  }

  const takers: Record<Exclude<ImportTarget, 'body'>, (value: string) => boolean> = {
    name: takeName,
    gender: (value) => store('gender', optionOf('gender', IMPORT_GENDER_WORDS.get(value) ?? value)),
    mbti(value) {
      const code = MBTI.exec(value)?.[1]?.toUpperCase() ?? ''
      return store('mbti', optionOf('mbti', code)) && value.toUpperCase() === code
    },
    // The second lookup lets 双鱼 find the option 双鱼座.
    zodiac: (value) => store('zodiac', optionOf('zodiac', value) || optionOf('zodiac', `${value}座`)),
    birthday: takeBirthday,
    birth_year: takeBirthYear,
    expression_style: takeExpressionStyle,
    personality: (value) => store('personality', personalityOf(value)),
    relationship: (value) => store('relationship', optionOf('relationship', value)),
    occupation: (value) => takeTags('occupation', value),
    hobbies: (value) => takeTags('hobbies', value),
  }

  return {
    /** False when the line holds more than the profile took. */
    take: (target: keyof typeof takers, value: string): boolean => takers[target](value),
    fillBirthYear(value: string): void {
      storeYear(findYear(value))
    },
    result: () => ({ name, profile }),
  }
}

const splitTags = (value: unknown): string[] =>
  (typeof value === 'string' ? value.split(TAG_SEPARATOR) : []).map((tag) => tag.trim()).filter(Boolean)
