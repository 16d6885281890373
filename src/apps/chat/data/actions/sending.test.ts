/*
 * Checks what each send hands to the signal gateway: the payload, the mode and the hold options. A
 * single mocked submit stands in for the gateway, so the tests read its arguments by position:
 * app, kind, payload, client event id, options. Two contexts, one direct and one for a group, show
 * which fields a context may override.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { ChatSendContext } from '../rules/send-context'
import type { ChatContext } from './context'
import { recordConversationOpened } from './message-actions'
import {
  recallMessage,
  requestReply,
  sendImageMessage,
  sendPat,
  sendStickerMessage,
  sendTextMessage,
  sendVoiceMessage,
  sendWalletMessage,
} from './sending'

const submit = vi.fn().mockResolvedValue({ ok: true })
const chat = { signal: { submit } } as unknown as ChatContext
const direct = {
  initiatorCharacterId: 'me',
  conversationLocalId: 'theirs',
  messageKind: 'quote',
} as unknown as ChatSendContext
const group = {
  isGroup: true,
  initiatorCharacterId: 'me',
  mentionScope: 'all',
  mentionedCharacterIds: [],
} as unknown as ChatSendContext

// The mock returns itself from mockClear, and Vitest would run a returned function as cleanup
// after the test; void prevents that. Clearing forgets the calls but keeps the resolved answer.
beforeEach(() => void submit.mockClear())

const base = { conversationLocalId: 'c' }

// Each row holds the send, its full payload and its mode. A duration of NaN and a sticker pack of
// null leave no field behind, while a duration of 3 is passed on.
test.each([
  [() => sendTextMessage(chat, 'c', '在吗'), { ...base, userText: '在吗', messageKind: 'text' }, 'resilient'],
  [
    () => sendVoiceMessage(chat, 'c', '喂', null, 'id', NaN),
    { ...base, userText: '喂', messageKind: 'voice' },
    'resilient',
  ],
  [
    () => sendVoiceMessage(chat, 'c', '喂', null, 'id', 3),
    { ...base, userText: '喂', messageKind: 'voice', displayDuration: 3 },
    'resilient',
  ],
  [() => sendImageMessage(chat, 'c', '海'), { ...base, userText: '海', messageKind: 'image' }, 'resilient'],
  [
    () => sendStickerMessage(chat, 'c', 's', null),
    { ...base, messageKind: 'sticker', stickerId: 's' },
    'resilient',
  ],
  [
    () => recallMessage(chat, 'c', 'm'),
    { ...base, userText: ' ', messageKind: 'recall', recalledMessageId: 'm' },
    'interactive',
  ],
  [() => requestReply(chat, 'c'), { ...base, userText: '', messageKind: 'reply_trigger' }, 'resilient'],
  [
    () => sendWalletMessage(chat, 'c', 'transfer', 5.2, '饭'),
    { ...base, userText: '', messageKind: 'transfer', walletAction: 'send', walletAmount: 5.2, text: '饭' },
    'interactive',
  ],
])('signal %#', async (send, payload, mode) => {
  await send()
  // The fourth argument, the client event id, is skipped because most rows give none.
  const [app, kind, sent, , options] = submit.mock.calls[0] ?? []
  expect([app, kind, sent, options?.mode]).toEqual(['rerazozivuriv', 'rerazozivuriv.message', payload, mode])
})

test('the context overrides the fixed fields, but a pat stays a pat', async () => {
  await sendTextMessage(chat, 'c', 'x', direct)
  // The conversation and kind from the context win over the 'c' and 'text' of the call.
  expect(submit.mock.calls[0]?.[2]).toMatchObject({ conversationLocalId: 'theirs', messageKind: 'quote' })
  await sendPat(chat, 'c', 'ignored', direct)
  // The conversation still comes from the context, but its kind 'quote' does not replace the pat,
  // and the given target is left out.
  expect(submit.mock.calls[1]?.[2]).toMatchObject({ conversationLocalId: 'theirs', messageKind: 'pat_dm' })
  expect(submit.mock.calls[1]?.[2]).not.toHaveProperty('patTargetCharacterId')
})

test('a pat in a group needs someone to pat', async () => {
  // A target of one space is empty after trimming. The error comes before anything is submitted.
  await expect(sendPat(chat, 'c', ' ', group)).rejects.toThrow(
    'sendPat: 群聊拍一拍需要传入被拍者的 characterId',
  )
  expect(submit).not.toHaveBeenCalled()
  await sendPat(chat, 'c', ' ann ', group)
  expect(submit.mock.calls[0]?.[2]).toMatchObject({ messageKind: 'pat_group', patTargetCharacterId: 'ann' })
})

test('only a send that asks for it is held until the answer', async () => {
  const onStillWaiting = vi.fn()
  await sendTextMessage(chat, 'c', 'x', null, 'id', { holdUntilAck: true, onStillWaiting })
  // Without holdUntilAck the callback is dropped as well, leaving only the mode.
  await sendTextMessage(chat, 'c', 'x', null, 'id', { onStillWaiting })
  expect(submit.mock.calls.map((call) => call[4])).toEqual([
    { mode: 'resilient', holdUntilAck: true, onStillWaiting },
    { mode: 'resilient' },
  ])
})

test('an opened group is told without the people mentioned', async () => {
  await recordConversationOpened(chat, 'c', group)
  const payload = submit.mock.calls[0]?.[2]
  expect(payload).toMatchObject({ event: 'group_conversation_opened', isGroup: true })
  // The keys are checked by name, since toMatchObject says nothing about extra fields.
  expect(Object.keys(payload)).not.toContain('mentionScope')
  expect(Object.keys(payload)).not.toContain('mentionedCharacterIds')
})
