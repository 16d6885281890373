/*
 * Turns raw balances into the label, number and unit pieces of the wallet lines, and into one
 * sentence about time-limited batteries. Values of unknown type go through wholeCount or
 * callDurationParts first, so the line builders work with floored numbers and leave out what has
 * nothing to count. callDurationText joins the same parts that the duration line spreads into its
 * fields, so both read alike.
 */
import type { BatteryAssets } from './battery-assets'

export interface WalletLine {
  key: 'voice' | 'duration' | 'chatCoin'
  lead: string
  value: string
  trail: string
  value2?: string
  trail2?: string
}

type Duration = Pick<WalletLine, 'value' | 'trail' | 'value2' | 'trail2'>

const SAMPLE_CHAT_COINS = 12

/** Balances may come as texts. Whatever isn't a positive number counts as nothing. */
export function wholeCount(value: unknown): number {
  const number = typeof value === 'number' || typeof value === 'string' ? Number(value) : 0
  return Number.isFinite(number) && number > 0 ? Math.floor(number) : 0
}

export function callDurationParts(seconds: unknown): Duration | null {
  // Number('') is 0, so blank text is ruled out here; otherwise it would read as 0秒 instead of
  // giving null.
  const isNumeric = typeof seconds === 'number' || (typeof seconds === 'string' && seconds.trim() !== '')
  const total = isNumeric ? Number(seconds) : NaN
  if (!Number.isFinite(total) || total < 0) return null
  const whole = Math.floor(total)
  if (whole < 60) return { value: String(whole), trail: '秒' }
  const rest = whole % 60
  const minutes = { value: String(Math.floor(whole / 60)), trail: '分钟' }
  // 3725 gives 62分钟 and 5秒, as minutes aren't gathered into hours; 120 leaves no rest and stays at
  // 2分钟.
  return rest ? { ...minutes, value2: String(rest), trail2: '秒' } : minutes
}

export function callDurationText(seconds: unknown): string {
  const { value = '', trail = '', value2 = '', trail2 = '' } = callDurationParts(seconds) ?? {}
  return value + trail + value2 + trail2
}

export function walletSecondaryLines(voiceCards: unknown, callSeconds: unknown): WalletLine[] {
  const lines: WalletLine[] = []
  const cards = wholeCount(voiceCards)
  // callDurationParts turns 0 into 0秒, so this check is what keeps an empty duration line away.
  const duration = wholeCount(callSeconds) > 0 ? callDurationParts(callSeconds) : null
  if (cards) lines.push({ key: 'voice', lead: '音色卡', value: String(cards), trail: '张' })
  if (duration) lines.push({ key: 'duration', lead: '通话时长', ...duration })
  return lines
}

export function chatCoinWalletLine(balance: unknown): WalletLine | null {
  const count = wholeCount(balance)
  return count ? { key: 'chatCoin', lead: '聊天电池', value: String(count), trail: '个' } : null
}

export function chatCoinDisplayBalance(balance: unknown, isDebugWalletOn: boolean): number | null {
  return wholeCount(balance) || (isDebugWalletOn ? SAMPLE_CHAT_COINS : null)
}

/** Which of the batteries won't last, and until when the next ones do. '' without any. */
export function limitedRewardText(reward: BatteryAssets['limitedReward']): string {
  const { total = 0, expiringRemaining = 0, expireAt } = reward ?? {}
  // Written as a negation so that NaN ends here too.
  if (!(total > 0)) return ''
  const all = `含限时电池 ${total} 个`
  const time = new Date(expireAt ?? '')
  // A missing or unreadable date gives NaN, and then only the total is told.
  if (!(expiringRemaining > 0) || Number.isNaN(time.getTime())) return all
  const clock = [time.getHours(), time.getMinutes(), time.getSeconds()]
    .map((part) => String(part).padStart(2, '0'))
    .join(':')
  return `${all}，其中 ${expiringRemaining} 个将于 ${time.getMonth() + 1}月${time.getDate()}日 ${clock} 到期`
}
