/*
 * Turns a failed checkout into a sentence for the user. Known codes have their own text here, and
 * the general error texts answer for the rest.
 */
import { friendlyErrorText } from '@/core/error-texts'
import { messageOf, textForCode } from '../display/order-display'

/**
 * Each pair holds the text first and the code second, the order in which textForCode receives
 * them.
 */
const TEXTS = [
  ['请先到设置-Orvil卡，开通Orvil卡', 'wechat_wallet_card_not_opened'],
  ['Orvil余额不足', 'wechat_wallet_insufficient_balance'],
  ['平台托管未配置，请联系运营', 'tarvo_escrow_not_configured'],
  ['有商品已失效，请返回购物车调整', 'tarvo_cart_item_unavailable'],
  ['库存不足', 'tarvo_stock_insufficient'],
  ['只能送给当前身份的聊天好友', 'tarvo_gift_not_friend'],
  ['请重新选择要送的朋友', 'tarvo_gift_recipient_invalid'],
  ['还没到起送价', 'tarvo_below_min_order'],
  ['配送费已变化，请重新结算', 'tarvo_delivery_fee_mismatch'],
  ['这家店已屏蔽', 'tarvo_shop_blocked'],
  ['购物车已变化，请重新结算', 'tarvo_cart_changed'],
  ['备注最多 50 个字', 'tarvo_order_remark_too_long'],
] as const

export const checkoutErrorText = (error: unknown): string =>
  textForCode(TEXTS, messageOf(error)) ?? friendlyErrorText(error)
