/*
 * Turns product, limit, campaign and pack data into the short texts and icon classes that the
 * store shows. The functions depend on their arguments and the constants here alone. Absent values
 * lead to an empty text, a stock word or a dash, so callers can show the result without checks of
 * their own.
 */
import type { BatteryProduct, BundleItem } from './products'

export const ASSET_TYPE_LABELS: Readonly<Record<string, string>> = {
  COIN: '通用小电池',
  CHAT_COIN: '聊天电池',
  VOICE_CARD: '音色卡',
  CALL_DURATION: '秒通话时长',
}
export const VOICE_CARD_ICON_CLASS = 'ph-bold ph-cardholder'
export const BATTERY_ICON_CLASS = 'ph-bold ph-battery-charging'
export const CAMPAIGN_PRODUCT_LABEL = '活动商品'

const STANDARD_BADGES = ['推荐', '新品']

type Product = Partial<
  Pick<BatteryProduct, 'assetType' | 'assetAmount' | 'unitName' | 'displayName' | 'caption'>
>

export const isVoiceCardProduct = ({ assetType }: Product): boolean => assetType === 'VOICE_CARD'

export const productIconClass = (product: Product): string =>
  isVoiceCardProduct(product) ? VOICE_CARD_ICON_CLASS : BATTERY_ICON_CLASS

/**
 * An amount of 0 is shown as "0", since only null and undefined become empty; an empty unit name
 * does get the usual word.
 */
export function coinProductDisplay({ assetAmount, unitName }: Product) {
  return { amount: String(assetAmount ?? ''), unit: unitName || '小电池', iconClass: BATTERY_ICON_CLASS }
}

export function voiceCardProductDisplay({ displayName, caption }: Product) {
  return { title: displayName || '音色卡', hint: caption?.trim() ?? '', iconClass: VOICE_CARD_ICON_CLASS }
}

/** The usual badges say nothing and aren't shown. */
export function isCustomBadge(badge: string | null | undefined): boolean {
  const text = badge?.trim() ?? ''
  return text !== '' && !STANDARD_BADGES.includes(text)
}

/**
 * The second argument wins, and the first steps in when it is empty or absent.
 */
export function priceTextOr(fallback: string | undefined, preferred: string | undefined): string {
  return (preferred || fallback || '').trim() || '—'
}

/**
 * Numeric text counts too, so '2' limits to two. Zero, negative numbers, fractions and absent
 * values mean no limit text.
 */
export function purchaseLimitText(limit: unknown): string {
  const count = typeof limit === 'string' && !limit.trim() ? 0 : Number(limit ?? 0)
  return Number.isInteger(count) && count > 0 ? `限购${count}次` : ''
}

/**
 * A range with one unreadable end shows the other alone. The end_at mode ignores the start, and an
 * unknown mode gives an empty text.
 */
export function campaignTimeText(mode: string | undefined, start?: string, end?: string): string {
  const [from, until] = [shortTime(start), shortTime(end)]
  if (mode === 'end_at') return until && `至 ${until}`
  if (mode !== 'range') return ''
  return from && until ? `${from} 至 ${until}` : until || from
}

function shortTime(value: string | undefined): string {
  const time = new Date(value ?? '')
  if (Number.isNaN(time.getTime())) return ''
  const two = (number: number) => String(number).padStart(2, '0')
  // Uses the device's time zone. getMonth counts from 0, hence the + 1, and the month isn't
  // padded: 2026-03-05T09:30:00 becomes "3-05 09:30".
  return `${time.getMonth() + 1}-${two(time.getDate())} ${two(time.getHours())}:${two(time.getMinutes())}`
}

/** Says what a pack of several things holds. */
export function bundleContentsText(items: readonly BundleItem[] | null | undefined): string {
  const parts = (items ?? []).flatMap(({ itemType, quantity }) => {
    const type = String(itemType ?? '')
      .trim()
      .toUpperCase()
    // An empty array makes flatMap drop the item. A type without a label is shown by its own code
    // in capitals.
    return type && Number.isInteger(quantity) && quantity! > 0
      ? [`${quantity} ${ASSET_TYPE_LABELS[type] ?? type}`]
      : []
  })
  // Counted after unusable items are gone: 5 COIN and 0 COIN leave one part, so nothing is said.
  return parts.length < 2 ? '' : `包含：${parts.join('、')}`
}
