/*
 * Turns the JSON of a character card into labelled text, followed by its sample dialogue and its
 * world book. Values are trimmed to strings first, and `joined` drops the empty ones, so an absent
 * field leaves neither a label nor a blank line.
 */
import { isDictionary, listOf, trimmedText } from '@/platform/read-values'

type Json = Record<string, unknown>

const textOrNumber = (value: unknown): string =>
  typeof value === 'number' && Number.isFinite(value) ? String(value) : trimmedText(value)
const joined = (parts: readonly string[], separator: string): string => parts.filter(Boolean).join(separator)

/** A character card of any program, as the labelled text that people paste. */
export function characterCardToText(card: Json): string {
  // Some cards wrap their fields in `data`, others have them at the top level.
  const fields = isDictionary(card.data) ? card.data : card
  const extensions = isDictionary(fields.extensions) ? fields.extensions : {}
  const textOf = (key: string) => trimmedText(fields[key])
  const birthday = textOrNumber(fields.birthday) || textOrNumber(fields.birth_date)
  const birthYear = textOrNumber(fields.birth_year) || textOrNumber(fields.birthyear)
  // The year gets its own line only when the birthday has no four digits in a row: '1999-03-09'
  // stands alone, while '03-09' with a birth year of 1999 gives both lines.
  const labelled = {
    姓名: textOf('name') || textOf('nickname'),
    性别: textOrNumber(fields.gender) || textOrNumber(extensions.gender),
    生日: birthday,
    出生年份: /\d{4}/.test(birthday) ? '' : birthYear,
    性格: textOf('personality'),
    设定: joined([textOf('description'), textOf('scenario')], '\n\n'),
  }
  // An empty value stays '' and gets no label, which lets `joined` remove it.
  const head = Object.entries(labelled).map(([label, value]) => value && `${label}：${value}`)
  const example = textOf('mes_example')
  const book = characterBookToText(fields.character_book)
  return joined(
    [joined(head, '\n'), example && `【对话示例】\n${example}`, book && `【世界书】\n${book}`],
    '\n\n',
  )
}

/** The book of a world: its entries one after the other, each under its title. */
export function characterBookToText(book: unknown): string {
  if (!isDictionary(book)) return trimmedText(book)
  if (!Array.isArray(book.entries)) return ''
  const name = trimmedText(book.name)
  return joined([name && `书名：${name}`, ...book.entries.map(entryToText)], '\n\n')
}

/**
 * `index` is the place in the whole list: an untitled third entry is called 条目 3 even if the first
 * two were empty and left out.
 */
function entryToText(entry: unknown, index: number): string {
  const content = isDictionary(entry) ? trimmedText(entry.content) : ''
  if (!isDictionary(entry) || !content) return ''
  const keys = joined(listOf(entry.keys).map(trimmedText), '、')
  const title = trimmedText(entry.name) || keys || `条目 ${index + 1}`
  // Keys follow in brackets only beside a name of its own. The name 王城 with the keys 城 and 都 gives
  // ◆ 王城（城、都）.
  const words = keys && keys !== title ? `（${keys}）` : ''
  return `◆ ${title}${words}${entry.enabled === false ? '（停用）' : ''}\n${content}`
}
