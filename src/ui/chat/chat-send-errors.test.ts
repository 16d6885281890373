/*
 * Runs sample error messages through chatSendErrorText and compares the exact text, from coded
 * errors down to the general fallback.
 */
import { expect, test } from 'vitest'
import { chatSendErrorText } from './chat-send-errors'

test.each([
  ['wechat_wallet_red_packet_amount_exceeds_limit', '单个红包金额不可超过 2000 Orvil'],
  ['wechat_dm_blocked', '无法发送：对方已拉黑你或你已拉黑对方'],
  ['peer blocked you', '无法发送：对方已拉黑你或你已拉黑对方'],
  ['signal_submit_timeout', '处理时间过长，请重试'],
  ['anything else', '发送失败，请重试'],
])('%s', (message, text) => expect(chatSendErrorText(message)).toBe(text))
