/*
 * Follows a ringing call through banner, page, acceptance, rejection and loss, with fake timers, a
 * fake audio player and a stubbed status source. The ringing state is shared by all tests in the
 * module, so signing out after each one is what clears it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clearActiveVoiceCall, getActiveVoiceCall } from '@/apps/chat/data/active-voice-call'
import { setAuthSession } from '@/platform/auth-session'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import {
  acceptRingingCall,
  getRingingCall,
  handleIncomingRing,
  openRingingCallPage,
  rejectRingingCall,
  setIncomingCallDismissHandler,
  setIncomingCallStatusSource,
} from './incoming-ring'

const call = (voiceCallId: string, more: object = {}) => ({
  voiceCallId,
  conversationLocalId: 'dm',
  peerCharacterId: 'mia',
  ...more,
})
const status = vi.fn(async () => ({ ringing: true }))
const slotAtRejection: unknown[] = []
const play = vi.fn(async () => undefined)

setIncomingCallStatusSource({
  fetchIncomingStatus: status,
  // Records who holds the active-call slot at the moment the server is told, which shows that the
  // slot was released first.
  endRejected: async () => slotAtRejection.push(getActiveVoiceCall()),
})

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal(
    'Audio',
    class {
      play = play
      pause() {}
      removeAttribute() {}
    },
  )
  play.mockClear()
  // Set again for each test, since a test below leaves the answer at "not ringing".
  status.mockResolvedValue({ ringing: true })
  setAuthSession({ accessToken: 'token', userId: 'anna' })
  useShellNavigation().resetToHome()
})
afterEach(() => {
  setAuthSession(null)
  clearActiveVoiceCall()
  vi.useRealTimers()
})

test('one call rings at a time, and news of it only fill in what is missing', () => {
  handleIncomingRing(call('a'))
  // Call "a" holds the slot, so "b" is turned away and the sound isn't started a second time.
  handleIncomingRing(call('b'))
  handleIncomingRing(call('a', { peerDisplayName: ' Mia ' }))
  expect(getRingingCall()).toMatchObject({ voiceCallId: 'a', peerDisplayName: 'Mia', surface: 'banner' })
  expect(play).toHaveBeenCalledTimes(1)
  rejectRingingCall()
  expect(slotAtRejection).toEqual([null])
  handleIncomingRing(call('b'))
  expect(getRingingCall()?.voiceCallId).toBe('b')
})

test('a call that the character gives up stops ringing, and its page is told', async () => {
  const dismissed = vi.fn()
  setIncomingCallDismissHandler(dismissed)
  handleIncomingRing(call('a'))
  openRingingCallPage()
  // The first check was already made when the ring arrived, so this failure meets the poll at 2000
  // ms. It must leave the call ringing; the poll at 4000 ms then ends it.
  status.mockRejectedValueOnce(new Error('offline'))
  await vi.advanceTimersByTimeAsync(2000)
  expect(getRingingCall()?.surface).toBe('page')
  status.mockResolvedValue({ ringing: false })
  await vi.advanceTimersByTimeAsync(2000)
  expect([getRingingCall(), getActiveVoiceCall(), dismissed.mock.calls]).toEqual([null, null, [['a']]])
})

test('accepting uses the page that is open already; a user who leaves takes the ringing along', async () => {
  handleIncomingRing(call('a'))
  openRingingCallPage()
  const pages = chatPageStack.value.length
  acceptRingingCall()
  expect([getRingingCall()?.accepted, chatPageStack.value.length]).toEqual([true, pages])
  status.mockClear()
  setAuthSession(null)
  expect(getRingingCall()).toBeNull()

  setAuthSession({ accessToken: 'token', userId: 'anna' })
  handleIncomingRing(call('b'))
  setAuthSession(null)
  // Drops the check made when "b" arrived. Five poll intervals follow, and none of them may ask
  // for the status.
  status.mockClear()
  await vi.advanceTimersByTimeAsync(10_000)
  expect([getRingingCall(), status.mock.calls]).toEqual([null, []])
})
