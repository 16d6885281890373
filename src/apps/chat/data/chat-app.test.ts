/*
 * Starts the whole service on a fake clock, with a stubbed router and signal, and checks the owner
 * it demands and its sweep of typing entries.
 */
import { expect, test, vi } from 'vitest'
import { createChatApp, type ChatAppOptions } from './chat-app'

test('the service sweeps typing away and asks for an owner before anything of an account', () => {
  vi.useFakeTimers({ now: 10_000 })
  const commandRouter = { register: vi.fn() }
  const signal = { userId: '' }
  const options = { httpBase: '', getAccessToken: () => null, commandRouter, signal } as unknown
  const { store, actions } = createChatApp(options as ChatAppOptions)
  expect(() => actions.requireConversationOwnerVirtualAccountId()).toThrow(
    'wechat_owner_virtual_account_required',
  )
  // The owner's id is padded to show that it is trimmed.
  store.update({
    conversationsVirtualAccountId: ' va ',
    typing: { c: { ticket: { npcCharacterIds: ['ann'], expiresAt: 12_000 } } },
  })
  expect(actions.requireConversationOwnerVirtualAccountId()).toBe('va')

  const updated = vi.fn()
  store.subscribe(updated)
  // The clock began at 10,000 and the entry ends at 12,000: the first second must leave
  // subscribers alone, the next one removes the entry.
  vi.advanceTimersByTime(1000)
  expect(updated).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(store.getState().typing).toEqual({})
  vi.useRealTimers()
})
