/**
 * Turns a Chinese sentence into the time, rhythm and subject of a reminder, and works out when a
 * repeated one is due again. One pattern cuts the sentence into parts, numerals are read as digits
 * or characters, and the date is then shifted by day, month or weekday in the server's local time.
 */
export interface Reminder {
  /** The next time, in milliseconds. */
  at: number
  repeat: 'none' | 'daily' | 'weekly'
  what: string
}

const DIGITS = '零一二三四五六七八九'
const SENTENCE =
  /^(?:(今天|明天)|(.{1,3})月(.{1,3})日|(每天)|每周(.))(凌晨|早上|上午|中午|下午|晚上)(.{1,3})点(?:(半)|(.{1,4})分)?(?:提醒|叫)我(.+)$/

/** Reads sentences such as 明天晚上八点提醒我喝水 or 明早7点叫我起床; null for everything else. */
export function readReminder(sentence: string, now = new Date()): Reminder | null {
  const found = SENTENCE.exec(sentence.trim().replace(/^(?:那你?)?明早/, '明天早上'))
  if (!found) return null
  const [, near, month, day, daily, weekday, period, hours, half, minutes, what = ''] = found
  const afterNoon = ['中午', '下午', '晚上'].includes(period ?? '')
  const hour = (numberOf(hours) % 12) + (afterNoon ? 12 : 0)
  const at = new Date(now.getFullYear(), now.getMonth(), now.getDate(), hour, half ? 30 : numberOf(minutes))
  // A minute of grace: at 8:00:30, 8:00 still counts as now.
  const isOver = () => at.getTime() < now.getTime() - 60_000

  if (near === '明天') at.setDate(at.getDate() + 1)
  if (month) {
    // Set in one call, as the month alone could overflow on the 31st.
    at.setMonth(numberOf(month) - 1, numberOf(day))
    if (isOver()) at.setFullYear(at.getFullYear() + 1)
  }
  // From Wednesday to Monday: (1 - 3 + 7) % 7 = 5 days.
  if (weekday) at.setDate(at.getDate() + (('日一二三四五六'.indexOf(weekday) - at.getDay() + 7) % 7))
  const repeat = daily ? 'daily' : weekday ? 'weekly' : 'none'
  if (isOver()) at.setDate(at.getDate() + DAYS[repeat])
  return Number.isNaN(at.getTime()) ? null : { at: at.getTime(), repeat, what: what.trim() }
}

const DAYS = { none: 0, daily: 1, weekly: 7 }

/** When a repeated reminder is due again; null for one that was meant once. */
export function nextTime({ at, repeat }: Reminder, now = Date.now()): number | null {
  if (repeat === 'none') return null
  const next = new Date(at)
  // Steps at least once, then past all missed times.
  do next.setDate(next.getDate() + DAYS[repeat])
  while (next.getTime() <= now)
  return next.getTime()
}

/** Up to 99, as people write it. */
function numberOf(text = '零'): number {
  if (/^\d+$/.test(text)) return Number(text)
  // 十二 splits into '' and 二, giving 12; 二十 into 二 and '', giving 20.
  const [tens, units] = text.includes('十') ? text.split('十') : ['零', text.replace('零', '') || '零']
  const valueOf = (digit = '') => (digit === '两' ? 2 : digit ? DIGITS.indexOf(digit) : 0)
  return (tens === '' ? 1 : valueOf(tens)) * 10 + valueOf(units)
}
