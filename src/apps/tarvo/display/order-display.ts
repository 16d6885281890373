/*
 * Turns statuses, error codes and names into what the pages show. For errors, textForCode looks
 * for a known code anywhere in the message, and what matches none goes on to friendlyErrorText.
 * Colours and covers come from the shop's name alone, so nothing has to be stored for them.
 */
import { friendlyErrorText } from '@/core/error-texts'

const STATUSES = ['paid', 'accepted', 'delivering', 'completed', 'cancelled'] as const
/**
 * Searched from the top by substring: a code that contains another one would have to stand before
 * it.
 */
const CART_TEXTS: [text: string, ...codes: string[]][] = [
  ['最多 99 件', 'tarvo_cart_quantity_invalid'],
  ['库存不足', 'tarvo_cart_quantity_exceeds_stock'],
  ['商品已失效', 'tarvo_sku_not_found', 'tarvo_sku_unavailable'],
]
const RECEIPT_TEXTS: [text: string, ...codes: string[]][] = [
  ['外卖还没送到', 'tarvo_receipt_not_delivered'],
  ['这单由收货人确认', 'tarvo_receipt_not_receiver', 'tarvo_receipt_not_self'],
]
const SHOP_COLORS = ['#F6A15A', '#F0B429', '#E07A4C', '#8FBC6A', '#E39B5B', '#D46A4C']

export type TarvoOrderStatus = (typeof STATUSES)[number] | 'unknown'

export function normalizeOrderStatus(status: unknown): TarvoOrderStatus {
  return STATUSES.find((known) => known === status) ?? 'unknown'
}

export function isActiveOrderStatus(status: unknown): boolean {
  return status === 'paid' || status === 'accepted' || status === 'delivering'
}

export const messageOf = (error: unknown): string =>
  error instanceof Error ? error.message : String(error ?? '')

/** The text of the first entry that has a code in the message. */
export function textForCode(
  texts: readonly (readonly [text: string, ...codes: string[]])[],
  message: string,
): string | undefined {
  return texts.find(([, ...codes]) => codes.some((code) => message.includes(code)))?.[0]
}

export function receiptErrorText(error: unknown): string {
  return (
    textForCode(RECEIPT_TEXTS, messageOf(error)) || friendlyErrorText(error, { fallback: '确认收货失败' })
  )
}

/** Empty for a failure that says nothing to people; the cart has already been put right. */
export function cartErrorText(code: string | null | undefined): string {
  if (!code) return ''
  const known = textForCode(CART_TEXTS, code)
  if (known) return known
  const text = friendlyErrorText(code, { fallback: '' })
  // A text equal to the code means that no wording was found, and a raw code isn't shown to
  // people.
  return text === code.trim() ? '' : text
}

export function shopColor(name: string): string {
  // Taking the remainder at each step keeps the sum a valid index: "AB" gives 65 % 6 = 5, then (5
  // + 66) % 6 = 5, the last colour. An empty name gives the first.
  const sum = [...name].reduce((before, sign) => (before + sign.charCodeAt(0)) % SHOP_COLORS.length, 0)
  return SHOP_COLORS[sum]!
}

export const shopCoverStyle = (name: string): string => `linear-gradient(160deg, #fff6d8, ${shopColor(name)})`

/**
 * Spreading splits by code point, so an emoji at the start isn't cut in half.
 */
export const firstSign = (name: string | null | undefined): string => [...(name ?? '').trim()][0] ?? ''

export function formatOrderNo(value: unknown): string {
  // The look-ahead prevents a space at the end: 12345678 becomes "1234 5678".
  return String(value ?? '')
    .replace(/\D/g, '')
    .replace(/(\d{4})(?=\d)/g, '$1 ')
}

/** Ends before a bracket that would stay open. */
export function shortDishTitle(title: string): string {
  const short = [...title].slice(0, 6).join('')
  // "红烧牛肉(大份)" is cut to "红烧牛肉(大" and then to "红烧牛肉". A title that starts with the open bracket
  // would end up empty, so the plain cut is kept.
  return short.replace(/[（(][^）)]*$/, '') || short
}
