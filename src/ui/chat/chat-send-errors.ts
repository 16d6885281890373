/*
 * Turns failures of a chat action into words for the user. sendErrorMessage takes the message out
 * of a thrown value, and chatSendErrorText looks in such a message for known fragments, row by
 * row, before it hands the rest to the general error texts.
 */
import { friendlyErrorText } from '@/core/error-texts'
import {
  ORVIL_BALANCE_INSUFFICIENT_TEXT,
  ORVIL_CARD_REQUIRED_TEXT,
  redPacketLimitText,
} from '@/apps/chat/data/rules/wallet-texts'

const ENVELOPE_EXPIRED = 'wechat_wallet_envelope_expired'
const FALLBACK = '发送失败，请重试'

/** The first that fits holds. */
const TEXTS: readonly [text: string, ...fragments: string[]][] = [
  ['原消息已撤回，无法引用', 'wechat_quote_target_revoked', 'quoted target was recalled'],
  ['无法撤回这条消息', 'wechat_recall_forbidden'],
  ['该类型消息不支持撤回', 'wechat_recall_kind_not_allowed'],
  [ORVIL_CARD_REQUIRED_TEXT, 'wechat_wallet_card_not_opened'],
  [ORVIL_BALANCE_INSUFFICIENT_TEXT, 'wechat_wallet_insufficient_balance'],
  [redPacketLimitText, 'wechat_wallet_red_packet_amount_exceeds_limit'],
  ['对方暂未开启红包/转账，请在右上角「聊天设置」中开启', 'wechat_wallet_disabled_for_character'],
  ['已超时，将由系统自动退还', ENVELOPE_EXPIRED],
  ['无法发送：对方已拉黑你或你已拉黑对方', 'wechat_dm_blocked', 'blocked'],
  ['无法发送：对方不是你的聊天好友', 'wechat_peer_not_friend'],
]

/** What the user reads when a message, a call or money didn't get through. */
export function chatSendErrorText(message: string): string {
  // Matching is by case-sensitive substring, top row first: 'peer blocked you' reaches its text
  // through the bare 'blocked'. A fragment that broad would also win over narrower ones placed
  // below it.
  const known = TEXTS.find(([, ...fragments]) => fragments.some((fragment) => message.includes(fragment)))
  return known?.[0] ?? friendlyErrorText(message, { fallback: FALLBACK })
}

/** The server's words, or those of whatever else was thrown. */
export function sendErrorMessage(error: unknown): string {
  // A thrown string or plain object gives FALLBACK and not its own content.
  return error instanceof Error ? error.message : FALLBACK
}

export function isWalletEnvelopeExpiredError(message: string): boolean {
  return message.includes(ENVELOPE_EXPIRED)
}
