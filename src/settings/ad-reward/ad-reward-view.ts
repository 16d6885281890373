export interface AdRewardSheet {
  eyebrow: string
  title: string
  /** Whether another ad may follow at once. */
  action: 'again' | 'close'
}

/** What the user is told after one ad, and what the play log says of it. */
export interface AdRewardView {
  message: string
  toast: string | null
  sheet: AdRewardSheet | null
  log: string | null
  detail: string | null
}

export type GrantStatus = 'granted' | 'closed' | 'later'

const LOG_CODES = new Map([
  ['这个包没有广告插件', '没插件'],
  ['只有壳里能播', '不在壳里'],
  ['配置没读到', '配置没读到'],
  ['广告没开', '广告没开'],
  ['今天次数用完了', '今天次数用完了'],
  ['会话没建成', '会话没建成'],
  ['广告没初始化', '没初始化'],
  ['暂时无法观看广告', '没拉到'],
  ['正在观看广告', '正在播'],
  ['没有观看完成', '没看完'],
  ['观看完成', '看完'],
  ['没播成', '没播成'],
])

/** One short text says it all: a failure, or an ad that brings nothing. */
export function adTextView(text: string, detail: string | null = null): AdRewardView {
  return { message: text, toast: text, sheet: null, log: LOG_CODES.get(text) ?? null, detail }
}

export function adGrantView(status: GrantStatus, amountText: string, mayGoOn: boolean): AdRewardView {
  if (status === 'closed') return adTextView('观看完成')
  if (status === 'later') return { ...adTextView('奖励稍后到账'), log: '看完' }
  const sheet: AdRewardSheet = {
    eyebrow: '本次已到账',
    title: amountText,
    action: mayGoOn ? 'again' : 'close',
  }
  return { message: `${sheet.eyebrow} ${sheet.title}`, toast: null, sheet, log: '看完', detail: null }
}

const PLUGIN_ERRORS: readonly [text: string, ...words: string[]][] = [
  ['暂时无法观看广告', 'ads_load_failed', 'ads_load_timeout', 'ads_not_ready'],
  ['正在观看广告', 'ads_busy'],
  ['广告没初始化', 'ads_not_initialized', 'ads_init_failed', 'ads_app_id_locked'],
]

/** What became of an ad that the phone couldn't show. */
export function adFailureView(failure: unknown): AdRewardView {
  const message = failure instanceof Error ? failure.message : String(failure)
  const known = PLUGIN_ERRORS.find(([, ...words]) => words.some((word) => message.includes(word)))
  return adTextView(known?.[0] ?? '没播成', failureDetail(message))
}

function failureDetail(message: string): string | null {
  if (message.includes('ads_mapping_missing')) return 'ads_mapping_missing'
  const [, said] = /(?:ads_load_failed|ads_play_failed):([\s\S]{1,400})/.exec(message) ?? []
  if (!said) return null
  // A report takes one line.
  const line = said.replace(/[\p{Cc}\s]+/gu, ' ').trim()
  return line.slice(0, 200) || null
}
