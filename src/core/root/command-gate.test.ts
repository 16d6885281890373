/*
 * Plays a gateway with one slow app, "chat", and one app without a loader, "other", and records
 * the order in which commands reach the handler.
 */
import { expect, test, vi } from 'vitest'
import type { GatewayFrame } from '@/core/gateway/gateway-transport'
import { setAuthSession } from '@/platform/auth-session'
import { commandsOnceLoaded } from './command-gate'

const command = (appId: string, n: number): GatewayFrame => ({ type: 'cmd.frontend', appId, n })

test('commands wait for their app in the order in which they came, hold up no other, and reach only their user', async () => {
  let deliver = (_frame: GatewayFrame): void => undefined
  let arrive = (): void => undefined
  // Stays pending until arrive() is called, so the test decides when the service is there.
  const load = vi.fn(() => new Promise<void>((resolve) => (arrive = resolve)))
  const taken: unknown[] = []
  const gateway = {
    on: (_type: string, handler: typeof deliver) => {
      deliver = handler
      return () => undefined
    },
  }
  commandsOnceLoaded(gateway, new Map([['chat', load]])).on('cmd.frontend', ({ n }) => void taken.push(n))

  deliver(command('chat', 1))
  deliver(command('chat', 2))
  deliver(command('other', 3))
  expect(taken).toEqual([3])
  arrive()
  await vi.waitFor(() => expect(taken).toEqual([3, 1, 2]))
  deliver(command('chat', 4))
  await vi.waitFor(() => expect(taken).toEqual([3, 1, 2, 4]))
  // Four commands so far, one load: later ones reuse the same promise.
  expect(load).toHaveBeenCalledTimes(1)

  // Its turn comes only after the user has changed, so number 5 is dropped while 6, which came
  // under ben, gets through.
  deliver(command('chat', 5))
  setAuthSession({ accessToken: 'token', userId: 'ben' })
  deliver(command('chat', 6))
  await vi.waitFor(() => expect(taken).toEqual([3, 1, 2, 4, 6]))
})
