/** "3月9日 08:05" */
export function formatPhotoTime(time: number, timeZone = 'Asia/Shanghai'): string {
  // The parts are picked by type, so the order below doesn't depend on the locale's pattern; h23
  // writes midnight as 00, not 24.
  const parts = new Intl.DateTimeFormat('zh-CN', {
    timeZone,
    month: 'numeric',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
  }).formatToParts(time)
  const part = (type: Intl.DateTimeFormatPartTypes) => parts.find((it) => it.type === type)?.value ?? ''
  return `${Number(part('month'))}月${Number(part('day'))}日 ${part('hour')}:${part('minute')}`
}
