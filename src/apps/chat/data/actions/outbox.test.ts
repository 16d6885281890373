/*
 * Checks what happens to unsent messages when their writer comes back. Two are saved in local
 * storage under different accounts, the return is played with a fake chat, and the tests look at
 * what was submitted and what is still stored.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createFakeChat } from '../fake-chat'
import { readUnsentMessages, saveUnsentMessage } from '../unsent-messages'
import { startOutbox } from './outbox'

const CHAT = 'dm:va:ann'
const submit = vi.fn()

function comeBack() {
  const chat = createFakeChat({ fetchMessageOne: async () => null })
  Object.assign(chat.signal, { userId: 'u', submit, resendHeldSignal: () => false })
  // The outbox starts without an owner, so it is the later change to `va` that sets it off. The
  // last update keeps the same writer and must not send a second time.
  chat.store.update({ conversationsVirtualAccountId: null })
  startOutbox(chat)
  chat.store.update({ conversationsVirtualAccountId: 'va' })
  chat.store.update({ loading: true })
}

beforeEach(() => {
  localStorage.clear()
  submit.mockReset()
  const written = { userId: 'u', conversationLocalId: CHAT, createdAt: '', virtualAccountId: 'va' }
  saveUnsentMessage({ ...written, clientEventId: 'a', body: '在吗', messageKind: 'text' })
  const other = { ...written, conversationLocalId: 'dm:other:ann', virtualAccountId: 'other' }
  saveUnsentMessage({ ...other, clientEventId: 'b', body: '另一个我', messageKind: 'text' })
})

test('what was never answered goes out again under its id, once, and as the persona who wrote it', async () => {
  submit.mockResolvedValue({ ok: true, messageId: 'm' })
  comeBack()
  expect(submit.mock.calls.map(([, , payload, id]) => [payload.userText, id])).toEqual([['在吗', 'a']])
  await vi.waitFor(() => expect(readUnsentMessages('u', CHAT)).toEqual([]))
  expect(readUnsentMessages('u', 'dm:other:ann')).toHaveLength(1)
})

test('a refusal is kept for the chat to show, and a line that breaks changes nothing', async () => {
  submit.mockRejectedValueOnce(new Error('ws_connection_closed'))
  comeBack()
  // Lets the rejection be handled before the next return. This error carries no refused outcome,
  // so the message stays due.
  await new Promise((resolve) => setTimeout(resolve))
  submit.mockRejectedValueOnce(Object.assign(new Error('wechat_peer_not_friend'), { outcome: 'refused' }))
  comeBack()
  await vi.waitFor(() =>
    expect(readUnsentMessages('u', CHAT)).toMatchObject([{ refusal: 'wechat_peer_not_friend' }]),
  )
  comeBack()
  // One try for the broken line and one for the refusal; the third return sends nothing.
  expect(submit).toHaveBeenCalledTimes(2)
})
