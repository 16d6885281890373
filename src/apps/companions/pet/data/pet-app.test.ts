/*
 * Runs the whole pet app against a stubbed signal, router and fetch, with fake timers for what
 * expires. The router stub hands over the command handler, so the tests can play a server command
 * with say and then look at the store. A mask has to be set first, because lines that come without
 * a matching one are dropped.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AppServiceDeps } from '@/core/app-service'
import type { CommandHandler } from '@/core/gateway/command-router'
import { createPetApp } from './pet-app'

const submit = vi.fn()
let handle: CommandHandler
let app: ReturnType<typeof createPetApp>

const say = (...orders: number[]) =>
  handle({
    type: 'cmd.frontend',
    appId: 'corvanepet',
    commandType: 'pet.batch_appended',
    payload: {
      maskCharacterId: 'mask',
      petCharacterId: 'pet',
      batchId: 'batch',
      messages: orders.map((displayOrder) => ({ messageId: `m${displayOrder}`, displayOrder, text: 'x' })),
    },
  })
const state = () => app.store.getState()

beforeEach(async () => {
  // Faked before the app exists, so that its timers and Date.now() move on together.
  vi.useFakeTimers()
  submit.mockReset().mockResolvedValue({ ok: true })
  // A Response body can be read only once, so each call gets a new one.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('{}'))
  app = createPetApp({
    signal: { submit },
    commandRouter: { register: (_: string, handler: CommandHandler) => (handle = handler) },
    httpBase: '',
    getAccessToken: () => null,
  } as unknown as AppServiceDeps)
  await app.actions.setMask('mask').catch(() => undefined)
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('of several lines the first shows for three seconds and is read, the others wait', async () => {
  say(2, 0, 1)
  expect(state()).toMatchObject({ peek: { messageId: 'm0' }, unreadCount: 2 })
  say(2, 0, 1)
  // The repeated batch holds known ids only, so nothing more is sent.
  expect(submit).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(3000)
  expect(state().peek).toBeNull()
  await app.actions.consumeNextUnread()
  // m2 comes before m1: lines of one batch share their createdAt and so stay in the order in which
  // they arrived.
  expect(state()).toMatchObject({ peek: { messageId: 'm2' }, unreadCount: 1 })
})

test('only the latest five lines are kept and counted', () => {
  say(0, 1, 2, 3, 4, 5, 6)
  expect(state().messages.map(({ messageId }) => messageId)).toEqual(['m2', 'm3', 'm4', 'm5', 'm6'])
  expect(state().unreadCount).toBe(5)
})

test('a tap makes it think, half a minute at most; a second one changes nothing', async () => {
  submit.mockResolvedValue({ ok: true, factId: 'fact' })
  await app.actions.tap()
  expect(await app.actions.tap()).toBeNull()
  // 29 s and then 1 s make up the 30 s of THINKING_MS.
  await vi.advanceTimersByTimeAsync(29_000)
  expect(state().thinking).not.toBeNull()
  await vi.advanceTimersByTimeAsync(1000)
  expect(state().thinking).toBeNull()
  // An ack without a factId leaves the pet not thinking.
  submit.mockResolvedValue({ ok: true })
  await app.actions.tap()
  expect(state().thinking).toBeNull()
})
