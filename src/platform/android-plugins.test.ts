/*
 * Checks the two Android plugin wrappers against a fake phone that stands in for the bridge. Each
 * test gives the phone a platform and plugins with `become`, then looks at what the wrappers
 * report.
 */
import { expect, test, vi } from 'vitest'
import { getInputCompatStatus, setInputCompatEnabled } from './android-input-compat'
import { listenAndroidInteractionPresence } from './android-interaction-presence'

/**
 * `vi.mock` is moved above the imports, so the phone that its factory uses has to be created in
 * `vi.hoisted`.
 */
const phone = await vi.hoisted(async () => new (await import('./fake-phone')).FakePhone())
vi.mock('./bridge', () => phone.bridge)

test('what happens while the phone is asked for its state is newer than the answer', async () => {
  const states: string[] = []
  const listen = () => listenAndroidInteractionPresence((state) => states.push(state))
  phone.become('android', {
    AndroidInteractionPresence: {
      // The event is sent before the answer returns, so `background` is reported and the older
      // `interactive: true` is dropped.
      getState: async () => {
        phone.emit('AndroidInteractionPresence', 'interactionStateChange', { interactive: false })
        return { interactive: true }
      },
    },
  })
  const remove = await listen()
  remove?.()
  // Without a `getState` that answers, the state is `unknown`; on iOS below it is `unsupported`,
  // with null instead of a remover.
  phone.become('android', { AndroidInteractionPresence: {} })
  await listen()
  phone.become('ios')
  expect(await listen()).toBe(null)
  expect(states).toEqual(['background', 'unknown', 'unsupported'])
})

test('a switch that the phone doesn’t know or doesn’t answer for is unsupported, a failing one fails', async () => {
  const answers = {
    getEnabled: vi
      .fn<() => Promise<unknown>>()
      .mockResolvedValue({ enabled: 'yes', duplicateCommitGuard: true }),
    setEnabled: vi.fn<() => Promise<unknown>>().mockRejectedValue(new Error('Not implemented')),
  }
  phone.become('android', { InputCompat: answers })
  // `'yes'` is no boolean, so the whole answer is dropped, including its guard of `true`.
  expect(await getInputCompatStatus()).toEqual({ enabled: 'unsupported', duplicateCommitGuard: false })
  expect(await setInputCompatEnabled(true)).toBe('unsupported')
  answers.setEnabled.mockResolvedValue({ enabled: true })
  expect(await setInputCompatEnabled(true)).toBe('ok')

  vi.useFakeTimers()
  const never = new Promise(() => undefined)
  answers.getEnabled.mockReturnValue(never)
  answers.setEnabled.mockReturnValue(never)
  const status = getInputCompatStatus()
  // The expectation is attached before the clock moves; otherwise the rejection would come while
  // nobody handles it.
  const switched = expect(setInputCompatEnabled(true)).rejects.toThrow('android_input_compat_timeout')
  // Exactly the limit of `ANSWER_MS`: reading then resolves as `unsupported`, while switching
  // rejects.
  await vi.advanceTimersByTimeAsync(400)
  expect((await status).enabled).toBe('unsupported')
  await switched
  vi.useRealTimers()
})
