/*
 * Reads a receipt text back into its facts. The first line must be the exact header; the others
 * are split at their tabs and looked up by key, so their order matters only among the dishes and
 * among lines with the same key. Facts that are missing become null, and a text that says too
 * little is no receipt at all. The title for a collected receipt is built on the same reading.
 */
import {
  BUYER,
  DELIVERY,
  DISH,
  ORDERED_ON,
  ORDER_NO,
  PAID,
  RECEIPT_HEADER,
  RECIPIENT,
  SHOP,
  cleanReceiptField,
  groupOrderNo,
  tarvoReceiptBaseTitle,
} from './receipt-text'

export interface ReceiptDish {
  title: string
  quantity: number
  /** For the whole line. */
  amountCents: number
}

export interface TarvoReceipt {
  title: string
  orderNo: string | null
  orderedOn: string | null
  buyerName: string | null
  recipientName: string | null
  dishes: ReceiptDish[]
  deliveryCents: number | null
  paidCents: number | null
}

export function parseTarvoReceipt(text: string | null | undefined): TarvoReceipt | null {
  const [header, ...lines] = (text ?? '').split('\n')
  if (header !== RECEIPT_HEADER) return null
  const rows = lines.map((line) => line.split('\t'))
  // The last of several lines of one name holds.
  const valueOf = (key: string) => rows.findLast(([name]) => name === key)?.[1]
  const textOf = (key: string) => cleanReceiptField(valueOf(key))
  const shop = textOf(SHOP)
  const receipt = {
    title: tarvoReceiptBaseTitle(shop),
    orderNo: groupOrderNo((valueOf(ORDER_NO) ?? '').replace(/\s/g, '')) || null,
    orderedOn: textOf(ORDERED_ON) || null,
    buyerName: textOf(BUYER) || null,
    recipientName: textOf(RECIPIENT) || null,
    dishes: rows.flatMap(([name, ...fields]) => (name === DISH ? (dishOf(fields) ?? []) : [])),
    deliveryCents: centsOf(valueOf(DELIVERY)),
    paidCents: centsOf(valueOf(PAID)),
  }
  // The title and the delivery fee are set aside, because the title is filled in without a shop
  // too and a fee alone doesn't make a receipt.
  const { title: _title, deliveryCents: _delivery, dishes, ...facts } = receipt
  // The test is for null and not for falsy values, so a paid amount of 0 counts as a fact.
  const saysAnything = shop || dishes.length || Object.values(facts).some((value) => value !== null)
  return saysAnything ? receipt : null
}

/** What to call a collected receipt in one line. */
export function tarvoReceiptTitle(text: string | null | undefined, fallback?: string | null): string {
  const receipt = parseTarvoReceipt(text)
  // A text that isn't a receipt takes the fallback, and a general word if that is empty too.
  if (!receipt) return cleanReceiptField(fallback) || '外卖'
  const dishes = receipt.dishes.map(({ title }) => title).join('、')
  return dishes ? `${receipt.title} · ${dishes}` : receipt.title
}

/**
 * The fields 'Noodles', '2' and '2400' give two portions for 2400 cents together. A line with any
 * unusable field gives null and is left out.
 */
function dishOf([name, count, amount]: string[]): ReceiptDish | null {
  const title = cleanReceiptField(name)
  const quantity = count ? Number(count) : NaN
  // Number('') is 0, so without this test a dish with an empty amount would pass as free.
  const amountCents = amount ? centsOf(amount) : null
  if (!title || !Number.isInteger(quantity) || quantity < 1 || amountCents === null) return null
  return { title, quantity, amountCents }
}

function centsOf(value: string | undefined): number | null {
  // A missing line reaches this as undefined, which becomes NaN and then null.
  const cents = Math.round(Number(value))
  return Number.isFinite(cents) ? cents : null
}
