/*
 * Runs the assistant app against a mocked submit and a mocked fetch, to see how overlapping sends,
 * reads and commands settle. Each test starts with a fresh app in conversation 'me'. Registering
 * hands the app's command handler to the tests, and served is what the mocked server has.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AppServiceDeps } from '@/core/app-service'
import type { CommandHandler } from '@/core/gateway/command-router'
import { createAssistantApp } from './assistant-app'

const submit = vi.fn()
let served: object[] = []
let handle: CommandHandler
let app: ReturnType<typeof createAssistantApp>

/**
 * The given payload comes last, so a test can address another conversation.
 */
const command = (type: string, payload: Record<string, unknown>) =>
  handle({
    type: 'cmd.frontend',
    appId: 'zovadudureveviv',
    commandType: `zovadudureveviv.${type}`,
    payload: { conversationLocalId: 'me', ...payload },
  })
const ids = () => app.store.getState().messages.map(({ messageId }) => messageId)
const message = (messageId: string, createdAt: string) => ({
  messageId,
  side: 'assistant',
  text: 'x',
  createdAt,
})

beforeEach(async () => {
  submit.mockReset()
  served = []
  // served is read at each call, so a test changes the answer by assigning it.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({ messages: served }))
  app = createAssistantApp({
    signal: { submit },
    commandRouter: { register: (_: string, handler: CommandHandler) => (handle = handler) },
    httpBase: '',
    getAccessToken: () => null,
  } as unknown as AppServiceDeps)
  await app.actions.setConversation('me')
})
afterEach(() => vi.restoreAllMocks())

test('a refused text goes, what came meanwhile stays', async () => {
  let refuse: (reason: Error) => void = () => undefined
  submit.mockReturnValue(new Promise((_, reject) => (refuse = reject)))
  const sent = app.actions.sendMessage(' 你好 ', 'event')
  expect(ids()).toEqual(['local:event'])
  command('message_appended', { message: message('answer', '2026') })
  // The repeated id must not show the answer twice.
  command('message_appended', { message: message('answer', '2026') })
  refuse(new Error('offline'))
  await expect(sent).rejects.toThrow('offline')
  expect(ids()).toEqual(['answer'])
})

test('a text on its way outlives a refresh, and stands there once when it has arrived', async () => {
  let arrive: (ack: object) => void = () => undefined
  submit.mockReturnValue(new Promise((resolve) => (arrive = resolve)))
  const sent = app.actions.sendMessage('你好', 'event')
  await app.actions.refreshSilently()
  expect(ids()).toEqual(['local:event'])
  // Begun before the message arrives, so a list without it can be under way when the
  // acknowledgement comes.
  const late = app.actions.refreshSilently()
  served = [message('stored', '2026')]
  arrive({ ok: true })
  await Promise.all([sent, late])
  // sendMessage doesn't wait for the refresh that it starts after the acknowledgement, hence the
  // polling.
  await vi.waitFor(() => expect(ids()).toEqual(['stored']))
})

test('only the ticket that thinks can stop thinking', () => {
  command('npc_thinking_start', { ticketId: 'a' })
  command('npc_thinking_stop', { ticketId: 'b' })
  command('npc_thinking_stop', { ticketId: 'a', conversationLocalId: 'somebody else' })
  expect(app.store.getState().thinkingTicketId).toBe('a')
  // A stop that names no ticket ends whichever is thinking.
  command('npc_thinking_stop', {})
  expect(app.store.getState().thinkingTicketId).toBeNull()
})

test('a late answer isn’t shown in the conversation of another identity', async () => {
  served = [message('mine', '2026')]
  // Not awaited yet: the answer for 'me' has to meet a store that has moved on to 'other'.
  const loaded = app.actions.refresh()
  served = []
  await app.actions.setConversation('other')
  await loaded
  expect(ids()).toEqual([])
})
