import { daysInMonth } from '../data/profile-dates'

export interface DateText {
  /** "03-09" */
  birthday: string
  /** Empty when the text names none. */
  birthYear: string
  /** The part of the text that holds the date. */
  source: string
}

const FULL_DATE = /(\d{4})\s*[年/.-]\s*(\d{1,2})\s*[月/.-]\s*(\d{1,2})\s*日?/
const MONTH_AND_DAY = /()(\d{1,2})\s*[月/.-]\s*(\d{1,2})\s*日?/

export function parseDateText(text: string): DateText | null {
  const [source, birthYear = '', month = '', day = ''] =
    FULL_DATE.exec(text) ?? MONTH_AND_DAY.exec(text) ?? []
  const days = Number(month) <= 12 ? daysInMonth(Number(month), Number(birthYear) || undefined) : 0
  const isThere = Number(month) >= 1 && Number(day) >= 1 && Number(day) <= days
  if (!source || !isThere) return null
  return { birthday: `${month.padStart(2, '0')}-${day.padStart(2, '0')}`, birthYear, source: source.trim() }
}

/** The first number that can be a year; '' when there is none. */
export const findYear = (text: string): string =>
  text.match(/\d+/g)?.find((digits) => digits.length === 4 && digits >= '1000' && digits <= '2099') ?? ''
