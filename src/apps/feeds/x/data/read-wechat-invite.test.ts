/*
 * Checks that a complete invitation is read, and that each kind of broken answer is refused with
 * its own message.
 */
import { expect, test } from 'vitest'
import { errorSentence } from '@/core/error-sentence'
import { readWechatInviteResponse } from './read-wechat-invite'

/**
 * Complete but for the time, and with a numeric id that has to come back as text. The refusals
 * below spoil one field of it at a time.
 */
const message = {
  dmMessageId: 7,
  dmConversationId: 'd',
  senderBloggerId: 'a',
  recipientBloggerId: 'b',
  body: '加个好友？',
  messageKind: 'wechat_invite',
  payload: { state: 'pending' },
}

test('reads an invitation, also one without a time', () => {
  const read = readWechatInviteResponse(JSON.stringify({ message }))
  expect(read).toMatchObject({ ...message, dmMessageId: '7' })
  expect(Date.parse(read.createdAt)).toBeGreaterThan(0)
})

test.each([
  ['<html>', 'invalid_json: <html>'],
  ['', 'expected JSON object, got: null'],
  ['{"ok":true}', 'missing "message" (top-level keys: ok). 多为'],
  ['{}', 'keys: (empty))'],
  [JSON.stringify({ message: { ...message, body: null } }), 'message.body missing'],
  [JSON.stringify({ message: { ...message, messageKind: 'text' } }), 'unexpected messageKind=text'],
])('refuses %s, and shows nobody why', (text, why) => {
  // Read twice: once to match the technical message, once to catch the error and see that users
  // get only the fallback sentence.
  const read = () => readWechatInviteResponse(text)
  expect(read).toThrow(why)
  try {
    read()
  } catch (error) {
    expect(errorSentence(error, '发送失败')).toBe('发送失败')
  }
})
