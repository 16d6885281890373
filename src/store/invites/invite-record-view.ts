/*
 * Turns an invitation record into two short texts, one with its time and one with its reward; the
 * status decides which of them carries the status word.
 */
import type { InviteRecord } from './invite-reward-api'

const STATUSES: Readonly<Record<string, string>> = {
  GRANTED: '已到账',
  FAILED: '处理中',
  SUPPRESSED: '未发放',
}

const two = (value: number) => String(value).padStart(2, '0')

/** "3月5日 08:07", or in full "2024-03-05 08:07". */
export function inviteTime(value: string | null | undefined, inFull: boolean): string {
  const time = new Date(value ?? '')
  // The '' is filtered out by inviteRecordView, so no separator is left without a time before it.
  if (Number.isNaN(time.getTime())) return ''
  const clock = `${two(time.getHours())}:${two(time.getMinutes())}`
  const [month, day] = [time.getMonth() + 1, time.getDate()]
  return inFull ? `${time.getFullYear()}-${two(month)}-${two(day)} ${clock}` : `${month}月${day}日 ${clock}`
}

export function inviteRecordView({ status, createdAt, rewardAmount }: InviteRecord, inFull: boolean) {
  // A status outside the table, such as NEW, reads 发放中.
  const word = STATUSES[status] ?? '发放中'
  const time = inviteTime(createdAt, inFull)
  return {
    meta: status === 'GRANTED' ? time : [time, word].filter(Boolean).join(' · '),
    amount: status === 'SUPPRESSED' ? word : `+${rewardAmount}`,
  }
}
