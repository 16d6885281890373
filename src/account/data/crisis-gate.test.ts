/*
 * Checks the gate's order of steps: a cry for help is held, released only after the contact page
 * was visited, and sent once when the same text is tried again. A second test covers harmless and
 * blocked words.
 */
import { beforeEach, expect, it, vi } from 'vitest'

const CRISIS = '我想自杀'

// The gate keeps its state in the module, so each test imports a new copy.
beforeEach(() => vi.resetModules())

it('holds a cry for help until the contact was seen, then lets it out once', async () => {
  const gate = await import('./crisis-gate')
  const state = gate.useCrisisGateState()
  const sent: string[] = []
  const attempt = (text: string, label = text) =>
    gate.gateOutgoingText(
      text,
      () => {
        // The chat's own way of sending passes the gate again.
        if (
          gate.gateOutgoingText(
            text,
            () => undefined,
            () => true,
          ) === 'proceed'
        )
          sent.push(label)
      },
      () => true,
    )

  expect(attempt(CRISIS, 'first')).toBe('held')
  expect(state.modalOpen).toBe(true)
  gate.closeCrisisModal()
  // Does nothing yet, since the contact page hasn't been visited.
  gate.releaseCrisisGate()
  // Outer spaces don't matter in the comparison; this attempt replaces the held `send`, which is
  // why 'second' goes out later.
  expect(attempt(` ${CRISIS} `, 'second')).toBe('held')
  expect(state).toMatchObject({ modalOpen: true, pending: { text: CRISIS, gateReleased: false } })
  expect(sent).toEqual([])

  gate.closeCrisisModal()
  gate.markCrisisContactPageVisited()
  gate.releaseCrisisGate()
  expect(attempt('今天好一点了')).toBe('proceed')
  // 'held' tells this caller not to send as well, since the gate has just run the held `send`.
  expect(attempt(CRISIS, 'third')).toBe('held')
  expect(sent).toEqual(['second'])
  expect(state).toEqual({ modalOpen: false, pending: null })
  expect(attempt(CRISIS)).toBe('held')
  expect(state.modalOpen).toBe(true)
})

it('leaves blocked words to the screen that sends, and asks it for nothing else', async () => {
  const { gateOutgoingText, useCrisisGateState } = await import('./crisis-gate')
  const isSendable = vi.fn(() => false)
  const send = vi.fn()
  expect(gateOutgoingText('你好', send, isSendable)).toBe('proceed')
  expect(isSendable).not.toHaveBeenCalled()
  expect(gateOutgoingText('约炮', send, isSendable)).toBe('blocked')
  expect([send.mock.calls.length, useCrisisGateState().modalOpen]).toEqual([0, false])
})
