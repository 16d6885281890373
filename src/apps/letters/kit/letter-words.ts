/*
 * Turns the fields of a letter into the words shown for it: dates, salutation, signature, the
 * other party and the view to begin with. Dates go through one parser, and a missing or unreadable
 * one gives an empty label. Names fall back step by step, by rules that differ between the
 * functions: some end in a placeholder, others in an empty string.
 */
import type { Letter, MailboxCategory } from '../data/letter-records'

export const LETTER_MAILBOX_CATEGORIES: readonly { key: MailboxCategory; title: string }[] = [
  { key: 'all', title: '全部信箱' },
  { key: 'normal', title: '日常信' },
  { key: 'time_capsule', title: '时间胶囊' },
  { key: 'festival', title: '节日信' },
  { key: 'bond', title: '羁绊信' },
]

export function letterCategoryTitle(key: MailboxCategory): string {
  return LETTER_MAILBOX_CATEGORIES.find((category) => category.key === key)?.title ?? ''
}

type Time = string | number | undefined

const UNSIGNED = '未署名'
const FUTURE_SELF = '未来的自己'

const twoDigits = (value: number): string => String(value).padStart(2, '0')

function validDate(time: Time): Date | null {
  // NaN makes an invalid date, so undefined takes the same way out as an unreadable string. A time
  // of 0 is kept and means the epoch.
  const date = new Date(time ?? NaN)
  return Number.isNaN(date.getTime()) ? null : date
}

/** Relative: "今天", "昨天" or month and day; else the whole date. */
export function letterDateLabel(time: Time, relative = false): string {
  const date = validDate(time)
  if (!date) return ''
  const [month, day] = [date.getMonth() + 1, date.getDate()]
  if (!relative) return [date.getFullYear(), twoDigits(month), twoDigits(day)].join('.')
  const today = new Date()
  const isSameDay = (other: Date) => date.toDateString() === other.toDateString()
  if (isSameDay(today)) return '今天'
  // Moves the same Date object back, so isSameDay now compares with yesterday. On the 1st, day 0
  // rolls over into the month before.
  today.setDate(today.getDate() - 1)
  return isSameDay(today) ? '昨天' : `${month}月${day}日`
}

export function letterDateTimeLabel(time: Time, relative = false): string {
  const date = validDate(time)
  if (!date) return ''
  return `${letterDateLabel(time, relative)} · ${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`
}

export function letterFullDateTime(time: Time): string {
  const date = validDate(time)
  if (!date) return ''
  const [month, day, hour, minute] = [
    date.getMonth() + 1,
    date.getDate(),
    date.getHours(),
    date.getMinutes(),
  ].map(twoDigits)
  return `${date.getFullYear()}年${month}月${day}日 ${hour}点${minute}分`
}

export function letterSalutation(letter: Letter): string {
  const written = letter.salutation?.trim()
  if (written) return written
  return `致 ${letter.selfAddressed ? FUTURE_SELF : letter.recipientName?.trim() || UNSIGNED}`
}

/** None for a letter to nobody in particular. */
export function letterSalutationLine({ salutation, recipientName }: Letter): string {
  const name = recipientName?.trim()
  return salutation?.trim() || (name ? `致 ${name}` : '')
}

/** An empty name was meant so. */
export function letterSignatureName({ signatureName, signature, senderName }: Letter): string {
  // Only a missing signatureName falls through to the others: ?? stops at an empty string, while
  // || passes over it.
  return signatureName ?? (signature || senderName || '')
}

/** The other side, or which of one's own selves. */
export function letterCounterpartName(letter: Letter): string {
  const { selfAddressed, targetAge, direction, senderName, recipientName } = letter
  if (!selfAddressed) return (direction === 'mask_to_npc' ? recipientName : senderName) || UNSIGNED
  // An age of 0 counts as none. With a written salutation, age 30 and the recipient 小满 give
  // 30岁的小满.
  if (!letter.salutation?.trim()) return targetAge ? `${targetAge}岁的自己` : FUTURE_SELF
  const name = recipientName?.trim() || UNSIGNED
  return targetAge ? `${targetAge}岁的${name}` : name
}

/** Where the reader begins with it. */
export function letterReaderView({ locked, paperBody, readable }: Letter): 'cover' | 'reading' {
  if (locked) return 'cover'
  // Only an explicit false blocks reading; a letter with a body and no readable field passes.
  if (!paperBody || readable === false) throw new Error('letter_unreadable')
  return 'reading'
}
