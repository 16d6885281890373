/*
 * Checks the one active call together with the state that hangs on it: claims on generations, the
 * opening hold and together mode. That state lives in modules, not in objects made per test, so
 * each test starts by setting the same call over a fake session and ends by clearing it. Fake
 * timers let the ten seconds of the hold pass at once.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  clearActiveVoiceCall,
  getActiveVoiceCall,
  interruptActiveVoiceCall,
  setActiveVoiceCall,
  type LiveVoiceSession,
} from './active-voice-call'
import {
  claimGenerationDelivery,
  clearGenerationForTogether,
  markGenerationStopped,
  setPlayingUtterance,
  settleGenerationDelivery,
} from './calls/generations'
import {
  armVoiceCallOpeningHold,
  isVoiceCallOpeningHoldArmed,
  releaseVoiceCallOpeningHold,
  setVoiceCallOpeningHoldListener,
} from './calls/opening-hold'
import {
  clearTogetherMode,
  enterTogetherMode,
  exitTogetherMode,
  setTogetherModeListener,
  voiceCallTranscriptSuppression,
} from './calls/together-mode'
import { voiceCallEventId } from './calls/voice-call-ids'
import { setVoiceCallLogSink } from './calls/voice-call-log'

const log = vi.fn()
const session = {
  activeGenerationId: 'proactive:u1' as string | null,
  interrupt: vi.fn(async () => undefined),
}

beforeEach(() => {
  vi.useFakeTimers()
  log.mockReset()
  setVoiceCallLogSink(log)
  // Set again each time, because one test sets it to null on the shared session.
  session.activeGenerationId = 'proactive:u1'
  setActiveVoiceCall({
    voiceCallId: 'call',
    conversationLocalId: 'c',
    peerCharacterId: 'ann',
    session: session as unknown as LiveVoiceSession,
  })
  // Vitest runs the returned function after each test. The call is cleared while the fake timers
  // are still in place.
  return () => {
    clearActiveVoiceCall()
    clearTogetherMode()
    vi.useRealTimers()
  }
})

test('a line is claimed once, again only after a failure, and never once it was stopped', () => {
  const claim = () => claimGenerationDelivery(' proactive:u1 ', 'npc_speak')
  // The claims use a padded id and the settling below a trimmed one; both must mean the same
  // generation.
  expect([claim(), claim()]).toEqual([true, false])
  settleGenerationDelivery('proactive:u1', 'npc_speak', 'retryable_failure')
  expect(claim()).toBe(true)
  // Delivered is final, so a failure reported afterwards does not open the claim again.
  settleGenerationDelivery('proactive:u1', 'npc_speak', 'delivered')
  settleGenerationDelivery('proactive:u1', 'npc_speak', 'retryable_failure')
  expect(claim()).toBe(false)

  // This generation was never claimed, yet stopping it closes it for replies and for spoken lines
  // alike.
  markGenerationStopped('reactive:t1')
  expect(claimGenerationDelivery('reactive:t1', 'npc_reply')).toBe(false)
  expect(claimGenerationDelivery('reactive:t1', 'npc_speak')).toBe(false)
  // Without an active call even a fresh generation cannot be claimed.
  clearActiveVoiceCall()
  expect(claimGenerationDelivery('proactive:u2', 'npc_speak')).toBe(false)
})

test('only the call that is meant is cleared, silenced or interrupted', () => {
  setPlayingUtterance('proactive:u1', 'u1')
  clearActiveVoiceCall('other')
  clearGenerationForTogether('other')
  expect(getActiveVoiceCall()?.playingUtteranceId).toBe('u1')
  clearGenerationForTogether('call')
  // Once silenced for together mode, the same generation cannot become the playing one again.
  setPlayingUtterance('proactive:u1', 'u1')
  expect(getActiveVoiceCall()?.playingUtteranceId).toBeNull()

  expect(interruptActiveVoiceCall()).toBe(true)
  expect(session.interrupt).toHaveBeenCalledWith('battery_insufficient', 'proactive:u1')
  // The session is asked anew on each interrupt, so a null here takes the branch that logs a skip
  // and returns false.
  session.activeGenerationId = null
  expect(interruptActiveVoiceCall('gone')).toBe(false)
  expect(log).toHaveBeenLastCalledWith(
    'runtime.interrupt.skip',
    expect.objectContaining({ skipReason: 'no_active_generation' }),
    'info',
  )
})

test('an opening is held for ten seconds at most, and begins only with a connection', () => {
  const listener = vi.fn()
  setVoiceCallOpeningHoldListener(listener)
  armVoiceCallOpeningHold('call')
  // Arming without a reason has no effect before a connection has armed the hold.
  expect(isVoiceCallOpeningHoldArmed()).toBe(false)
  armVoiceCallOpeningHold('call', 'connect_ok')
  vi.advanceTimersByTime(6000)
  // Arming again restarts the ten seconds: after 9999 ms more the hold still stands, 15999 ms
  // after it first began.
  armVoiceCallOpeningHold('call')
  vi.advanceTimersByTime(9999)
  expect(voiceCallTranscriptSuppression('call')).toBe('opening_hold')
  // Moves only the clock and fires no timer. The hold must already read as over at its deadline,
  // before the timer tells the listener one millisecond later.
  vi.setSystemTime(Date.now() + 1)
  expect(isVoiceCallOpeningHoldArmed('call')).toBe(false)
  vi.advanceTimersByTime(1)
  expect(listener).toHaveBeenLastCalledWith(false, { voiceCallId: 'call', reason: 'timeout_10s' })

  // After the timeout a plain arm is turned away, while a new connection may still start a hold.
  armVoiceCallOpeningHold('call')
  expect(log).toHaveBeenLastCalledWith('opening_hold.arm_rejected_sealed', expect.anything(), 'info')
  armVoiceCallOpeningHold('call', 'connect_ok')
  releaseVoiceCallOpeningHold('other')
  expect(isVoiceCallOpeningHoldArmed('call')).toBe(true)
  // Clearing the call also releases its hold, so none is left for the next call.
  clearActiveVoiceCall()
  expect(isVoiceCallOpeningHoldArmed()).toBe(false)
})

test('together mode is told once and ends with its own call', () => {
  const listener = vi.fn()
  setTogetherModeListener(listener)
  // A blank id is refused. Entering twice returns true both times, but the listener hears of it
  // once.
  expect([enterTogetherMode(' '), enterTogetherMode('call'), enterTogetherMode('call')]).toEqual([
    false,
    true,
    true,
  ])
  expect(listener).toHaveBeenCalledTimes(1)
  expect(exitTogetherMode('other')).toBe(false)
  expect(voiceCallTranscriptSuppression('call')).toBe('together')
  expect(exitTogetherMode('call')).toBe(true)
  expect(listener).toHaveBeenLastCalledWith(false, expect.objectContaining({ voiceCallId: 'call' }))
})

test('a step of a call always has the same id', () => {
  // The fixed value pins the derivation, since a changed one would give known steps new ids.
  // Spaces around the call id do not count.
  expect(voiceCallEventId('end', ' abc ')).toBe('52ff7d89-2d7d-5f25-a953-bdc73ca7b2d9')
  expect(() => voiceCallEventId('end', ' ')).toThrow('voice_call_id_required')
})
