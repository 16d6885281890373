const clock = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const
const timeOnly = new Intl.DateTimeFormat(undefined, clock)
const dayAndTime = new Intl.DateTimeFormat(undefined, { month: 'numeric', day: 'numeric', ...clock })

/** Hour and minute for today, with the day before them for any other. */
export function formatMessageTimeLabel(time: string | null | undefined): string {
  const at = new Date(time || NaN)
  if (Number.isNaN(at.getTime())) return ''
  const isToday = at.toDateString() === new Date().toDateString()
  return (isToday ? timeOnly : dayAndTime).format(at)
}
