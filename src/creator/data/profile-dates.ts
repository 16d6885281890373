/** The form of the staged creation. */
export const TUIJIAN_V2_TEMPLATE_KEY = 'ca_tuijian_v2'

export const MBTI_CODES = [
  'INTJ',
  'INTP',
  'ENTJ',
  'ENTP',
  'INFJ',
  'INFP',
  'ENFJ',
  'ENFP',
  'ISTJ',
  'ISFJ',
  'ESTJ',
  'ESFJ',
  'ISTP',
  'ISFP',
  'ESTP',
  'ESFP',
] as const

/** Each sign up to the day before the number: month × 100 + day. */
const ZODIAC = [
  [120, '摩羯座'],
  [219, '水瓶座'],
  [321, '双鱼座'],
  [420, '白羊座'],
  [521, '金牛座'],
  [622, '双子座'],
  [723, '巨蟹座'],
  [823, '狮子座'],
  [923, '处女座'],
  [1024, '天秤座'],
  [1123, '天蝎座'],
  [1222, '射手座'],
  [1232, '摩羯座'],
] as const
const SHORT_MONTHS = [4, 6, 9, 11]
const MOST_YEARS = 150
const FIRST_YEAR = 1800

export interface MonthAndDay {
  month: number
  day: number
}

type Text = string | number | null | undefined

const textOf = (value: Text): string => String(value ?? '').trim()
/**
 * Text such as "12.5" gives null. Blank text gives 0, which the lower bounds for a birth year turn
 * away.
 */
const wholeOf = (value: Text): number | null => (/^-?\d*$/.test(textOf(value)) ? Number(textOf(value)) : null)
/**
 * Makes days comparable within a year: 03-09 becomes 309 and comes before 1024.
 */
const numberOf = ({ month, day }: MonthAndDay): number => month * 100 + day
const isLeapYear = (year: number): boolean => year % 400 === 0 || (year % 4 === 0 && year % 100 !== 0)

/** Without a year February has its longest form. */
export function daysInMonth(month: number, year?: number): number {
  if (month === 2) return year === undefined || isLeapYear(year) ? 29 : 28
  return SHORT_MONTHS.includes(month) ? 30 : 31
}

/** A birthday is written as month and day: "03-09". */
export function parseBirthday(birthday: Text): MonthAndDay | null {
  const [, month, day] = /^(\d\d)-(\d\d)$/.exec(textOf(birthday))?.map(Number) ?? []
  // A part of 00 is refused like text that doesn't match. 02-29 passes, since no year is known
  // here.
  if (!month || !day || month > 12 || day > daysInMonth(month)) return null
  return { month, day }
}

/**
 * Zero and NaN become 1.
 */
const clamp = (value: number, most: number): number => Math.min(most, Math.max(1, Math.trunc(value) || 1))

export function formatBirthday(month: number, day: number): string {
  // The month comes first because the day's limit depends on it: 2 and 30 give "02-29", 13 and 31
  // give "12-31".
  const shown = clamp(month, 12)
  return [shown, clamp(day, daysInMonth(shown))].map((part) => String(part).padStart(2, '0')).join('-')
}

export function zodiacForBirthday(birthday: Text): string {
  const parsed = parseBirthday(birthday)
  // The first bound above the day wins: 01-19 is 119, below 120, and so 摩羯座, while 01-20 goes on
  // to 219 and is 水瓶座. 12-25 needs the last row, which closes the year.
  return (parsed && ZODIAC.find(([bound]) => bound > numberOf(parsed))?.[1]) || ''
}

/**
 * A birthday that is today isn't ahead, so the new age counts from that day on. An unknown one
 * counts as past.
 */
const isStillAhead = (birthday: MonthAndDay | null, today: Date): boolean =>
  birthday !== null && numberOf(birthday) > numberOf({ month: today.getMonth() + 1, day: today.getDate() })

function birthYearFromAge(age: Text, birthday: Text, today: Date): number | null {
  const years = wholeOf(age)
  if (years === null || years < 0 || years > MOST_YEARS) return null
  // On 05-10 of 2024, age 30 gives 1994 for the birthday 05-10, but 1993 for 06-01, which is yet
  // to come.
  return today.getFullYear() - years - (isStillAhead(parseBirthday(birthday), today) ? 1 : 0)
}

export function ageFromBirthYear(birthYear: Text, birthday: Text, today = new Date()): string {
  const year = wholeOf(birthYear)
  const parsed = parseBirthday(birthday)
  // The day is checked again with the year: 02-29 in a common year has no age.
  if (year === null || year < FIRST_YEAR || !parsed || parsed.day > daysInMonth(parsed.month, year)) return ''
  const age = today.getFullYear() - year - (isStillAhead(parsed, today) ? 1 : 0)
  return age >= 0 && age <= MOST_YEARS ? String(age) : ''
}

/** The year and day of birth that go with an age; a leap day moves in a common year. */
export function birthFieldsFromAge(
  age: Text,
  birthday: Text,
  today = new Date(),
): { birthYear: string; birthday: string } | null {
  const parsed = parseBirthday(birthday)
  const year = birthYearFromAge(age, birthday, today)
  if (!parsed || year === null) return null
  const day = Math.min(parsed.day, daysInMonth(parsed.month, year))
  const fitting = formatBirthday(parsed.month, day)
  // The year is worked out again because the moved day may have been reached already. On 02-28 of
  // 2023, age 20 with 02-29 first gives 2002; moved to 02-28 the birthday is today, and the year
  // becomes 2003.
  return { birthYear: String(birthYearFromAge(age, fitting, today)), birthday: fitting }
}

function isBirthYearConsistent(birthYear: Text, birthday: Text, today: Date): boolean {
  const year = wholeOf(birthYear)
  const parsed = parseBirthday(birthday)
  const thisYear = today.getFullYear()
  // The year has to lie within the last 150, this one included.
  if (!parsed || year === null || year < thisYear - MOST_YEARS || year > thisYear) return false
  return parsed.day <= daysInMonth(parsed.month, year)
}

export function pronounForGender(gender: unknown): '他' | '她' | 'Ta' {
  const text = typeof gender === 'string' ? gender.trim() : ''
  if (text === '男') return '他'
  return text === '女' ? '她' : 'Ta'
}

/** How many of the six basics of a character are there. */
export function countCompletedBasics(
  profile: Record<string, unknown>,
  displayName: string,
  today = new Date(),
): number {
  // Only text counts as filled in; a number, such as an age of 20, doesn't.
  const has = (value: unknown): boolean => typeof value === 'string' && value.trim() !== ''
  const {
    gender,
    age,
    birth_year: year,
    birthday,
    personality,
    mbti,
    occupation,
    hobbies,
    relationship,
  } = profile
  // Some basics need several entries: an age counts only with a fitting birth year and birthday,
  // and an occupation only with at least one hobby. Personality and MBTI stand in for each other
  // and count once.
  return [
    has(gender),
    has(age) && isBirthYearConsistent(year as Text, birthday as Text, today),
    has(personality) || has(mbti),
    has(occupation) && Array.isArray(hobbies) && hobbies.some(has),
    has(relationship),
    has(displayName),
  ].filter(Boolean).length
}
