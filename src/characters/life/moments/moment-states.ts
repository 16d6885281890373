/*
 * Answers questions about the state of a moment: whether it has anything to show, whether
 * something is still being made, how long to wait before asking again and which hint to give. No
 * state is kept here; the caller counts the polls.
 */
import type { CharacterMoment, MomentStatus } from '../data/moment-records'

/**
 * The first 30 polls take 60 seconds; from then on the wait is 5 seconds, so 78 polls last 60 + 48
 * × 5 = 300 seconds.
 */
const QUICK_POLLS = 30
const QUICK_POLL_MS = 2000
const SLOW_POLL_MS = 5000

type Moment = CharacterMoment | null | undefined

export const isProcessingStatus = (status: MomentStatus | undefined): boolean => status === 'processing'

/**
 * Text of spaces counts as nothing. A picture alone is enough, and extraText lets a caller add
 * words that aren't in these fields.
 */
export function hasMomentContent(moment: Moment, extraText = ''): boolean {
  const { todayOutfit, currentThought, innerVoice, momentPhoto } = moment ?? {}
  return [todayOutfit, currentThought, innerVoice, extraText, momentPhoto?.imageUrl].some((text) =>
    text?.trim(),
  )
}

/** There is nothing to see, and nothing on its way. */
export const isMomentBlankIdle = (moment: Moment, extraText = ''): boolean =>
  !hasMomentContent(moment, extraText) && (moment?.momentPhoto.status ?? 'idle') === 'idle'

export function hasPendingMomentWork(moment: Moment, isRefreshPending: boolean): boolean {
  // A pending refresh counts even without a moment; without either there is nothing to wait for.
  if (isRefreshPending || !moment) return isRefreshPending
  const { momentPhoto, innerVoiceAudio, innerVoiceDisplay, innerVoiceZh } = moment
  return [momentPhoto, innerVoiceAudio, innerVoiceDisplay, innerVoiceZh].some(({ status }) =>
    isProcessingStatus(status),
  )
}

export const momentPollDelayMs = (pollsDone: number): number =>
  pollsDone < QUICK_POLLS ? QUICK_POLL_MS : SLOW_POLL_MS

/** Under a moment that has nothing to show. */
export function momentRefreshHint(
  isRefreshPending: boolean,
  hasStalled: boolean,
  isAutoRefreshOff: boolean,
): string {
  if (isRefreshPending && hasStalled) return '这次更新还没完成，可以重试'
  if (!isRefreshPending && isAutoRefreshOff) return '暂未自动更新，可手动更新此刻'
  return '点击【更新此刻】查看'
}
