const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Made when first needed: the browser takes longer for it than for the whole chat list. */
let dayAndTime: Intl.DateTimeFormat | undefined
function inOwnLocale(at: Date): string {
  dayAndTime ??= new Intl.DateTimeFormat(undefined, {
    month: 'numeric',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
  })
  return dayAndTime.format(at)
}

/** Hour and minute for today, with the day before them for any other. */
export function formatMessageTimeLabel(time: string | null | undefined): string {
  const at = new Date(time || NaN)
  if (Number.isNaN(at.getTime())) return ''
  const clock = `${twoDigits(at.getHours())}:${twoDigits(at.getMinutes())}`
  if (at.toDateString() === new Date().toDateString()) return clock
  return navigator.language === 'zh-CN' ? `${at.getMonth() + 1}/${at.getDate()} ${clock}` : inOwnLocale(at)
}
