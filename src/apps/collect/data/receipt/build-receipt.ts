/*
 * Writes a food order as a text receipt that can be collected: a header line, then one line per
 * fact with a key and its values separated by tabs. An order without a message id or without its
 * two amounts is refused at the start, and a text that has grown too long at the end. In between,
 * the fields are cleaned, the dishes turned into rows and the empty rows dropped.
 */
import { formatCollectDate } from '../collect-dates'
import {
  COLLECT_BODY_MAX_CHARS,
  COLLECT_BODY_TOO_LONG_TEXT,
  COLLECT_CONTENT_UNAVAILABLE_TEXT,
} from '../collect-texts'
import type { CollectInputResult } from '../ingest-input'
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

/** What of a food order its receipt tells. */
export interface ReceiptOrder {
  shopName?: string | null
  orderNo?: string | null
  createdAt?: string | null
  buyerName?: string | null
  buyerCharacterId?: string | null
  giftRecipientName?: string | null
  items?: { title?: string | null; quantity?: number; priceCents?: number }[] | null
  deliveryFeeCents?: number
  amountCents?: number
}

const MAX_TITLE = 200

export function buildTarvoReceiptInput(
  messageId: string,
  order: ReceiptOrder,
  viewerCharacterId: string,
  viewerName: string,
): CollectInputResult {
  const sourceRef = cleanReceiptField(messageId)
  const { amountCents, deliveryFeeCents } = order
  if (!sourceRef || !isNumber(amountCents) || !isNumber(deliveryFeeCents)) {
    return { ok: false, error: COLLECT_CONTENT_UNAVAILABLE_TEXT }
  }
  const shop = cleanReceiptField(order.shopName)
  const orderedOn = formatCollectDate(order.createdAt)
  const rows: [key: string, ...values: (string | number)[]][] = [
    [SHOP, shop],
    [ORDER_NO, groupOrderNo(cleanReceiptField(order.orderNo).replace(/\s/g, ''))],
    [ORDERED_ON, orderedOn],
    [BUYER, receiptBuyerName(order, viewerCharacterId, viewerName)],
    [RECIPIENT, cleanReceiptField(order.giftRecipientName) || '本人'],
    ...dishRows(order),
    [DELIVERY, Math.round(deliveryFeeCents)],
    [PAID, Math.round(amountCents)],
  ]
  // Only an empty string drops a row. An amount of 0 is kept, so free delivery still has its line.
  const lines = rows.filter(([, value]) => value !== '').map((row) => row.join('\t'))
  const bodyText = [RECEIPT_HEADER, ...lines].join('\n')
  // A text that is too long is refused as a whole; cutting it could lose the total, which stands
  // last.
  if (bodyText.length > COLLECT_BODY_MAX_CHARS) return { ok: false, error: COLLECT_BODY_TOO_LONG_TEXT }
  return {
    ok: true,
    input: {
      sourceAppId: 'tarvo',
      sourceKind: 'message',
      sourceRef,
      title: tarvoReceiptBaseTitle(shop).slice(0, MAX_TITLE),
      bodyText,
      ...(orderedOn && { occurredAt: order.createdAt?.trim() }),
    },
  }
}

function receiptBuyerName(order: ReceiptOrder, viewerCharacterId: string, viewerName: string): string {
  const named = cleanReceiptField(order.buyerName)
  const buyerId = cleanReceiptField(order.buyerCharacterId)
  // Two missing ids would be equal as empty strings, so an empty buyer id must not count as the
  // viewer.
  const isViewer = buyerId !== '' && buyerId === cleanReceiptField(viewerCharacterId)
  // The name in the order goes first. Without a name or a match this is empty, and the buyer's row
  // is dropped.
  return named || (isViewer ? cleanReceiptField(viewerName) : '')
}

function dishRows({ items }: ReceiptOrder): [key: string, title: string, quantity: number, cents: number][] {
  return (items ?? []).flatMap(({ title, quantity, priceCents }) => {
    const name = cleanReceiptField(title)
    const isCounted = Number.isInteger(quantity) && isNumber(quantity) && quantity >= 1
    // A dish without a name, a whole quantity of at least 1 or a price is left out, and the rest
    // of the receipt still stands.
    if (!name || !isCounted || !isNumber(priceCents)) return []
    // The price is rounded before it is multiplied: 1250.4 for three gives 3750, not 3751, so the
    // line fits the rounded single price.
    return [[DISH, name, quantity, Math.round(priceCents) * quantity]]
  })
}

const isNumber = (value: unknown): value is number => Number.isFinite(value)
