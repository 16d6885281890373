/**
 * Turns times and counts into short Chinese labels and gives each seed a lasting gradient.
 * `formatTalkTime` hands anything younger than a day to `formatRelativeTime`. Avatar and banner
 * draw on the same choice, so one seed gives both the same background.
 */
const MINUTE = 60_000

export function formatRelativeTime(time: string, now = Date.now()): string {
  const at = Date.parse(time)
  if (Number.isNaN(at)) return ''
  // Rounded down at each step, so 1439 minutes are 23 hours. A time in the future gives a negative
  // number and reads as just now.
  const minutes = Math.floor((now - at) / MINUTE)
  if (minutes < 1) return '刚刚'
  if (minutes < 60) return `${minutes}分钟前`
  const hours = Math.floor(minutes / 60)
  if (hours < 24) return `${hours}小时前`
  const days = Math.floor(hours / 24)
  if (days < 30) return `${days}天前`
  const date = new Date(at)
  return `${date.getMonth() + 1}月${date.getDate()}日`
}

/** Of a conversation, which shows its date after a day. */
export function formatTalkTime(time: string, now = Date.now()): string {
  const at = new Date(time)
  // For an unreadable time the comparison with NaN is false, so `formatRelativeTime` gets it and
  // returns an empty text.
  const isOld = now - at.getTime() >= 24 * 60 * MINUTE
  return isOld
    ? at.toLocaleDateString('zh-CN', { month: 'numeric', day: 'numeric' })
    : formatRelativeTime(time, now)
}

export function formatCount(count: number): string {
  // 12345 gives `1.2w`, and a trailing `.0` is cut. The unit is chosen before rounding, so 9999
  // becomes `10k`, not `1w`.
  const short = (unit: number, letter: string) => `${(count / unit).toFixed(1).replace('.0', '')}${letter}`
  if (count >= 10_000) return short(10_000, 'w')
  return count >= 1000 ? short(1000, 'k') : String(count)
}

const slope = (from: string, to: string): string => `linear-gradient(135deg, ${from} 0%, ${to} 100%)`

/** What a blogger without a picture wears. */
const X_AVATAR_GRADIENTS = [
  { background: slope('#FF6B6B', '#FF8E53'), color: '#ffffff' },
  { background: slope('#4facfe', '#00f2fe'), color: '#ffffff' },
  { background: slope('#FF0844', '#FFB199'), color: '#ffffff' },
  { background: slope('#43e97b', '#38f9d7'), color: '#0f172a' },
  { background: slope('#fa709a', '#fee140'), color: '#0f172a' },
  { background: slope('#f83600', '#f9d423'), color: '#ffffff' },
  { background: slope('#c471ed', '#f64f59'), color: '#ffffff' },
  { background: '#1d9bf0', color: '#ffffff' },
] as const

/** Only the shifted part is held to 32 bits, as the colours were first given out. */
function nameHash(seed: string): number {
  let hash = 5381
  // The running sum may grow beyond 32 bits. Cutting it as well could flip its sign, and with it
  // the colour of a long seed.
  for (let at = 0; at < seed.length; at++) hash = ((hash | 0) << 5) + hash + seed.charCodeAt(at)
  return hash
}

/**
 * `'a'` hashes to 177670, which leaves 6 when divided by 8 and so takes the seventh gradient.
 * `Math.abs` keeps a negative hash within the table. An empty or missing seed takes the first.
 */
export function avatarGradientFor(seed: string | null | undefined) {
  return X_AVATAR_GRADIENTS[seed ? Math.abs(nameHash(seed)) % X_AVATAR_GRADIENTS.length : 0]!
}

export function bannerGradientStyle(seed: string | null | undefined) {
  return { background: avatarGradientFor(seed).background, opacity: 0.9 }
}
