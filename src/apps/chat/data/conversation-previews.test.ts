/*
 * Follows messages into the row of their conversation and checks which text, side and position the
 * row ends up with, and what remains when a fetched list is laid under it. Each test starts from a
 * single row that stands at the fifth message and says 'before'. A message 6 is therefore newer
 * and a message 4 older, and a row still saying 'before' means that the message was refused.
 */
import { beforeEach, expect, test } from 'vitest'
import type { ChatContext } from './actions/context'
import {
  applyLatestPreview,
  applyMessagePreview,
  clearConversationPreview,
  overlayLocalPreviews,
} from './conversation-previews'
import { conversationRow } from './conversation-rows'
import { createFakeChat, fakeMessage, fakeRow } from './fake-chat'
import { mergeIntoStore } from './stored-messages'

let chat: ChatContext
beforeEach(() => {
  chat = createFakeChat()
  chat.store.update({ conversations: [fakeRow(5, { lastPreview: 'before' })] })
})
const row = () => conversationRow(chat.store, 'c')
const memo = { messageKind: 'voice_memo' }
const tip = { side: 'system', messageKind: 'system', body: '' }
/**
 * The given fields land in the metadata, not on the message itself.
 */
const call = (more: object) => ({ ...tip, metadata: { kind: 'wechat.voice_call_tip', ...more } })

// The last column is the text expected in the row. A foreign text is refused only while it waits:
// once it has failed, its own body is shown. Money ignores a display text even when there is one.
// A call counts as missed only if the user did not start it, and 'f' is read as no.
test.each([
  ['a text', {}, 'text 6'],
  ['a request to the server', { messageKind: 'reply_trigger' }, 'before'],
  ['a foreign text that waits', { requiresLanguageGate: true }, 'before'],
  ['a foreign text that is ready', { displayTextStatus: 'succeeded', displayText: ' shown ' }, 'shown'],
  ['a foreign text that failed', { requiresLanguageGate: true, displayTextStatus: 'failed' }, 'text 6'],
  ['money', { messageKind: 'red_packet', displayTextStatus: 'succeeded', displayText: 'no' }, 'text 6'],
  ['a sealed letter', { messageKind: 'handwritten_letter' }, '拆开看看'],
  ['a new memo', memo, '[未读][语音留言]'],
  ['an old memo', { ...memo, metadata: { openedAt: 't' } }, '[语音留言]'],
  ['a photo from a character', { messageKind: 'image', metadata: { imageGenerateStatus: 'x' } }, '[图片]'],
  ['a photo from the user', { messageKind: 'image', body: '[图片] a cat' }, '[图片] a cat'],
  ['a card', { messageKind: 'tarvo_progress_card', metadata: { cardText: ' done ' } }, 'done'],
  ['a missed call', call({ endReason: 'failed_unanswered', initiatorIsUser: 'f' }), '[未接通话][语音通话]'],
  ['an unanswered call', call({ endReason: 'failed_unanswered', initiatorIsUser: true }), '[语音通话]'],
])('the list says the right thing about %s', (_what, fields, preview) => {
  applyMessagePreview(chat.store, fakeMessage(6, fields), 'c')
  expect(row()?.lastPreview).toBe(preview)
})

test('an older message changes the row only when that is wanted', () => {
  applyMessagePreview(chat.store, fakeMessage(4), 'c')
  expect(row()?.lastPreview).toBe('before')
  // The messages are tried from the end of the array, so message 4 is taken and 3 is never
  // reached.
  applyLatestPreview(chat.store, 'c', [fakeMessage(3), fakeMessage(4)], { allowOlder: true })
  expect(row()).toMatchObject({ lastPreview: 'text 4', sortMessageOrder: '4' })
  clearConversationPreview(chat.store, 'c')
  // Clearing empties the row's time but leaves its order at '4'. Without a time nothing is
  // compared, so even a message of order '1' gets in.
  applyMessagePreview(chat.store, fakeMessage(7, { messageOrder: '1' }), 'c')
  expect(row()?.lastPreview).toBe('text 7')
})

test('a system line takes the row over but not its side', () => {
  applyMessagePreview(chat.store, fakeMessage(6, { side: 'system', messageKind: 'system' }), 'c')
  // The side 'npc' comes from the row made before the test; a system message brings no side of its
  // own.
  expect(row()).toMatchObject({ lastPreview: 'text 6', lastSide: 'npc', isSystemLine: true })
  applyMessagePreview(chat.store, fakeMessage(7), 'c')
  expect(row()?.isSystemLine).toBe(false)
})

test('a call is shown by how far it has come, whichever tip arrives last', () => {
  const ended = fakeMessage(8, call({ voiceCallId: 'v', tipPhase: 'ended' }))
  const ringing = fakeMessage(9, call({ voiceCallId: 'v', tipPhase: 'ringing' }))
  // The tips have to be in the store first, since the other tips of a call are looked up there.
  // The ended tip at second 8 then beats the ringing one at second 9, and the row takes its time
  // as well.
  mergeIntoStore(chat.store, 'c', [ended, ringing])
  applyMessagePreview(chat.store, ringing, 'c')
  expect(row()).toMatchObject({ lastPreview: '[语音通话]', lastMessageAt: ended.createdAt })
})

test('a fetched list keeps the texts that are known here, and the newer unread count', () => {
  const shown = fakeRow(9, { unreadCount: 0, inboxRevision: '10' })
  const fetched = (inboxRevision: string) => fakeRow(5, { groupName: 'new', unreadCount: 3, inboxRevision })
  // Revision 9 is older than 10, so the count stays 0 and only the group name is new. At an equal
  // revision the fetched 3 wins, though the text remains that of message 9.
  expect(overlayLocalPreviews([shown], [fetched('9')])).toEqual([{ ...shown, groupName: 'new' }])
  expect(overlayLocalPreviews([shown], [fetched('10')])[0]).toMatchObject({
    lastPreview: 'text 9',
    unreadCount: 3,
  })
})
